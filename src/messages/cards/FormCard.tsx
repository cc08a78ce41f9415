import dayjs from 'dayjs'
import { useMemo } from 'react'
import { isPlatformPage } from '#common/webapi/own-hosts'
import { Icon } from '../../components/Icon/Icon'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { getSingleInstance } from '../../services/service-look-up'
import { numberOf, textOf } from '../../values/foreign'
import { readCustomData } from '../custom-data'
import type { MessageBodyProps } from '../message-bodies'
import { messageListPort } from '../message-list-port'
import { MessageOrigin } from '../message-origin'
import { MessageServices } from '../text/message-services'
import { TextPayloadArray } from '../text/TextPayloadArray'
import styles from './ActivityCard.module.css'

const OPEN = 3
const STATES: Record<number, string> = { 1: '审核中', 2: '未通过', [OPEN]: '进行中' }

/** A form that members are asked to fill in. */
export function FormCard(props: MessageBodyProps) {
  const { message, origin } = props
  const card = useMemo(
    () =>
      getSingleInstance(MessageServices).getCollectionFormDesc(
        message,
        readCustomData(message),
        '\n',
      ),
    [message],
  )
  if (!card) return null
  const { payload: form, list } = card
  const status = numberOf(form.status)
  const end = numberOf(form.endTime)
  const act = () => {
    if (origin === MessageOrigin.ToDoModal) return
    if (origin === MessageOrigin.TopPanel) messageListPort.jumpTo(message.sequence)
    else openForm(props, textOf(form.surveyId))
  }
  return (
    <div className={styles.message}>
      <TextPayloadArray array={list} />
      <button type="button" className={styles.card} onClick={act}>
        <span className={styles.head}>
          <Icon type="survey" />
          <strong>我发起了信息收集</strong>
          <span className={styles.state} data-open={status === OPEN || undefined}>
            {STATES[status] ?? '已结束'}
          </span>
        </span>
        <span>截止日期：{end ? dayjs.unix(end).format('YYYY-MM-DD HH:mm') : ''}</span>
      </button>
    </div>
  )
}

/** The platform's own page learns who fills it in. */
async function openForm({ firstChannelId, secondChannelId }: MessageBodyProps, surveyId: string) {
  const { config } = hostChannel.environment
  const page = `${config.H5_ACTIVITES_URL}/survey-h5#/survey`
  const fields = new URLSearchParams({
    firstChannelId: String(firstChannelId),
    secondChannelId: String(secondChannelId),
    surveyId,
  })
  if (isPlatformPage(page, config)) fields.set('token', await login.getToken())
  const url = `${page}?${fields}`
  getSingleInstance(InteractServices).emit('CLICK_IFRAME_POP', { url, title: '信息收集' })
}
