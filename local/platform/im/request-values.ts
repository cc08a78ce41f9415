import * as v from 'valibot'
import { type NativeElement, ZVIMElemType } from '#common/engines/im-records'
import type { Plain, RequestName, RequestValue } from '#common/im/protocol'

const Integer = v.pipe(v.number(), v.safeInteger())
const Text = v.optional(v.string())

/** What the engines of other users rely on; the rest of an element passes through. */
const Element = v.variant('elemType', [
  v.looseObject({ elemType: v.literal(ZVIMElemType.ZVIM_ELEM_TYPE_TEXT), text: v.string() }),
  v.looseObject({ elemType: v.literal(ZVIMElemType.ZVIM_ELEM_TYPE_FACE), data: Text }),
  v.looseObject({
    elemType: v.literal(ZVIMElemType.ZVIM_ELEM_TYPE_CUSTOM),
    data: Text,
    extension: Text,
  }),
  v.looseObject({
    elemType: v.literal(ZVIMElemType.ZVIM_ELEM_TYPE_IMAGE),
    imageList: v.array(v.looseObject({ size: Integer })),
  }),
  v.looseObject({
    elemType: v.literal(ZVIMElemType.ZVIM_ELEM_TYPE_VIDEO),
    videoSize: Integer,
    snapshotSize: Integer,
  }),
]) as v.GenericSchema<unknown, Plain<NativeElement>>

const SignOfLife = v.object({
  openTopicId: v.string(),
  data: v.record(v.string(), v.string()),
})

/** What every request of an engine has to look like. */
export const requestValues: {
  [Name in RequestName]: v.GenericSchema<unknown, RequestValue<Name>>
} = {
  signIn: v.object({
    hashId: v.string(),
    token: v.string(),
    signInId: v.optional(v.string()),
    position: v.optional(Integer),
    life: v.optional(SignOfLife),
  }),
  groups: v.object({}),
  topics: v.object({ groupId: v.optional(v.string()) }),
  history: v.object({
    topicId: v.string(),
    from: v.optional(v.object({ sequence: Integer, isNewer: v.boolean() })),
    count: Integer,
  }),
  find: v.array(v.string()),
  send: v.object({
    topicId: v.string(),
    clientTime: Integer,
    random: Integer,
    priority: v.number(),
    atUserList: v.array(v.string()),
    cloudCustomData: v.string(),
    elements: v.array(Element),
  }),
  revoke: v.string(),
  markRead: v.object({ id: v.string(), position: Integer }),
  signOfLife: v.optional(SignOfLife),
}
