import { expect, test } from 'vitest'
import type { ReactionEntry } from '../chat-list-message'
import { type OwnReaction, withOwnReaction } from './own-reaction'

const thumb = (count: number, hasClick?: number): ReactionEntry => ({
  declareEmoticonId: 1,
  declareEmoticonContent: '点赞',
  count,
  ...(hasClick !== undefined && { hasClick }),
})
const before = [thumb(1, 0)]
const own = [thumb(2, 1)]

test.each<[string, ReactionEntry[] | undefined, Partial<OwnReaction>, ReactionEntry[]]>([
  ['the answer comes first', before, { before }, [thumb(2, 1)]],
  ['the notice came first', [thumb(2)], { before }, [thumb(2, 1)]],
  ['the first one', undefined, { declareEmoticonId: 1 }, [thumb(1, 1)]],
  ['it stood already', before, { before, isOld: true }, [thumb(1, 1)]],
  ['taken back', own, { before: own, isGiven: false }, [thumb(1, 0)]],
  ['taken back, notice first', [thumb(1, 1)], { before: own, isGiven: false }, [thumb(1, 0)]],
  ['the last one is taken back', [thumb(1, 1)], { isGiven: false }, []],
  ['it was gone already', [], { before: own, isGiven: false, isOld: true }, []],
])('a reaction counts once: %s', (_name, now, change, expected) => {
  const answer = { declareEmoticonId: '1', declareEmoticonContent: '点赞', isGiven: true }
  expect(withOwnReaction(now, { ...answer, isOld: false, before: now, ...change })).toEqual(
    expected,
  )
})
