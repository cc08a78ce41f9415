import { ZvrtcLogger } from '../logger'

/** Gives each sender the first track of its kind. Ends once all have theirs or refused it. */
export async function replaceTracks(
  senders: RTCRtpSender[],
  tracks: MediaStreamTrack[],
  onRefused: (error: unknown) => void,
): Promise<void> {
  const replacements = senders.map(async (sender) => {
    const track = tracks.find(({ kind }) => kind === sender.track?.kind)
    if (!track) return
    ZvrtcLogger.log('sender : ', sender, ', start replaceTrack : ', track)
    await sender.replaceTrack(track).catch(onRefused)
  })
  await Promise.all(replacements)
}
