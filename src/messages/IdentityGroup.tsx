import { isVoiceType } from '#common/channel-kinds'
import { useCurrentSubChannelInfo } from '../channels/current-channel'
import { useChannelIdentityEntities } from '../channels/identity-groups/channel-identities'
import { descaledChar } from '../text/entities'
import styles from './MessageRow.module.css'

const NO_COLOUR = '#ccc'

/** The identity groups that a sender shows. In voice rooms there is room for one. */
export function IdentityGroup({ showTagList }: { showTagList: unknown[] }) {
  const groups = useChannelIdentityEntities()
  const isVoice = isVoiceType(useCurrentSubChannelInfo().secondChannelType)
  const tags = (isVoice ? showTagList.slice(0, 1) : showTagList)
    .map((id) => groups[String(id)])
    .filter((group) => group?.tagName && Number(group.showTagName) !== 0)
  return tags.map((group) => (
    <span
      key={String(group?.identityGroupId)}
      className={styles.tag}
      style={{ color: String(group?.color || NO_COLOUR) }}
    >
      {descaledChar(String(group?.tagName))}
    </span>
  ))
}
