import { useEffect, useRef, useState } from 'react'
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { readPlace } from '../channels/visit/place'
import { followNotices } from '../im/follow-notices'
import type { SystemNotice } from '../im/im-observables'
import { useInteractEvents } from '../services/dialog-bus/useInteractEvents'
import { selectLoginUser } from '../signin/my-user-info'
import { getStore } from '../store/app-store'
import { useFramedPage } from '../window/useFramedPage'
import { ActivityFrameBox } from './ActivityFrameBox'
import { contentOf, isAuctionIn } from './activity-notices'
import { activityPage } from './activity-pages'

/** What a guild sells to its members. */
export function ModalGuildAuction() {
  const [isOpen, setOpen] = useState(false)
  useInteractEvents(({ type }) => {
    if (type === 'GUILD_AUCTION_POP') setOpen(true)
    if (type === 'UNCOVER_ROOM') setOpen(false)
  })
  return isOpen && <AuctionPage close={() => setOpen(false)} />
}

function AuctionPage({ close }: { close: () => void }) {
  const frame = useRef<HTMLIFrameElement>(null)
  const [url] = useState(auctionPage)
  // It says nothing itself.
  const tell = useFramedPage(frame, url, v.never(), () => {})
  useEffect(() => {
    const pass = (notice: SystemNotice) => tell(contentOf(notice))
    const passIfHere = (notice: SystemNotice) => {
      if (isAuctionIn(notice, readPlace())) pass(notice)
    }
    return followNotices({
      [EnumBizType.AuctionNewPrice]: passIfHere,
      [EnumBizType.AuctionGoodsChange]: passIfHere,
      [EnumBizType.AuctionUserScoreChange]: pass,
    })
  }, [tell])
  return (
    <ActivityFrameBox
      frame={frame}
      url={url}
      title="公会拍卖"
      style={{ width: 375, height: 650 }}
      onClose={close}
    />
  )
}

function auctionPage(): string {
  const state = getStore().getState()
  const { token, avatar, nickname: nickName, uid: userId } = selectLoginUser(state)
  const gangId = state.pipRightOperates.extraData.auction?.gangId ?? 0
  const fields = { gangId, token, avatar, nickName, userId }
  return activityPage(hostChannel.environment.config, 'union-sale', fields)
}
