import { ZvrtcLogger } from '../logger'
import {
  append_sdp,
  find_line,
  find_line_and_modify_sdp,
  get_codec_payload_type,
  linesOf,
  modify_sdp,
  replace_sdp,
  sdpOf,
} from './sdp-lines'
import { munge_sdp_for_simulcasting } from './sdp-simulcast'

interface OfferWishes {
  /** A constant bit rate. */
  cbr: boolean
  /** Three layers of the video. */
  svc: boolean
  /** Told what could not be read. */
  report: (text: string) => void
}

/** What the voice service expects of an offer, and the browser doesn't write by itself. */
export function rewriteOffer(sdp: string, { cbr, svc, report }: OfferWishes): string {
  let lines = linesOf(sdp)
  const opus = get_codec_payload_type(find_line(lines, 'a=rtpmap', 'opus'))
  if (opus) {
    lines = modify_sdp(lines, `a=rtpmap:${opus}`, `a=rtcp-fb:${opus} nack`)
    ZvrtcLogger.log(cbr ? 'use cbr' : 'not use cbr')
    const wishes = `stereo=1;sprop-stereo=1${cbr ? ';cbr=1' : ''}`
    lines = append_sdp(lines, `a=fmtp:${opus}`, wishes)
  }
  lines = find_line_and_modify_sdp(lines, 'a=rtcp-fb', 'nack', 'pli', 'rrtr')
  lines = replace_sdp(lines, 'a=mid:sdparta_0', 'a=mid:0')
  lines = replace_sdp(lines, 'a=mid:sdparta_1', 'a=mid:1')
  lines = replace_sdp(lines, 'a=group:BUNDLE sdparta_0', 'a=group:BUNDLE 0')
  lines = append_label(lines, report)
  return sdpOf(svc ? munge_sdp_for_simulcasting(lines) : lines)
}

/** Names the stream and the track once more at the first source of each medium. */
export function append_label(lines: string[], report: (text: string) => void): string[] {
  ZvrtcLogger.log('enter append_label')
  let msidLine: string | undefined
  const labelled = lines.flatMap((line) => {
    if (line.includes('a=msid:')) msidLine = line
    else if (msidLine && line.includes('a=ssrc:')) {
      const labels = generate_label(msidLine, line, report)
      msidLine = undefined
      return [line, ...labels]
    }
    return line
  })
  ZvrtcLogger.log('after append label : ', sdpOf(labelled))
  return labelled
}

function generate_label(msidLine: string, ssrcLine: string, report: (text: string) => void) {
  const [stream, track] = msidLine.slice('a=msid:'.length).split(' ')
  const [source, attribute] = ssrcLine.split(' ')
  if (track === undefined) {
    report(', msid split failed')
    ZvrtcLogger.log('msid split failed')
    return []
  }
  if (attribute === undefined) {
    report(', split ssrc_line failed')
    ZvrtcLogger.log('split ssrc_line failed')
    return []
  }
  return [`${source} mslabel:${stream}`, `${source} label:${track}`]
}
