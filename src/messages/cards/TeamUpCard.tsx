import { useMemo } from 'react'
import { Icon } from '../../components/Icon/Icon'
import { getSingleInstance } from '../../services/service-look-up'
import { numberOf, textOf } from '../../values/foreign'
import { readCustomData } from '../custom-data'
import type { MessageBodyProps } from '../message-bodies'
import {
  ACCOUNT_TYPE,
  gradesOf,
  TEAM_BATTLE_MAP_TYPE,
  TEAM_STATE,
  TeamState,
} from '../team-battles'
import { MessageServices } from '../text/message-services'
import { TextPayloadArray } from '../text/TextPayloadArray'
import styles from './ActivityCard.module.css'

/** A call for a match of a game that people play on their phones. */
export function TeamUpCard({ message }: MessageBodyProps) {
  const card = useMemo(
    () =>
      getSingleInstance(MessageServices).getDriveBlackDesc(message, readCustomData(message), '\n'),
    [message],
  )
  if (!card) return null
  const { payload: team, list } = card
  return (
    <div className={styles.message}>
      <TextPayloadArray array={list} />
      <div className={styles.card}>
        <div className={styles.head}>
          <Icon type="instant_play" />
          <strong>
            我发起了王者峡谷-{textOf(team.teamMemberMaxNum)}人
            {wordOf(TEAM_BATTLE_MAP_TYPE, team.teamBattleMapType)}
          </strong>
          <span
            className={styles.state}
            data-open={numberOf(team.teamState) === TeamState.Teaming || undefined}
          >
            {wordOf(TEAM_STATE, team.teamState)}
          </span>
        </div>
        <span>大区：{wordOf(ACCOUNT_TYPE, team.accountType)}</span>
        <span>段位：{gradesOf(team)}</span>
        <span className={styles.foot}>请在手机端点击本消息查看</span>
      </div>
    </div>
  )
}

function wordOf(words: Readonly<Record<string, string>>, key: unknown): string {
  const name = textOf(key)
  return Object.hasOwn(words, name) ? (words[name] ?? '') : ''
}
