import { uniq } from 'es-toolkit'
import { isVoiceType } from '#common/channel-kinds'
import { useCurrentSubChannelInfo } from '../channels/current-channel'
import { useChannelIdentityEntities } from '../channels/identity-groups/channel-identities'
import { RoleTag } from '../channels/identity-groups/RoleTag'
import { descaledChar } from '../text/entities'

/** The identity groups that a sender shows, each once. In voice rooms there is room for one. */
export function IdentityGroup({ showTagList }: { showTagList: unknown[] }) {
  const groups = useChannelIdentityEntities()
  const isVoice = isVoiceType(useCurrentSubChannelInfo().secondChannelType)
  const tags = uniq(isVoice ? showTagList.slice(0, 1) : showTagList)
    .map((id) => groups[String(id)])
    .filter((group) => group?.tagName && Number(group.showTagName) !== 0)
  return tags.map((group) => (
    <RoleTag key={String(group?.identityGroupId)} color={group?.color as string | undefined}>
      {descaledChar(String(group?.tagName))}
    </RoleTag>
  ))
}
