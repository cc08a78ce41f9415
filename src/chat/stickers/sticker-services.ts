import { BehaviorSubject } from 'rxjs'
import { EnumBizType } from '#common/biz-types'
import { read, replyOf, toasts } from '../../channels/channel-api'
import { TimServices } from '../../im/tim-services'
import { MessageServices } from '../../messages/text/message-services'
import { LatestLoad } from '../../services/latest-load'
import { getSingleInstance } from '../../services/service-look-up'
import { Service } from '../../signin/service-base'
import { LOCAL_ARRAY_EMOJIS } from '../../text/emojis'
import { userHttp } from '../../webapi/http'

export interface FaceListEntry {
  id: number | string
  originalUrl: string
  originalWidth: number
  originalHeight: number
  thumbUrl?: string
  picUrl?: string
}

/** What a first-level channel offers its members. */
export interface ChannelStickers {
  firstChannelId: number | string
  headUrl: string
  channelName: string
  channelFaceList: FaceListEntry[]
}

interface StickerLists {
  collected: FaceListEntry[]
  channels: ChannelStickers[]
}

interface FaceList {
  userFace?: { userFaceList?: FaceListEntry[] }
  channelFace?: ChannelStickers[]
}

/** The stickers that the user may send. */
export class StickerServices extends Service {
  readonly #lists$ = new BehaviorSubject<StickerLists>({ collected: [], channels: [] })
  readonly #load = new LatestLoad()

  constructor() {
    super()
    // Notices come again with each start, and the lists may be older than they are.
    getSingleInstance(TimServices)
      .getSYSObservable(EnumBizType.UserFaceBlock)
      .subscribe(({ faceId }) => this.#remove(Number(faceId)))
  }

  getLists = (): StickerLists => this.#lists$.value

  subscribe = (listener: () => void): (() => void) => {
    const subscription = this.#lists$.subscribe(listener)
    return () => subscription.unsubscribe()
  }

  /** Without an answer the lists stay as they are. */
  async getChannelEmoticon(): Promise<void> {
    const isWanted = this.#load.start()
    const data = (await read<FaceList>('face/list', { opTime: 0 }))?.data
    if (!data || !isWanted()) return
    const lists = {
      collected: data.userFace?.userFaceList ?? [],
      channels: data.channelFace ?? [],
    }
    this.#lists$.next(lists)
    const stickers = [lists.collected, ...lists.channels.map((each) => each.channelFaceList)].flat()
    const shown = stickers.map(({ thumbUrl, picUrl }) => ({ src: thumbUrl || picUrl || '' }))
    getSingleInstance(MessageServices).lazyLoadImage([...LOCAL_ARRAY_EMOJIS, ...shown])
  }

  async deleteCollectEmoticon(id: FaceListEntry['id']): Promise<void> {
    const config = { options: toasts('删除') }
    const request = userHttp.post('/japi/channel/pc/face/delete', { faceId: `${id}` }, config)
    const reply = await replyOf(request)
    if (reply?.error === 0) await this.getChannelEmoticon()
  }

  /** Answers why it wasn't added, or nothing. */
  async addCollectEmoticon(file: File): Promise<string | undefined> {
    const path = '/japi/channel/pc/common/upload/uploadFace'
    const request = userHttp.post(path, { file }, { dataType: 'form-multipart' })
    const reply = await replyOf(request)
    if (reply?.error !== 0) return reply?.msg || '服务异常'
    await this.getChannelEmoticon()
    return undefined
  }

  #remove(faceId: number) {
    const { collected, channels } = this.getLists()
    const keep = ({ id }: FaceListEntry) => Number(id) !== faceId
    this.#lists$.next({
      collected: collected.filter(keep),
      channels: channels.map((each) => ({
        ...each,
        channelFaceList: each.channelFaceList.filter(keep),
      })),
    })
  }
}
