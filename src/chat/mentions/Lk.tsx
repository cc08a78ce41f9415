/*
 * Offers the rooms of the channel behind a "#", under the names of their groups. The whole list is
 * requested once and kept as a promise; each search then filters it here without asking the
 * server. `useMentionList` decides when to search and which entry is highlighted, and a picked
 * room goes out as a chip.
 */
import { useEffect, useRef } from 'react'
import Highlighter from 'react-highlight-words'
import { isPostType } from '#common/channel-kinds'
import { roomIcon } from '../../channels/rooms/room-icon'
import { Icon } from '../../components/Icon/Icon'
import { reverseEscapeChar } from '../../text/entities'
import { MentionList } from './MentionList'
import type { MentionListProps } from './Mentions'
import styles from './Mentions.module.css'
import { mentionDots } from './mention-dots'
import { getGroupList, type LinkedGroup } from './mention-requests'
import { useMentionList } from './useMentionList'

interface LinkedRoom {
  id: string
  name: string
  type: number
  groupName: string
}

/**
 * Flattens the groups into one list in their order, giving each room its group's name, and leaves
 * out rooms of a post type. Types may come as strings, hence the conversion before they are
 * compared.
 */
const toRooms = (groups: LinkedGroup[]): LinkedRoom[] =>
  groups.flatMap(({ groupName, secondChannelList }) =>
    secondChannelList
      .filter(({ type }) => !isPostType(Number(type)))
      .map(({ secondChannelId, secondChannelName, type }) => ({
        id: String(secondChannelId),
        name: secondChannelName,
        type: Number(type),
        groupName,
      })),
  )

/** The rooms of the channel. */
export function Lk({ ref, room, search, onPick, onSend, onEnd }: MentionListProps) {
  // Holds the promise rather than its result, so a search that starts before the answer shares the
  // running request.
  const rooms = useRef<Promise<LinkedRoom[]>>(undefined)
  const { firstChannelId, secondChannelId } = room
  useEffect(() => {
    mentionDots.roomsShown({ firstChannelId, secondChannelId })
  }, [firstChannelId, secondChannelId])

  const pick = ({ id, name, type }: LinkedRoom) => {
    mentionDots.roomChosen(room)
    // Here the link type is the type of the room, not a kind of user as behind "@".
    onPick({ prefix: '#', id, name, linktype: String(type) })
  }
  const list = useMentionList<LinkedRoom>({
    ref,
    search,
    async load(text) {
      rooms.current ??= getGroupList(room).then(toRooms)
      // A failed promise must not stay, or each later search would fail with it. It is dropped so
      // the next search asks again, and the error goes on to the hook, which shows no entries.
      const all = await rooms.current.catch((error) => {
        rooms.current = undefined
        throw error
      })
      // Names are compared decoded, as the reader sees them, and with regard to case. An empty
      // text keeps all rooms.
      return all.filter(({ name }) => reverseEscapeChar(name).includes(text))
    },
    onPick: pick,
    onSend,
    onEnd,
    // Behind a "#" it would end nothing.
    onOtherKey: ({ key }) => key === ' ',
  })
  if (!list.isOpen) return null
  const { entries } = list
  return (
    <MentionList
      label="提及子频道"
      {...list}
      keyOf={({ id, groupName }) => `${groupName} ${id}`}
      headerOf={(index) => {
        // A header stands where the group's name changes: entries of groups A, A, B get one at 0
        // and 2. This relies on the rooms of a group staying together, which filtering preserves.
        // The first entry has none before it, so it gets a header if its group has a name.
        const groupName = entries[index]?.groupName ?? ''
        if (!groupName || groupName === entries[index - 1]?.groupName) return null
        return <h3 className={styles.header}>{reverseEscapeChar(groupName)}</h3>
      }}
      draw={({ name, type }) => (
        <>
          <Icon type={roomIcon(type)} size={16} />
          <span className={styles.name}>
            <Highlighter
              autoEscape
              searchWords={[search]}
              textToHighlight={reverseEscapeChar(name)}
            />
          </span>
        </>
      )}
      onPick={pick}
      onPoint={(_, index) => list.setIndex(index)}
    />
  )
}
