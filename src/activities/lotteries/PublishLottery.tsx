/*
 * Lets the user describe a lottery and publish it, with the lottery history of the room as a
 * second view. `Content` owns the draft: the fields and prize editors send changes that are merged
 * into it, and each render derives from it the form that is checked and sent. Publishing hands
 * this form to `publishLottery` and closes the dialog only if the lottery was registered. The
 * history merely hides the fields, so the draft is still there on the way back.
 */
import { useEffect, useRef, useState } from 'react'
import { isDescribed, isDrawTime, isReady, MOST_PRIZES } from '#common/lotteries'
import { dot } from '../../analytics/dots'
import { readPlace } from '../../channels/visit/place'
import { ChannelTextArea } from '../../components/ChannelTextArea/ChannelTextArea'
import { DatePicker } from '../../components/DatePicker/DatePicker'
import { Dialog } from '../../components/Dialog/Dialog'
import { EndButton } from '../../components/Dialog/EndButton'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { SwitchRow } from '../../components/SettingRow/SettingRow'
import { notify } from '../../components/ToastHost/notify'
import { usePipRightOperates } from '../pip-right-operates'
import { describeRoom } from './describe-room'
import { LotteryHistoryList } from './LotteryHistoryList'
import { LotteryPrizeEditor } from './LotteryPrizeEditor'
import { type LotteryDraft, newLottery, newPrize, type PrizeDraft, toForm } from './lottery-draft'
import styles from './PublishLottery.module.css'
import { publishLottery } from './publish-lottery'

interface PublishLotteryProps {
  onClose: () => void
}

/** Starts a lottery in the room that is open. */
export const PublishLottery = ({ onClose }: PublishLotteryProps) => (
  <Dialog
    open
    model={false}
    width={375}
    showTitle={false}
    showFooter={false}
    contentNoPadding
    onClose={onClose}
  >
    <Content onClose={onClose} />
  </Dialog>
)

function Content({ onClose: close }: PublishLotteryProps) {
  // `useState` keeps what `readPlace` gave on the first render. The lottery, the history and the
  // analytics stay with that room even if the user moves to another while the dialog is open.
  const [room] = useState(readPlace)
  // Passed uncalled, so later renders do not make new prizes with new ids. The draw time starts as
  // the current time, so a new draft is not ready until a later one is chosen.
  const [draft, setDraft] = useState(newLottery)
  const [isInHistory, setInHistory] = useState(false)
  const [isPublishing, setPublishing] = useState(false)
  // Set by the date picker through `onRefusal`. It is kept beside the form checks because
  // `isReady` sees only the date in the draft.
  const [isTimeRefused, setTimeRefused] = useState(false)
  // A ref, because `publish` reads it after an await, where a state value would still be the one
  // from its own render.
  const isOpen = useRef(true)
  // Decides only whether the switch for collecting addresses is drawn; `surveyRelate` starts at 0
  // and changes through that switch.
  const offersForms = usePipRightOperates('switchs').some(({ bizKey }) => bizKey === 'survey')
  useEffect(() => {
    // Needed although the ref starts as true: in development, Strict Mode runs the effect, its
    // cleanup and the effect again, which would otherwise leave it false.
    isOpen.current = true
    dot.view('11010220200H', describeRoom(room))
    return () => {
      isOpen.current = false
    }
  }, [room])

  // Merges into the newest draft, so fields that are not named keep their values.
  const change = (changes: Partial<LotteryDraft>) => setDraft((now) => ({ ...now, ...changes }))
  /** Answers may come once a prize has changed its place, or is gone. */
  const changePrize = (id: string, renew: (prize: PrizeDraft) => PrizeDraft) =>
    setDraft((now) => ({
      ...now,
      prizes: now.prizes.map((prize) => (prize.id === id ? renew(prize) : prize)),
    }))
  // The same form serves the checks and the request. A description of blanks becomes empty, a
  // count of '0100' becomes 100, and an empty count becomes NaN.
  const form = toForm(draft)
  const publish = async () => {
    // Without the first test, another click during the request could register a second lottery.
    if (isPublishing || isTimeRefused) return
    setPublishing(true)
    // Sends the form of the render in which the button was pressed; edits made during the request
    // are not in it. After a failure the draft stays and can be sent again.
    const isDone = await publishLottery(form, room)
    setPublishing(false)
    // The user may have closed the dialog during the request; it is not closed a second time then.
    if (isDone && isOpen.current) close()
  }
  return (
    <div className={styles.dialog}>
      <header className={styles.bar}>
        {isInHistory && (
          <IconButton label="返回" onClick={() => setInHistory(false)}>
            <Icon type="back" size={20} />
          </IconButton>
        )}
        <h2>{isInHistory ? '抽奖记录' : '发布抽奖'}</h2>
        {!isInHistory && (
          <button type="button" className={styles.link} onClick={() => setInHistory(true)}>
            抽奖记录
          </button>
        )}
        <IconButton label="关闭" onClick={close}>
          <Icon type="close" size={16} />
        </IconButton>
      </header>
      {isInHistory && <LotteryHistoryList room={room} />}
      <div className={styles.content} hidden={isInHistory}>
        <section>
          <h3>抽奖说明</h3>
          <ChannelTextArea
            label="抽奖说明"
            placeholder="可填写参与方式、领取期限、注意事项等内容"
            maxLen={500}
            value={draft.lotteryDesc}
            onChange={(lotteryDesc) => change({ lotteryDesc })}
            onBlur={() => form.lotteryDesc || notify('info', '抽奖说明不能为空哦')}
          />
        </section>
        <section>
          <h3>抽奖设置</h3>
          <div className={styles.row}>
            <span>开奖时间：</span>
            <DatePicker
              label="开奖时间"
              value={draft.lotteryTime}
              onRefusal={setTimeRefused}
              isMarked={isDescribed(form) && !isDrawTime(form.lotteryTime)}
              onChange={(date) => {
                // Stored before the check and whatever its result, so a date out of range stays in
                // the draft, `isReady` fails and the button keeps colour 2. Later renders check
                // the date again.
                change({ lotteryTime: date.getTime() })
                if (!isDrawTime(date.getTime())) notify('info', '开奖时间须大于5分钟且小于30天')
              }}
            />
          </div>
          {offersForms && (
            <SwitchRow
              name="开奖后自动收集中奖者收货地址"
              isOn={draft.surveyRelate === 1}
              onToggle={() => change({ surveyRelate: 1 - draft.surveyRelate })}
            />
          )}
        </section>
        <section>
          <h3>奖品设置</h3>
          {draft.prizes.map((prize, index) => (
            <LotteryPrizeEditor
              key={prize.id}
              place={index + 1}
              prize={prize}
              onChange={(renew) => changePrize(prize.id, renew)}
              onRemove={
                draft.prizes.length > 1
                  ? () => change({ prizes: draft.prizes.filter(({ id }) => id !== prize.id) })
                  : undefined
              }
            />
          ))}
          {draft.prizes.length < MOST_PRIZES && (
            <button
              type="button"
              className={styles.add}
              onClick={() => change({ prizes: [...draft.prizes, newPrize()] })}
            >
              <Icon type="add" size={16} />
              添加奖品
            </button>
          )}
        </section>
      </div>
      <EndButton
        className={styles.publish}
        hidden={isInHistory}
        typeColor={isReady(form) && !isTimeRefused ? 1 : 2}
        loading={isPublishing}
        onClick={publish}
      >
        发布
      </EndButton>
    </div>
  )
}
