/*
 * Offers the people connected to a voice room behind an "@". They come from the store and not from
 * a request, so each search takes a fresh look at who is there, and there are no further pages.
 * `findPeople` filters them and decides about the entry for everybody; `useMentionList` and
 * `MentionList` do the rest.
 */
import { useEffect } from 'react'
import Highlighter from 'react-highlight-words'
import type { RoleGroupType } from '#common/identity-groups'
import { IdentityServices } from '../../channels/identity-groups/identity-services'
import { Avatar } from '../../components/Avatar/Avatar'
import { getSingleInstance } from '../../services/service-look-up'
import { selectLoginUserId } from '../../signin/my-user-info'
import { getStore } from '../../store/app-store'
import { reverseEscapeChar } from '../../text/entities'
import { selectAllConnectUsers } from '../../voice/voice-connection'
import { ALL_THE_PEOPLE } from '../editor/editor-value'
import { MentionList } from './MentionList'
import type { MentionListProps } from './Mentions'
import styles from './Mentions.module.css'
import { mentionDots } from './mention-dots'
import type { AtUserRecord } from './mention-requests'
import { useMentionList } from './useMentionList'

/** Whoever is in the conversation, on its stage or not. For its managers also everybody at once. */
function findPeople(text: string): AtUserRecord[] {
  const state = getStore().getState()
  const { userInfo } = state.voiceContentStore
  // Ids are compared as numbers, so a string and a number for the same user still match.
  const me = Number(selectLoginUserId(state))
  // Returning an empty array drops a person: the user, anyone whose info or `hashid` isn't there,
  // since a chip needs that id, and anyone whose nickname lacks the text. An empty text matches
  // every nickname.
  const others = selectAllConnectUsers(state).flatMap(({ uid }): AtUserRecord[] => {
    const { hashid, nickname = '', channelNickname, avatar } = userInfo[uid] ?? {}
    if (Number(uid) === me || !hashid || !reverseEscapeChar(nickname).includes(text)) return []
    return [{ hashUid: hashid, nickname, channelNickname, headUrl: avatar }]
  })
  // Whoever goes on with a text that names nobody must not call everybody with Enter.
  if (others.length === 0 && !ALL_THE_PEOPLE.nickname.includes(text)) return []
  // Undefined while the store holds no info about the user; the role check receives it as it is.
  const type = userInfo[me]?.identityGroupType as RoleGroupType
  const isManager = getSingleInstance(IdentityServices).checkIdentityGroupIsAllAdmin(type)
  // Everybody stands first, and stays there as long as some person matches, whether or not its own
  // name holds the text.
  return isManager ? [ALL_THE_PEOPLE, ...others] : others
}

/** The people in the voice room. */
export function VoiceAt({ ref, room, search, onPick, onSend, onEnd }: MentionListProps) {
  const { firstChannelId, secondChannelId } = room
  useEffect(() => {
    mentionDots.membersShown({ firstChannelId, secondChannelId })
  }, [firstChannelId, secondChannelId])

  const pick = ({ hashUid: id, nickname: name, channelNickname }: AtUserRecord) => {
    // The 0 says that no robot was chosen, as `At` does for entries without a `robotId`.
    mentionDots.memberChosen(room, 0)
    onPick({ prefix: '@', id, name, channelNickname })
  }
  const list = useMentionList<AtUserRecord>({
    ref,
    search,
    // Being async, it gives the hook the promise it expects, and an error thrown inside becomes a
    // rejection that the hook turns into an empty list. Whoever joins later appears with the next
    // search.
    load: async (text) => findPeople(text),
    onPick: pick,
    onSend,
    onEnd,
  })
  if (!list.isOpen) return null
  // Decodes the text before highlighting, so the match is sought in what is shown.
  const draw = (text: string) => (
    <Highlighter autoEscape searchWords={[search]} textToHighlight={reverseEscapeChar(text)} />
  )
  return (
    <MentionList
      label="提及成员"
      {...list}
      keyOf={({ hashUid }) => hashUid}
      draw={({ headUrl, nickname, channelNickname }) => (
        <>
          <Avatar src={headUrl} size={24} alt="" />
          <span className={styles.name}>{draw(channelNickname || nickname)}</span>
          {channelNickname && <span className={styles.second}>{draw(nickname)}</span>}
        </>
      )}
      onPick={pick}
      onPoint={(_, index) => list.setIndex(index)}
    />
  )
}
