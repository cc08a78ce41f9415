import { useChannelDialog } from '../../channels/useChannelDialog'
import { loadedLater } from '../../components/loaded-later'

const Content = loadedLater(async () => (await import('./EditNickName')).EditNickName)

/** How the user is called in the open channel. */
export function ModalEditNickName() {
  const [request, close] = useChannelDialog(({ type, data }) =>
    type === 'CLICK_CHANNEL_MENU' && data === 'SET_MY_PROFILE' ? {} : undefined,
  )
  return request && <Content {...request} onClose={close} />
}
