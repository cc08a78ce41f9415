/*
 * Lets managers change a first-level channel: its name and pictures, the room where newcomers
 * arrive, how people get in, and its keywords. Most routes first pass through one helper that
 * finds the channel and checks the right to manage it, then validate their own fields, and only
 * then write to the shared channel object. Changes of the look and of the default room are also
 * announced in the chat; those of the door and the keywords are not.
 */
import { uniq } from 'es-toolkit'
import type { FastifyRequest } from 'fastify'
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { RoleGroupType } from '#common/identity-groups'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, NOT_ALLOWED, Refusal, success } from '../envelope'
import { Id, Switch } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { groupsOf } from '../identity-groups'
import { findFirstChannel, mustManage } from '../rights'
import type { Access, FirstChannel } from '../state'
import { findPicture, pictureAddress } from './pictures'
import { mustBePublishable } from './text-screening'

const PATH = '/japi/channel/pc'
const LONGEST_NAME = 24
const LONGEST_QUESTION = 40
const LONGEST_ANSWER = 24
const LONGEST_KEYWORD = 10
const MOST_KEYWORDS = 50

const Channel = v.object({ firstChannelId: Id })
const Changes = v.object({
  ...Channel.entries,
  name: v.optional(v.pipe(v.string(), v.trim())),
  headUrl: v.optional(v.string()),
  bannerUrl: v.optional(v.string()),
  onlineCountSwitch: v.optional(Switch),
})
const Arrival = v.object({ ...Channel.entries, defaultSecondChannelId: Id })
/**
 * applyType decides which other fields are read: only '3' takes a question and an answer. Both
 * default to empty, so leaving one out meets the refusal in readQuestion and not a field error.
 */
const Door = v.variant('applyType', [
  v.object({ ...Channel.entries, applyType: v.picklist(['1', '2']) }),
  v.object({
    ...Channel.entries,
    applyType: v.literal('3'),
    question: v.optional(v.string(), ''),
    answer: v.optional(v.string(), ''),
  }),
])
const Keywords = v.object({ ...Channel.entries, keyWordStr: v.optional(v.string(), '') })

/** What the managers of a first-level channel change of it. */
export const channelSettings: Feature = {
  pc(host, platform) {
    const { addresses, chat, state } = platform
    // Checks only the channel id; callers check the same body again with their own, fuller schema.
    const findManaged = (request: FastifyRequest, fields: unknown): FirstChannel => {
      const { firstChannelId } = checkFields(Channel, fields)
      const channel = findFirstChannel(state, firstChannelId)
      mustManage(state, request, firstChannelId)
      return channel
    }

    host.post(`${PATH}/first/update`, async (request) => {
      const channel = findManaged(request, request.body)
      // A missing name means no change and falls back to the current one. A name of nothing but
      // spaces is trimmed to an empty text, doesn't fall back, and is refused below.
      const { name = channel.name, onlineCountSwitch, ...sent } = checkFields(Changes, request.body)
      // A picture that is missing or empty in the request keeps the current one.
      const look = {
        avatar: sent.headUrl ? await findPicture(platform, sent.headUrl) : channel.avatar,
        banner: sent.bannerUrl ? await findPicture(platform, sent.bannerUrl) : channel.banner,
      }
      // Compares the pictures found, not the addresses sent, so a manager may send back the
      // current ones along with a new name. Only a real change needs the owner.
      const isNewLook = look.avatar !== channel.avatar || look.banner !== channel.banner
      if (isNewLook && signedInCaller(state, request) !== channel.ownerUid) {
        throw new Refusal(NOT_ALLOWED, '只有频道主可以修改头像和封面')
      }
      if (!name) throw new Refusal(BAD_REQUEST, '频道名称不能为空')
      // An unchanged name isn't screened again, so it can't block other changes.
      if (name !== channel.name) mustBePublishable(name, '频道名称', LONGEST_NAME)
      Object.assign(channel, { name, ...look })
      // The stored flag is the opposite of the switch: switch on means the count isn't hidden.
      // Without the switch in the request the flag stays as it is.
      if (onlineCountSwitch !== undefined) channel.hidesOnlineCount = !onlineCountSwitch
      const { id: firstChannelId } = channel
      chat.notify({ firstChannelId }, EnumBizType.CNInfoModified, {
        firstChannelId,
        firstChannelName: name,
        headUrl: pictureAddress(addresses, look.avatar),
        bannerUrl: pictureAddress(addresses, look.banner),
        onlineCountSwitch: Number(!channel.hidesOnlineCount),
      })
      return success()
    })

    // Lets a client ask beforehand about the rule that the update route applies to pictures: owner
    // only.
    host.post(`${PATH}/v3/first/checkImgEditPermission`, (request) => {
      const uid = signedInCaller(state, request)
      const { firstChannelId } = checkFields(Channel, request.body)
      const { ownerUid } = findFirstChannel(state, firstChannelId)
      return success({ hasPermission: uid === ownerUid })
    })

    // Rooms open to everybody are those the channel's normal group may view. Without that group
    // there are none, and ids without a room behind them are skipped.
    const openRoomsOf = ({ id }: FirstChannel) => {
      const everybody = groupsOf(state, id).find(
        ({ type }) => type === RoleGroupType.GROUP_TYPE_NORMAL,
      )
      return (everybody?.viewedSubChannelIds ?? []).flatMap((room) => state.subChannels[room] ?? [])
    }
    host.get(`${PATH}/first/openSecondChannelList`, (request) =>
      success(
        openRoomsOf(findManaged(request, request.query)).map(({ id, name }) => ({
          secondChannelId: String(id),
          secondChannelName: name,
        })),
      ),
    )
    host.post(`${PATH}/first/setBizExt`, (request) => {
      const channel = findManaged(request, request.body)
      const { firstChannelId, defaultSecondChannelId } = checkFields(Arrival, request.body)
      // Chosen only among the open rooms, because newcomers have no rights beyond the normal group
      // and couldn't view another one.
      const room = openRoomsOf(channel).find(({ id }) => id === defaultSecondChannelId)
      if (!room) throw new Refusal(BAD_REQUEST, '该子频道未对所有人开放')
      channel.defaultSubChannelId = room.id
      const defaultSecondChannelName = room.name
      chat.notify({ firstChannelId }, EnumBizType.DefaultSubChannelInfo, {
        firstChannelId,
        defaultSecondChannelId,
        defaultSecondChannelName,
      })
      return success()
    })

    host.post(`${PATH}/accessApply/type/update`, (request) => {
      const channel = findManaged(request, request.body)
      const door = checkFields(Door, request.body)
      // Type 1 is stored as the absence of access settings, which the channel lists read back as
      // 1. Changing to it also drops an earlier question and answer.
      if (door.applyType === '1') delete channel.access
      else channel.access = door.applyType === '3' ? readQuestion(door) : { type: 2 }
      return success()
    })

    host.get(`${PATH}/v3/first/keyWord/query`, (request) =>
      success(findManaged(request, request.query).keywords ?? []),
    )
    host.post(`${PATH}/v3/first/keyWord/save`, (request) => {
      const channel = findManaged(request, request.body)
      const { keyWordStr } = checkFields(Keywords, request.body)
      // "a,,b,a" becomes ["a", "b"]. An empty text gives no keywords and so clears the list, since
      // the new list replaces the old one.
      const keywords = uniq(keyWordStr.split(',').filter(Boolean))
      if (keywords.length > MOST_KEYWORDS) {
        throw new Refusal(BAD_REQUEST, `最多添加${MOST_KEYWORDS}个关键词`)
      }
      // Spreading counts code points, so an emoji outside the basic plane counts as 1 where length
      // would say 2.
      if (keywords.some((word) => [...word].length > LONGEST_KEYWORD)) {
        throw new Refusal(BAD_REQUEST, `关键词最多${LONGEST_KEYWORD}个字符`)
      }
      channel.keywords = keywords
      return success()
    })
  },
}

/**
 * Throws before anything is returned, so a door with an unusable question leaves the channel's
 * access as it was.
 */
function readQuestion({ question, answer }: { question: string; answer: string }): Access {
  if (!question || !answer) throw new Refusal(BAD_REQUEST, '问题和答案不能为空')
  mustBePublishable(question, '问题', LONGEST_QUESTION)
  mustBePublishable(answer, '答案', LONGEST_ANSWER)
  return { type: 3, question, answer }
}
