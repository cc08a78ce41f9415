import { UserValidationEntry } from '../../members/applications/UserValidationEntry'
import { MouseRightMenu } from '../right-click/MouseRightMenu'
import { SubChannelList } from '../sub-channels/SubChannelList'
import { SubChannelColumnHeader } from './SubChannelColumnHeader'

/** What the column shows of the open channel. */
export function OpenChannel({ firstChannelId }: { firstChannelId: number }) {
  return (
    <>
      <SubChannelColumnHeader />
      <UserValidationEntry />
      <MouseRightMenu />
      <SubChannelList key={firstChannelId} firstChannelId={firstChannelId} />
    </>
  )
}
