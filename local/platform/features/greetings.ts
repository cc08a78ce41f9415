/*
 * Lets those who manage a voice room read and set its greeting and upload pictures for it.
 * Pictures come first: an upload returns an address, and setting the greeting turns such addresses
 * back into the ids that are stored on the room. Each route finds the room and checks the caller's
 * right to it before it reads or changes anything there.
 */
import * as v from 'valibot'
import { isVoiceType } from '#common/channel-kinds'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { Id, Switch } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { findSubChannel, mustManageSubChannel } from '../rights'
import type { State } from '../state'
import { pictureAddress, readPictureId } from './pictures'
import { mustBePublishable } from './text-screening'

const PATH = '/pcgapi/ordnc/voice/reception'
/** Two for each character. */
const LONGEST = 600
const LARGEST_PICTURE = 10 * 1024 * 1024
/** The only choice there is: whenever somebody comes in. */
const AT_EACH_ENTRY = '1'

const Place = v.object({ first_channel_id: Id, second_channel_id: Id })
const Picture = v.object({ ...Place.entries, image: v.instance(Blob) })
const Greeting = v.object({
  ...Place.entries,
  text_content: v.string(),
  first_image: v.string(),
  second_image: v.string(),
  switch: Switch,
  frequency: v.literal(AT_EACH_ENTRY),
})

/** What a voice room says to who comes in. Nobody here reviews it, so that none is ever said. */
export const greetings: Feature = {
  pc(host, { addresses, pictures, state }) {
    host.get(`${PATH}/getReceptionShow`, (request) => {
      const room = findRoom(state, checkFields(Place, request.query))
      mustManageSubChannel(state, request, room)
      const { text = '', pictureIds = [], isOn = false } = room.greeting ?? {}
      // `audit_status` is 1 while the room has no greeting and 0 once one is stored. An unfilled
      // picture slot keeps its place in `images`.
      return success({
        text_content: text,
        images: pictureIds.map((id) => ({ url: id && pictureAddress(addresses, id) })),
        switch: Number(isOn),
        audit_status: Number(!room.greeting),
        frequency: Number(AT_EACH_ENTRY),
      })
    })

    host.post(`${PATH}/setReception`, (request) => {
      const fields = checkFields(Greeting, request.body)
      const room = findRoom(state, fields)
      mustManageSubChannel(state, request, room)
      // A stored greeting counts as under review, so a room that has one takes no other.
      if (room.greeting) throw new Refusal(BAD_REQUEST, '接待语正在审核中')
      const { text_content: text, first_image, second_image, switch: isOn } = fields
      mustBePublishable(text, '接待语', LONGEST)
      if (/https?:\/\//i.test(text)) throw new Refusal(BAD_REQUEST, '接待语不支持url')
      // An empty address is an unfilled slot, while one that yields no id is refused. Both slots
      // stay in order, so a lone second picture remains the second.
      const pictureIds = [first_image, second_image].map((address) => {
        const id = readPictureId(address, addresses)
        if (address && !id) throw new Refusal(BAD_REQUEST, '请先上传图片')
        return id
      })
      // Only a greeting that is switched on needs content; text or a single picture is enough.
      if (isOn && !text && !pictureIds.some(Boolean)) {
        throw new Refusal(BAD_REQUEST, '接待语不能为空')
      }
      room.greeting = { text, pictureIds, isOn }
      return { ...success(), msg: '保存成功，审核通过后生效' }
    })

    host.post(`${PATH}/uploadPic`, async (request) => {
      const { image, ...place } = checkFields(Picture, request.body)
      // The right to the room and the size are checked before the bytes are copied into a buffer.
      // Exactly 10M still passes.
      mustManageSubChannel(state, request, findRoom(state, place))
      if (image.size > LARGEST_PICTURE) throw new Refusal(BAD_REQUEST, '图片最大不超过10M')
      const picture = pictures.add(Buffer.from(await image.arrayBuffer()))
      if (!picture) throw new Refusal(BAD_REQUEST, '图片格式不支持')
      return success({ url: pictureAddress(addresses, picture.id) })
    })
  },
}

/**
 * The room has to belong to the channel named beside it and be a voice room. Either mismatch gives
 * the same refusal.
 */
function findRoom(state: State, place: v.InferOutput<typeof Place>) {
  const room = findSubChannel(state, place.second_channel_id)
  if (room.firstChannelId === place.first_channel_id && isVoiceType(room.type)) return room
  throw new Refusal(BAD_REQUEST, '该语音子频道不在此频道中')
}
