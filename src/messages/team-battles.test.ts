import { expect, test } from 'vitest'
import { gradesOf } from './team-battles'

test.each([
  [{ teamBattleMapType: '1', minShowGrade: '钻石', maxShowGrade: '星耀' }, '无限制'],
  [{ teamBattleMapType: 3, minShowGrade: '钻石', maxShowGrade: '星耀' }, '钻石-星耀'],
  [
    {
      teamBattleMapType: 3,
      minShowGrade: '最强王者',
      maxShowGrade: '最强王者',
      maxWangZheStars: 20,
    },
    '最强王者0星-最强王者20星',
  ],
  [{}, '-'],
])('a team %o takes the grades %s', (team, grades) => {
  expect(gradesOf(team)).toBe(grades)
})
