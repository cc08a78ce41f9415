import { ZvrtcLogger } from '../logger'

/** Writes the limits of the video, in kbit/s, into the service's answer. 0 is no limit. */
export function update_bandwidth_restriction(sdp: string, minimum: number, maximum: number) {
  let limited = sdp
  if (minimum) {
    ZvrtcLogger.log('set min_bit_rate : ', minimum)
    limited = limited.replace(/a=fmtp:.*/g, `$&;x-google-min-bitrate=${minimum}`)
  }
  if (maximum) {
    ZvrtcLogger.log('set max_bit_rate : ', maximum)
    const limit = `b=AS:${maximum}`
    limited = limited.includes('b=AS:')
      ? limited.replace(/b=AS:.*/, limit)
      : limited.replace(/m=video .*\r?\nc=IN .*(\r?\n)/g, `$&${limit}$1`)
  }
  return limited
}

/** Of what one sender sends, in kbit/s. */
export async function limitSender(sender: RTCRtpSender, bit_rate: number | 'unlimited') {
  const parameters = sender.getParameters()
  const [encoding = {}, ...others] = parameters.encodings
  if (bit_rate === 'unlimited') delete encoding.maxBitrate
  else encoding.maxBitrate = 1000 * bit_rate
  parameters.encodings = [encoding, ...others]
  try {
    await sender.setParameters(parameters)
    ZvrtcLogger.log('setParameters success')
  } catch (error) {
    ZvrtcLogger.log('setParameters failed : ', error)
  }
}
