/*
 * Serves the three steps by which a PC client founds a channel: a check beforehand, the list of
 * templates and the creation itself. Creation repeats the phone check, since nothing ties it to an
 * earlier one. It settles every refusal of its own before it first writes to the state, then
 * builds the channel, its groups and rooms from the template, and makes the founder a member last.
 */
import * as v from 'valibot'
import { ChannelType } from '#common/channel-kinds'
import { signedInCaller } from '../callers'
import { addFirstChannel, addSubChannel, addSubChannelGroup } from '../channel-layout'
import { channelTemplates } from '../channel-templates'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { addMember } from '../membership'
import { avatarOf } from '../pictures'
import { findPicture, pictureAddress } from './pictures'
import { lengthOf, mustBePublishable } from './text-screening'

const PATH = '/japi/channel/pc/v3/first'
const PHONE_NEEDED = 21005
/**
 * In units of `lengthOf`, not characters: the refusal below 4 speaks of two characters, so a
 * Chinese one counts as two.
 */
const SHORTEST_NAME = 4
const LONGEST_NAME = 24

const NewChannel = v.object({
  firstChannelName: v.pipe(v.string(), v.trim()),
  icon: v.pipe(v.string(), v.nonEmpty()),
  banner: v.optional(v.string(), ''),
  templateId: Id,
})

/** Whoever has bound a phone may found a channel. */
export const creatingChannels: Feature = {
  pc(host, platform) {
    const { addresses, state } = platform

    // A user with no credentials at all is refused like one whose credentials hold no phone.
    function mustHavePhone(uid: number): void {
      if (!state.credentials[uid]?.phone) throw new Refusal(PHONE_NEEDED, '请先绑定手机')
    }

    host.get(`${PATH}/preCheckApplyCreateChannel`, (request) => {
      mustHavePhone(signedInCaller(state, request))
      return success({ checkPass: true })
    })

    host.get(`${PATH}/templateList/v2`, (request) => {
      // Called for its refusal alone; the list is the same for everybody.
      signedInCaller(state, request)
      return success({
        templateList: channelTemplates.map(({ id, name, description }) => ({
          templateId: id,
          templateName: name,
          templateDesc: description,
          templatePcIcon: pictureAddress(addresses, avatarOf(id)),
          templateIcon: pictureAddress(addresses, avatarOf(id)),
        })),
      })
    })

    host.post(`${PATH}/applyCreateChannel`, async (request) => {
      const uid = signedInCaller(state, request)
      mustHavePhone(uid)
      // The name arrives trimmed, so spaces around it don't help it reach the shortest length.
      const { firstChannelName: name, ...form } = checkFields(NewChannel, request.body)
      if (lengthOf(name) < SHORTEST_NAME) throw new Refusal(BAD_REQUEST, '频道名称不能少于两个字')
      mustBePublishable(name, '频道名称', LONGEST_NAME)
      const template = channelTemplates.find(({ id }) => id === form.templateId)
      if (!template) throw new Refusal(BAD_REQUEST, '频道模板不存在')
      // Both pictures are awaited before anything is stored, so a failed lookup leaves no
      // half-made channel. There is no `await` after this, so other requests can't run while it is
      // being built. An empty banner adds no key at all.
      const look = {
        avatar: await findPicture(platform, form.icon),
        ...(form.banner && { banner: await findPicture(platform, form.banner) }),
      }

      const type = ChannelType.self
      const channel = addFirstChannel(state, { name, type, ownerUid: uid, ...look })
      // The member table has to be there from the start; the founder enters it below, once the
      // rooms exist.
      state.members[channel.id] = {}
      for (const [groupName, rooms] of Object.entries(template.rooms)) {
        const group = addSubChannelGroup(state, channel, groupName)
        for (const room of rooms) addSubChannel(state, group, room)
      }
      addMember(platform, channel.id, uid)
      return success({ firstChannelId: channel.id })
    })
  },
}
