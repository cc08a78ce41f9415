import { numberOf, textOf } from '../values/foreign'

/** Kinds of a game team-up, as its card names them. */
export const TEAM_BATTLE_MAP_TYPE = { 1: '匹配', 3: '排位' } as const

/** The grade whose stars the card counts. */
export const MAX_SHOW_GRADE = '最强王者'

export const TEAM_STATE = { 1: '组队中', 2: '已结束', 3: '游戏中' } as const

/** Regions of a game account. */
export const ACCOUNT_TYPE = { qq: 'QQ', wx: '微信' } as const

/** From where the panel of a team-up is opened. */
export const Scene = {
  /** The input bar. */
  scene1305: 1,
  /** A team-up that exists already. */
  scene1126: 2,
} as const

export const TeamBattleMapType = { MatchingGame: 1, QualifyingGame: 3 } as const

/** A team-up without a state has ended. */
export const TeamState = { Teaming: 1, Ended: 2, Playing: 3 } as const

/** Who may join the team. */
export function gradesOf(team: Record<string, unknown>): string {
  if (numberOf(team.teamBattleMapType) === TeamBattleMapType.MatchingGame) return '无限制'
  const lowest = gradeOf(team.minShowGrade, team.minWangZheStars)
  return `${lowest}-${gradeOf(team.maxShowGrade, team.maxWangZheStars)}`
}

function gradeOf(grade: unknown, stars: unknown): string {
  return grade === MAX_SHOW_GRADE ? `${grade}${numberOf(stars) || 0}星` : textOf(grade)
}
