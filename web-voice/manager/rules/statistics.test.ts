import { expect, test } from 'vitest'
import { addReport, newTotals, type QualitySample, type RtpReport } from './statistics'

const newSample = () =>
  ({ s_a_brt: 0, s_lost: 0, s_delay: 0, r_list: [] }) as unknown as QualitySample

const streamOf = (stream_id: string, is_publisher = false) => ({
  stream_id,
  is_publisher,
  uid: 8,
  totals: newTotals(),
  send_rtt: 5,
  receive_rtt: 9,
})

const received = (report: Partial<RtpReport>): RtpReport => ({
  type: 'inbound-rtp',
  kind: 'audio',
  ...report,
})

test('Measures what is sent since the last sample', () => {
  const stream = streamOf('own', true)
  const sent = { type: 'outbound-rtp', kind: 'audio' } as const
  const first = newSample()
  const start = { ...sent, bytesSent: 1000, timestamp: 1_000_000, retransmittedPacketsSent: 2 }
  expect(addReport(first, stream, start)).toBe(true)
  expect(first).toMatchObject({ s_a_brt: 0, s_lost: 2, s_delay: 5 })
  const second = newSample()
  addReport(second, stream, { ...start, bytesSent: 31_000, timestamp: 1_005_000 })
  expect(second).toMatchObject({ s_a_brt: 48, s_lost: 0, r_list: [] })
})

test('A stream with sound and video has one entry, and unchanged counters repeat their last step', () => {
  const stream = streamOf('s8')
  const start = { bytesReceived: 1000, timestamp: 1_000_000, packetsReceived: 100, packetsLost: 1 }
  addReport(newSample(), stream, received(start))
  const sample = newSample()
  const later = { ...start, bytesReceived: 6000, timestamp: 1_005_000 }
  addReport(sample, stream, received(later))
  const sound = { r_uid: 8, r_a_br: 8, r_sid: 's8', r_los: 0 }
  const packets = { audio_pkt_recv: 100, audio_recv_pkt_lost: 1 }
  expect(sample.r_list).toEqual([{ ...sound, ...packets }])
  const video = { kind: 'video', bytesReceived: 500, timestamp: 1_005_000 } as const
  addReport(sample, stream, received({ ...video, framesPerSecond: 24 }))
  expect(sample.r_list).toEqual([{ ...sound, ...packets, r_v_fr: 24, r_delay: 9 }])
})

test.each<[string, RtpReport]>([
  ['of the other direction', { type: 'outbound-rtp', kind: 'audio', bytesSent: 5, timestamp: 1 }],
  ['without bytes', received({ timestamp: 1 })],
  ['without a time', received({ bytesReceived: 5 })],
])('A report %s does not count', (_name, report) => {
  const sample = newSample()
  expect(addReport(sample, streamOf('s8'), report)).toBe(false)
  expect(sample.r_list).toEqual([])
})
