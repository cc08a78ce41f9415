import { countBy } from 'es-toolkit'
import { MSG_AT_ALL, MSG_AT_CUSTOM_PREFIX } from '#common/engines/im-records'
import { EMOJI_CODES } from '../../text/emojis'

interface Payload {
  text?: string | undefined
  atUserList?: string[] | undefined
}

function mentionKind(id: string): number {
  if (id.includes(MSG_AT_ALL)) return 2
  return id.includes(MSG_AT_CUSTOM_PREFIX) ? 3 : 1
}

/** What analytics hears of a message that is being sent: never its words. */
export function describeSent({ text = '', atUserList = [] }: Payload) {
  const emojis = (text.match(/\[[^[\]\n\r]+\]/g) ?? []).filter((code) => EMOJI_CODES.has(code))
  const counts = Object.entries(countBy(emojis, (code) => code))
  return {
    _msg_num: String(text.length),
    _emoji_name_pv: counts.map(([code, count]) => `${code}#${count}`).join(','),
    _at_msg_type: atUserList.map(mentionKind).join(','),
  }
}
