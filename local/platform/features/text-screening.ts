import * as v from 'valibot'
import { success } from '../envelope'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'

const Text = v.object({ source: v.string(), text: v.string() })
const SENSITIVE = ['敏感词', '代练', '外挂']

export const isSensitive = (text: string) => SENSITIVE.some((word) => text.includes(word))

export const textScreening: Feature = {
  pc(host) {
    host.get('/japi/channel/pc/common/tool/checkStringSync', ({ query }) => {
      const { text } = checkFields(Text, query)
      return success({ hitSensitive: isSensitive(text) })
    })
  },
}
