import * as v from 'valibot'
import type { NativeElement } from '#common/engines/im-records'
import type { Plain, RequestFrame, RequestName, RequestValue } from './protocol'

type Schemas = { [Name in RequestName]: v.GenericSchema<unknown, RequestValue<Name>> }

const Element = v.custom<Plain<NativeElement>>(
  (value) => typeof (value as Partial<NativeElement> | null)?.elemType === 'number',
)

const values = {
  signIn: v.object({
    hashId: v.string(),
    token: v.string(),
    resume: v.optional(v.object({ signInId: v.string(), position: v.number() })),
  }),
  groups: v.undefined(),
  topics: v.object({ groupId: v.optional(v.string()) }),
  history: v.object({
    topicId: v.string(),
    from: v.optional(v.object({ sequence: v.number(), isNewer: v.boolean() })),
    count: v.number(),
  }),
  find: v.array(v.string()),
  send: v.object({
    topicId: v.string(),
    clientTime: v.number(),
    random: v.number(),
    priority: v.number(),
    atUserList: v.array(v.string()),
    cloudCustomData: v.string(),
    elements: v.array(Element),
  }),
  revoke: v.string(),
  markRead: v.object({ id: v.string(), position: v.number() }),
  signOfLife: v.object({
    openTopicId: v.optional(v.string()),
    data: v.record(v.string(), v.string()),
  }),
} satisfies Schemas

/** Nothing where it isn't what an engine sends. */
export function readRequest(text: string): RequestFrame | undefined {
  try {
    const { id, name, value } = JSON.parse(text)
    if (typeof id !== 'number' || !Object.hasOwn(values, name)) return undefined
    return { id, name, value: v.parse(values[name as RequestName], value) } as RequestFrame
  } catch {
    return undefined
  }
}
