import { change, read, rowsOf } from '../../channels/channel-api'
import { lv1ChannelPageSize } from '../../channels/limits'

interface Channel {
  id: number
  name: string
  ownerUid?: number | string
}

/**
 * By founder and name, what he had joined before a request whose answer hasn't come. It may have founded
 * the channel all the same, also where he closes the window and tries again.
 */
const unanswered = new Map<string, readonly number[]>()

/** Founds a channel unless an earlier request already has. Gives nothing where no answer came. */
export async function foundOnce(form: { firstChannelName: string }, signal: AbortSignal) {
  const { uid } = await login.getLoginInfo()
  const joined = await readJoinedChannels().catch(() => undefined)
  if (!joined || signal.aborted) return undefined
  const name = form.firstChannelName.trim()
  const request = `${uid} ${name}`
  const earlier = unanswered.get(request) ?? joined.map(({ id }) => id)
  // He may have joined one of that name meanwhile.
  const isOwn = ({ ownerUid }: Channel) =>
    ownerUid === undefined || Number(ownerUid) === Number(uid)
  const founded = joined.find(
    (channel) => channel.name === name && isOwn(channel) && !earlier.includes(channel.id),
  )
  unanswered.set(request, earlier)
  const reply = founded
    ? { error: 0, msg: '', data: { firstChannelId: founded.id } }
    : await change<{ firstChannelId?: number }>('v3/first/applyCreateChannel', form, null)
  if (reply) unanswered.delete(request)
  return reply
}

async function readJoinedChannels(current = 1): Promise<Channel[]> {
  const place = { current, size: lv1ChannelPageSize }
  const page = await rowsOf(read<Channel[]>('v3/first/list', place))
  const isLast = page.length < lv1ChannelPageSize
  return isLast ? page : [...page, ...(await readJoinedChannels(current + 1))]
}
