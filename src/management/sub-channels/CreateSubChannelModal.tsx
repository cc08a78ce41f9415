/*
 * Opens the creation dialog on a command from the channel's menu or from a group's menu, with its
 * code imported dynamically.
 */
import { useChannelDialog } from '../../channels/useChannelDialog'
import { loadedLater } from '../../components/loaded-later'

const Content = loadedLater(async () => (await import('./CreateSubChannel')).CreateSubChannel)

/** Adds a room to the open channel. */
export function CreateSubChannelModal() {
  const [request, close] = useChannelDialog(({ type, data }) => {
    const isAsked =
      (type === 'CLICK_CHANNEL_MENU' && data === 'CREATE_SUBCHANNEL') ||
      (type === 'CLICK_GROUP_MENU' && data === 'CREATE_SUB_CHANNEL')
    // The dialog needs nothing from the event, but an object must be returned: undefined means
    // that nothing was asked.
    return isAsked ? {} : undefined
  })
  return request && <Content {...request} onClose={close} />
}
