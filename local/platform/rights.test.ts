import { expect, test } from 'vitest'
import { rightsIn } from './rights'
import { admin, lin, visitor, xia, ye } from './seeds/people'
import { plantSeeds } from './seeds/seed'

const HALL = 7100002
const BOARD = 7100001
const MEETING = 7100003
const MANAGERS_ROOM = 7100006

const { state } = plantSeeds()

test.each([
  ['the owner', lin, { [BOARD]: 'manages', [MEETING]: 'manages', [MANAGERS_ROOM]: 'manages' }],
  [
    'an administrator',
    admin,
    { [BOARD]: 'manages', [HALL]: 'manages', [MANAGERS_ROOM]: 'manages' },
  ],
  ["a room's administrator", xia, { [BOARD]: 'views', [MEETING]: 'manages', [HALL]: 'speaks' }],
  ['a member', ye, { [BOARD]: 'views', [HALL]: 'speaks', [MANAGERS_ROOM]: '' }],
  ['a visitor', visitor, { [BOARD]: 'views', [HALL]: 'views', [MANAGERS_ROOM]: '' }],
])('%s', (_name, uid, expected) => {
  const rights = Object.keys(expected).map((id) => {
    const subChannel = state.subChannels[Number(id)]
    if (!subChannel) throw new Error(`No ${id}`)
    const { manages, maySpeak, mayView } = rightsIn(state, uid, subChannel)
    return [id, manages ? 'manages' : maySpeak ? 'speaks' : mayView ? 'views' : '']
  })
  expect(Object.fromEntries(rights)).toEqual(expected)
})
