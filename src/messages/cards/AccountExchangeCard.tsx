import { useMemo } from 'react'
import * as v from 'valibot'
import { isPlatformPage } from '#common/webapi/own-hosts'
import { Avatar } from '../../components/Avatar/Avatar'
import { ForeignPicture } from '../../components/ForeignPicture/ForeignPicture'
import { getSingleInstance } from '../../services/service-look-up'
import { selectLoginUser } from '../../signin/my-user-info'
import { getStore } from '../../store/app-store'
import { openLink } from '../../text/links'
import { either, line, number, optional, text } from '../../values/foreign'
import { CommonIframeWrapperServices } from '../../window/common-iframe-wrapper-services'
import styles from './Cards.module.css'
import { transPrice } from './price'

/** A game account that is for sale, or that was valued. */
const GameExchangeCard = v.object({
  orderType: optional(number),
  webUrl: optional(text),
  openMode: optional(number),
  title: optional(line),
  goodsImgs: optional(v.array(v.object({ thumbImg: optional(text) }))),
  gameServerName: optional(line),
  gameKeyword1: optional(line),
  gameKeyword2: optional(line),
  /** In fen. */
  goodsPrice: optional(either),
  rating: optional(number),
  ownerNickName: optional(line),
  ownerDesc: optional(line),
  valueList: optional(v.array(v.object({ avt: optional(text), nickName: optional(line) }))),
})

type GameExchangeCard = v.InferOutput<typeof GameExchangeCard>

const SALE = 1
const VALUATION = 3
const IN_FRAME = 1
const IN_BROWSER = 2

/** The best grades have names; the others share one. */
const GRADES: Record<number, string> = { 15: '极品', 10: '优质' }

export function AccountExchangeCard({ sent }: { sent: unknown }) {
  const cardInfo = useMemo(() => v.parse(v.fallback(GameExchangeCard, {}), sent), [sent])
  const { orderType, title, goodsImgs, gameServerName, gameKeyword1, gameKeyword2 } = cardInfo
  const isValued = orderType === VALUATION
  const picture = goodsImgs?.[0]?.thumbImg
  const keywords = [gameKeyword1, gameKeyword2].filter(Boolean)
  if (!isValued && orderType !== SALE) return <div className={styles.account} />
  return (
    <button type="button" className={styles.account} onClick={() => open(cardInfo)}>
      <span className={styles.goods}>
        {picture && (
          <ForeignPicture src={picture} alt="" className={styles.preview} draggable={false} />
        )}
        <span className={styles.text}>
          <span className={styles.title}>
            {isValued && <i className={styles.grade}>{GRADES[cardInfo.rating ?? 0] ?? '普通'}</i>}
            {title || (isValued ? '暂无角色名' : '暂无标题')}
          </span>
          <span className={styles.line}>{gameServerName || '暂无大区信息'}</span>
          <span className={styles.line}>{keywords.join(' ') || '暂无关键词'}</span>
          {isValued && <Owner cardInfo={cardInfo} />}
        </span>
      </span>
      <span className={styles.foot}>
        {isValued && <Valuers list={cardInfo.valueList ?? []} />}
        <b className={styles.price}>{transPrice(cardInfo.goodsPrice)}</b>
      </span>
    </button>
  )
}

const Owner = ({ cardInfo: { ownerNickName, ownerDesc } }: { cardInfo: GameExchangeCard }) => (
  <>
    <span className={styles.line}>号主 {ownerNickName || '暂无号主昵称'}</span>
    {ownerDesc && <span className={styles.line}>{ownerDesc}</span>}
  </>
)

function Valuers({ list }: { list: NonNullable<GameExchangeCard['valueList']> }) {
  const [first] = list
  if (!first) return <span className={styles.line}>暂无估价信息</span>
  return (
    <span className={styles.valuers}>
      <Avatar src={first.avt} size={20} alt="" />
      {first.nickName || 'Zerva用户'}
      {list.length > 1 && ` ... 等${list.length}人`}为帐号估价
    </span>
  )
}

async function open({ webUrl, openMode }: GameExchangeCard) {
  if (!webUrl) return
  if (openMode === IN_BROWSER) openLink(webUrl)
  if (openMode !== IN_FRAME) return
  const frames = getSingleInstance(CommonIframeWrapperServices)
  frames.openIframeWrapper(await withUser(webUrl), { width: 380, height: 504 })
}

/** The platform's own pages learn who looks at them. */
async function withUser(address: string): Promise<string> {
  if (!isPlatformPage(address, hostChannel.environment.config)) return address
  const { uid, nickname, avatar } = selectLoginUser(getStore().getState())
  const page = new URL(address)
  const user = { token: await login.getToken(), uid: String(uid), nickName: nickname, avatar }
  for (const [name, value] of Object.entries(user)) page.searchParams.set(name, value)
  return page.href
}
