import { useLoginStore } from '../signin/my-user-info'
import { SubChannelColumn } from './column/SubChannelColumn'
import { MainMenu } from './main-menu/MainMenu'

/** The window's left side. Its second column belongs to the open channel. */
export function LeftAside({ mode }: { mode: 'default' | 'simple' }) {
  const isSignedIn = useLoginStore('loginStatus') === 'success'
  return (
    <>
      <MainMenu />
      <SubChannelColumn hidden={mode === 'simple' || !isSignedIn} />
    </>
  )
}
