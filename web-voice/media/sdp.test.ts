import { expect, test } from 'vitest'
import { update_bandwidth_restriction } from './bandwidth'
import { rewriteOffer } from './sdp-offer'

const sdp = (...lines: string[]) => lines.map((line) => `${line}\r\n`).join('')

function rewrite(lines: string[], wishes: { cbr?: boolean; svc?: boolean } = {}) {
  const reports: string[] = []
  const report = (text: string) => reports.push(text)
  const text = rewriteOffer(sdp(...lines), {
    cbr: false,
    svc: false,
    report,
    ...wishes,
  })
  expect(text.endsWith('\r\n')).toBe(true)
  return { lines: text.slice(0, -2).split('\r\n'), reports }
}

const sound = ['m=audio 9 UDP/TLS/RTP/SAVPF 111 63', 'a=rtpmap:111 opus/48000/2']
const format = 'a=fmtp:111 minptime=10;useinbandfec=1'

test.each([
  [
    'sound is sent in stereo and sent again where it was lost',
    [...sound, 'a=rtcp-fb:111 transport-cc', format],
    [
      ...sound,
      'a=rtcp-fb:111 nack',
      'a=rtcp-fb:111 rrtr',
      'a=rtcp-fb:111 transport-cc',
      `${format};stereo=1;sprop-stereo=1`,
    ],
  ],
  [
    'sound without a line for its format stays mono',
    sound,
    [...sound, 'a=rtcp-fb:111 nack', 'a=rtcp-fb:111 rrtr'],
  ],
  [
    'of the video, only what is plainly sent again gets extended reports',
    ['m=video 9 RTP 96', 'a=rtcp-fb:96 nack', 'a=rtcp-fb:96 nack pli', 'a=rtcp-fb:96 ccm fir'],
    [
      'm=video 9 RTP 96',
      'a=rtcp-fb:96 nack',
      'a=rtcp-fb:96 rrtr',
      'a=rtcp-fb:96 nack pli',
      'a=rtcp-fb:96 ccm fir',
    ],
  ],
  [
    'media are numbered',
    ['a=group:BUNDLE sdparta_0 sdparta_1', 'a=mid:sdparta_0', 'a=mid:sdparta_1'],
    ['a=group:BUNDLE 0', 'a=mid:0', 'a=mid:1'],
  ],
  [
    'the first source of a medium names its stream and track',
    [
      'a=msid:room voice more',
      'a=ssrc:7 cname:x',
      'a=ssrc:8 cname:x',
      'a=msid:- face',
      'a=ssrc:9 a:b',
    ],
    [
      'a=msid:room voice more',
      'a=ssrc:7 cname:x',
      'a=ssrc:7 mslabel:room',
      'a=ssrc:7 label:voice',
      'a=ssrc:8 cname:x',
      'a=msid:- face',
      'a=ssrc:9 a:b',
      'a=ssrc:9 mslabel:-',
      'a=ssrc:9 label:face',
    ],
  ],
])('In an offer %s', (_, offer, expected) => {
  expect(rewrite(offer)).toEqual({ lines: expected, reports: [] })
})

test('A constant bit rate is asked for on the line of the sound', () => {
  const { lines } = rewrite([...sound, format], { cbr: true })
  expect(lines.at(-1)).toBe(`${format};stereo=1;sprop-stereo=1;cbr=1`)
})

test('Labels that cannot be read are reported and left out', () => {
  const offer = ['a=msid:alone', 'a=ssrc:7 cname:x', 'a=msid:room voice', 'a=ssrc:8']
  expect(rewrite(offer)).toEqual({
    lines: offer,
    reports: [', msid split failed', ', split ssrc_line failed'],
  })
})

/** New sources are random: each gets a letter in the order of its first mention. */
function withLetters(lines: string[], known: string[]) {
  const letters = new Map(known.map((source) => [source, source]))
  const letter = (source: string) => {
    if (!letters.has(source)) letters.set(source, 'abcd'[letters.size - known.length] ?? '?')
    return letters.get(source) ?? ''
  }
  return lines.map((line) => line.replace(/(?<=a=ssrc.*)\b\d+\b/g, letter))
}

test('Three layers take the place of the one video, wherever it stands', () => {
  const video = ['m=video 9 RTP 96', 'a=mid:1']
  const source = [
    'a=ssrc-group:FID 10 20',
    'a=ssrc:10 cname:x',
    'a=ssrc:10 msid:- y',
    'a=ssrc:20 cname:x',
  ]
  const layers = [
    ...['10', '20', 'a', 'b', 'c', 'd'].flatMap((ssrc) => [
      `a=ssrc:${ssrc} cname:x`,
      `a=ssrc:${ssrc} msid:- y`,
    ]),
    'a=ssrc-group:SIM 10 a c',
    'a=ssrc-group:FID 10 20',
    'a=ssrc-group:FID a b',
    'a=ssrc-group:FID c d',
  ]
  const munge = (...offer: string[]) =>
    withLetters(rewrite(offer, { svc: true }).lines, ['10', '20'])
  expect(munge(...video, ...source)).toEqual([...video, ...layers])
  expect(munge('m=audio', ...video, ...source, 'm=application')).toEqual([
    'm=audio',
    ...video,
    ...layers,
    'm=application',
  ])
  const single = ['a=ssrc:10 cname:x', 'a=ssrc:10 msid:- y']
  expect(munge(...video, ...single)).toEqual([
    ...video,
    ...['10', 'a', 'b'].map((ssrc) => `a=ssrc:${ssrc} msid:- y`),
    'a=ssrc-group:SIM 10 a b',
  ])
})

test.each([
  ['without video', ['m=audio 9 RTP 111', 'a=ssrc:7 cname:x']],
  ['with layers of its own', ['m=video 9 RTP 96', 'a=ssrc-group:SIM 1 2 3', 'a=ssrc:1 cname:x']],
])('An offer %s gets no layers', (_, offer) => {
  expect(rewrite(offer, { svc: true }).lines).toEqual(offer)
})

const answer = [
  'm=audio 9',
  'c=IN IP4 0.0.0.0',
  'a=fmtp:111 a=1',
  'm=video 9 RTP',
  'c=IN IP4 0.0.0.0',
]

test.each([
  ['no limits', answer, 0, 0, answer],
  [
    'limits of its own',
    answer,
    300,
    1500,
    [...answer.with(2, 'a=fmtp:111 a=1;x-google-min-bitrate=300'), 'b=AS:1500'],
  ],
  ['a limit in place of the one it had', ['b=AS:64', ...answer], 0, 1500, ['b=AS:1500', ...answer]],
])('An answer gets %s', (_, lines, minimum, maximum, expected) => {
  for (const end of ['\r\n', '\n']) {
    const text = (all: string[]) => all.join(end) + end
    expect(update_bandwidth_restriction(text(lines), minimum, maximum)).toBe(text(expected))
  }
})
