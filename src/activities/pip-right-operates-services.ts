import { Subscription } from 'rxjs'
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { read } from '../channels/channel-api'
import type { Place } from '../channels/visit/place'
import { followNotices } from '../im/follow-notices'
import { TimServices } from '../im/tim-services'
import { getDriveBlackPayload } from '../messages/text/custom-payloads'
import { LatestLoad } from '../services/latest-load'
import { getSingleInstance } from '../services/service-look-up'
import { Service } from '../signin/service-base'
import { either, numberOf, optional, text } from '../values/foreign'
import { toSquadState } from './activity-notices'
import { pipRightOperatesSlice, type RoomActivity } from './pip-right-operates'

const { updatePipRightSwitchs, updatePipRightExtraData, updateDriveBlacks } =
  pipRightOperatesSlice.actions

const Activities = v.array(
  v.object({
    bizKey: v.string(),
    label: text,
    extraData: optional(v.object({ url: optional(v.string()) })),
  }),
)

const Check = v.record(
  v.string(),
  v.object({ open: optional(either), gangId: optional(either), cid2: optional(either) }),
)

/** What the open room offers beside writing, and the news of its team-ups. */
export class PipRightOperatesServices extends Service {
  readonly #checks = new LatestLoad()
  #teamUps = new Subscription()

  /** Asks what a room offers. Gives whether that is known now, or not wanted any more. */
  async getPipRightCheck(room: Place): Promise<boolean> {
    const isWanted = this.#checks.start()
    const activities = await this.#getPipStatic()
    if (!activities) return !isWanted()
    if (activities.length === 0) return true
    const bizKeys = activities.map(({ bizKey }) => bizKey).join(',')
    const reply = await read('chat/pipRightCheck', { ...room, bizKeys })
    if (!isWanted()) return true
    const check = v.safeParse(Check, reply?.data)
    if (reply?.error !== 0 || !check.success) return false
    const { auction, gameExchange } = check.output
    this.dispatch(
      updatePipRightExtraData({
        auction: { gangId: auction?.gangId ?? 0 },
        gameExchange: { cid2: gameExchange?.cid2 ?? 0 },
      }),
    )
    const isOpen = ({ bizKey, extraData }: RoomActivity) =>
      numberOf(check.output[bizKey]?.open) === 1 &&
      // Without both there is nothing to open.
      (bizKey !== 'gameExchange' || Boolean(extraData?.url && gameExchange?.cid2))
    this.dispatch(updatePipRightSwitchs(activities.filter(isOpen)))
    return true
  }

  /** What a room offered is nothing to the next one. */
  forgetRoom(): void {
    this.#checks.end()
    this.dispatch(updatePipRightSwitchs([]))
    this.dispatch(updatePipRightExtraData({}))
  }

  /** Hears of the team-ups of a room, in place of those that it heard of before. */
  registerDriveBlackServies(secondChannelId: number): void {
    this.clearDriveBlackServies()
    const update = (state: Parameters<typeof updateDriveBlacks>[0]) =>
      this.dispatch(updateDriveBlacks(state))
    this.#teamUps = getSingleInstance(TimServices)
      .getObservable('rnew', secondChannelId)
      .subscribe((messages) => {
        for (const message of messages) {
          const data = getDriveBlackPayload(message)
          if (data) update({ msgType: numberOf(data.msgType) || 0, data })
        }
      })
    this.#teamUps.add(
      followNotices({
        [EnumBizType.DriveBlackUpdate]: (notice) => {
          if (notice.secondChannelId === secondChannelId) update(toSquadState(notice))
        },
      }),
    )
  }

  clearDriveBlackServies(): void {
    this.#teamUps.unsubscribe()
    this.dispatch(updateDriveBlacks({}))
  }

  /** All that rooms may offer. Nothing means that there was no answer. */
  async #getPipStatic(): Promise<RoomActivity[] | undefined> {
    const reply = await read('chat/pipStatic')
    if (reply?.error !== 0) return undefined
    return v.parse(v.fallback(Activities, []), reply.data)
  }
}
