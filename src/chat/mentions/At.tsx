/*
 * Offers whom an "@" can name. `useMentionList` loads the entries and keeps the highlight and the
 * keys, `MentionList` draws them. Without a text the members are paged by offset, with one the
 * search goes on from the scroll state of its last answer, and two refs remember these places. A
 * picked entry is reported and handed on as a chip, except the one that leads to the identity
 * groups: it opens `AtGroup` beside its row, which then sees keys before the members do.
 */
import { useEffect, useRef, useState } from 'react'
import Highlighter from 'react-highlight-words'
import { MSG_AT_ALL } from '#common/engines/im-records'
import { RoleTag } from '../../channels/identity-groups/RoleTag'
import { Avatar } from '../../components/Avatar/Avatar'
import { Icon } from '../../components/Icon/Icon'
import { CHANNEL_USER_TYPE_INFO } from '../../members/channel-users'
import { selectLoginUser } from '../../signin/my-user-info'
import { getStore } from '../../store/app-store'
import { reverseEscapeChar } from '../../text/entities'
import { toRobot } from '../robots/commands'
import { AtGroup } from './AtGroup'
import { headersOf, isSpecial, sortAtEntries } from './at-entries'
import { MentionList } from './MentionList'
import type { MentionListProps } from './Mentions'
import styles from './Mentions.module.css'
import { mentionDots } from './mention-dots'
import {
  AT_USER_TYPE,
  type AtIdentityGroup,
  type AtUserRecord,
  getChannelUserList,
  type ScrollState,
  searchChannelUser,
} from './mention-requests'
import { type MentionListHandle, useMentionList } from './useMentionList'

const opensGroups = (entry?: AtUserRecord) => entry?.userType === AT_USER_TYPE.groups

/**
 * Leaves the signed-in user out of each page. The store is read at the call, so a page is filtered
 * by whoever is signed in when it arrives.
 */
const isOther = ({ hashUid }: AtUserRecord) =>
  hashUid !== selectLoginUser(getStore().getState()).timUid

/** The members of the room, and for its managers everybody and the identity groups. */
export function At({ ref, room, search, onPick, onSend, onEnd }: MentionListProps) {
  // Set by a search with a text and cleared by the plain list. `loadMore` tells by it which of the
  // two requests to continue.
  const scroll = useRef<ScrollState>(undefined)
  const offset = useRef(0)
  const groups = useRef<MentionListHandle>(null)
  const [areGroupsOpen, setGroupsOpen] = useState(false)
  const { firstChannelId, secondChannelId } = room
  useEffect(() => {
    mentionDots.membersShown({ firstChannelId, secondChannelId })
  }, [firstChannelId, secondChannelId])

  const pick = (entry: AtUserRecord) => {
    if (opensGroups(entry)) {
      setGroupsOpen(true)
      return
    }
    const { hashUid, nickname, channelNickname = '', userType, identityId = '' } = entry
    // A group can turn up among the members as well as in the side list, so the report says where
    // it was picked.
    if (userType === AT_USER_TYPE.group) mentionDots.groupChosen(room, identityId, 'members')
    else mentionDots.memberChosen(room, entry.robotId ?? 0)
    // Everybody is named by a fixed id in the message; people and groups keep their own `hashUid`.
    const id = userType === AT_USER_TYPE.everybody ? MSG_AT_ALL : hashUid
    // A `userType` of 0 and a missing one both give an empty link type, while a group gives "6".
    const linktype = userType ? `${userType}` : ''
    const chip = { id, name: channelNickname || nickname, channelNickname, linktype }
    onPick({ prefix: '@', ...chip }, toRobot(entry))
  }
  const pickGroup = ({
    hashUid: id,
    identityGroupId,
    identityGroupName: name,
  }: AtIdentityGroup) => {
    // Builds the chip with the link type "6" that `pick` gives a group found among the members, so
    // both ways lead to the same kind of mention.
    mentionDots.groupChosen(room, identityGroupId, 'groups')
    onPick({ prefix: '@', id, name, linktype: `${AT_USER_TYPE.group}` })
  }

  const list = useMentionList<AtUserRecord>({
    ref,
    search,
    async load(text) {
      // New entries may move or drop the row beside which the groups stand, so they close before
      // the request.
      setGroupsOpen(false)
      offset.current = 0
      if (!text) {
        scroll.current = undefined
        // Sorting happens on the first page only. Later pages are appended as they come, because
        // moving entries would shift those already on screen.
        return sortAtEntries((await getChannelUserList(room, 0)).filter(isOther))
      }
      const found = await searchChannelUser(room, text)
      scroll.current = found.scroll
      return sortAtEntries(found.records.filter(isOther))
    },
    async loadMore() {
      // A search continues from the place its last answer gave; the new place replaces it for the
      // page after.
      if (scroll.current) {
        const found = await searchChannelUser(room, search, scroll.current)
        scroll.current = found.scroll
        return found.records.filter(isOther)
      }
      // Steps by the page size of the request, not by the entries held: a page of 20 that includes
      // the user leaves 19, yet the next still begins at 20.
      const next = offset.current + 20
      const records = await getChannelUserList(room, next)
      // Moved only after the answer. A request that fails leaves the offset alone, so the next try
      // asks for the same page.
      offset.current = next
      return records.filter(isOther)
    },
    onPick: pick,
    onSend,
    onEnd,
    onOtherKey(event, entry) {
      // The open side list answers first. Until its handle is there, keys count as taken, so that
      // the members behind it neither move nor pick. Escape doesn't come here: the hook handles it
      // before and ends the whole list.
      if (areGroupsOpen) return groups.current?.takesKey(event) ?? true
      if (event.key !== 'ArrowRight' || !opensGroups(entry)) return false
      setGroupsOpen(true)
      return true
    },
  })
  // It is -1 where the entries hold no way to the groups, and then nothing is reported as offered.
  const groupsRow = list.entries.findIndex(opensGroups)
  useEffect(() => {
    if (groupsRow >= 0) mentionDots.groupsOffered({ firstChannelId, secondChannelId })
  }, [groupsRow, firstChannelId, secondChannelId])
  if (!list.isOpen) return null
  const headers = headersOf(list.entries)
  return (
    <>
      <MentionList
        label="提及成员"
        {...list}
        isEmpty={list.entries.every(isSpecial)}
        keyOf={({ hashUid, userType }) => `${userType} ${hashUid}`}
        headerOf={(index) => headers[index] && <h3 className={styles.header}>{headers[index]}</h3>}
        draw={(entry) => <Person entry={entry} search={search} />}
        onPick={pick}
        onPoint={(entry, index) => {
          // Pointer moves keep coming over one entry; the highlight is set only when they reach
          // another.
          if (index !== list.index) list.setIndex(index)
          // Pointing at the entry of the groups opens them, pointing at any other closes them.
          setGroupsOpen(opensGroups(entry))
        }}
        onScrollEnd={list.loadMore}
      />
      {areGroupsOpen && (
        <AtGroup
          ref={groups}
          room={room}
          row={groupsRow}
          onPick={pickGroup}
          onClose={() => setGroupsOpen(false)}
        />
      )}
    </>
  )
}

function Person({ entry, search }: { entry: AtUserRecord; search: string }) {
  const { userType, nickname, channelNickname, headUrl, userTypeName, userTypeColor } = entry
  const name = reverseEscapeChar(channelNickname || nickname)
  // The words the server marked go before the typed text, since a match need not contain the text
  // literally.
  const words = entry.highlightWords ?? [search]
  const draw = (text: string) => (
    <Highlighter autoEscape searchWords={words} textToHighlight={text} />
  )
  // Stands in for a missing `userTypeName`. A type without an entry gives undefined and, with no
  // name either, no tag is drawn.
  const tag = CHANNEL_USER_TYPE_INFO[userType as keyof typeof CHANNEL_USER_TYPE_INFO]
  return (
    <>
      {userType === AT_USER_TYPE.group && (
        <i className={styles.color} style={{ backgroundColor: userTypeColor }} />
      )}
      {userType === AT_USER_TYPE.groups && <Icon type="group-user" size={24} />}
      {userType !== AT_USER_TYPE.group && userType !== AT_USER_TYPE.groups && (
        <Avatar src={headUrl} size={24} alt="" />
      )}
      <span className={styles.name}>{draw(name)}</span>
      {channelNickname && (
        <span className={styles.second}>{draw(reverseEscapeChar(nickname))}</span>
      )}
      {(userTypeName || tag) && (
        <RoleTag color={userTypeColor} className={styles.tag}>
          {userTypeName || tag}
        </RoleTag>
      )}
      {userType === AT_USER_TYPE.groups && <Icon type="arrow-right" size={12} />}
    </>
  )
}
