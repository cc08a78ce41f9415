import { ask } from '../components/ConfirmDialog/modal-confirm'
import styles from './questions.module.css'

const QUESTION = { okText: '确定', closeByHashChange: false, forceShow: true }

const getTips = (channel: string, room: string) => (
  <>
    即将前往<b className={styles.name}>{channel}</b>的<b className={styles.name}>{room}</b>
    语音子频道
  </>
)

/** A link leads into a conversation: nobody is drawn into one unasked. */
export async function wantsToGo(channel: string, room: string, signal: AbortSignal) {
  const options = { ...QUESTION, title: '前往语音子频道', width: 480 }
  return (await ask({ ...options, content: getTips(channel, room) }, signal)) === 'ok'
}

export async function wantsToChangeRooms(signal: AbortSignal) {
  const content = '是否离开当前语音子频道，前往新的语音子频道？'
  const options = { ...QUESTION, title: '前往新的语音子频道', width: 420, content }
  return (await ask(options, signal)) === 'ok'
}
