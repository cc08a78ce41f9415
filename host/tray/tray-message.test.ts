import { expect, test } from 'vitest'
import type { TrayNotice } from '#common/ipc/tray'
import { TrayMessage } from './tray-message'

const notice = (fid: string, sid: string, text: string, rest: Partial<TrayNotice> = {}) => ({
  fid,
  sid,
  text,
  seqId: '1',
  type: 0 as const,
  atSubjectName: '',
  ...rest,
})

function receive(...notices: TrayNotice[]) {
  const messages = new TrayMessage()
  for (const one of notices) {
    messages.add(one)
    messages.reveal(one.fid, one.sid, {})
  }
  return messages
}

const lines = (messages: TrayMessage) =>
  messages.displayMessageList.map(({ fid, text, unreadTotal }) => [fid, text, unreadTotal])

test('each first-level channel has one line, with its latest notice and all their number', () => {
  const texts = ['1', '2', '3'].map((text) => notice('X', 'A', text))
  const messages = receive(...texts, notice('X', 'B', '4'), notice('Y', 'C', '5'))
  expect(lines(messages)).toEqual([
    ['Y', '5', 1],
    ['X', '4', 4],
  ])
  expect(messages.unreadTotal).toBe(5)

  messages.remove('X', 'A')
  expect(lines(messages)[1]).toEqual(['X', '4', 1])
  messages.remove('X', 'unknown')
  messages.remove('Y')
  expect(lines(messages)).toEqual([['X', '4', 1]])
  messages.remove('X', 'B')
  expect(messages.size).toBe(0)
})

test('names that come late bring back neither what was read nor an older text', () => {
  const messages = new TrayMessage()
  const names = { firstChannelBaseInfo: { headUrl: '', channelName: '小屋' } }
  messages.add(notice('X', 'A', 'first'))
  expect(lines(messages)).toEqual([])
  messages.add(notice('X', 'A', 'second'))
  messages.reveal('X', 'A', names)
  expect(messages.displayMessageList).toMatchObject([{ text: 'second', unreadTotal: 2, ...names }])

  messages.clear()
  messages.reveal('X', 'A', names)
  expect(messages.size).toBe(0)
})

test.each([
  [1, '', '[有人@我]'],
  [2, '', '[@所有人]'],
  [3, '周六常客', '[@周六常客]'],
  [3, '', ''],
  [0, '周六常客', ''],
] as const)(
  'a notice of type %i for "%s" is described as "%s"',
  (type, atSubjectName, typeDesc) => {
    const messages = receive(notice('X', 'A', 'text', { type, atSubjectName }))
    expect(messages.displayMessageList).toMatchObject([{ typeDesc }])
  },
)
