/*
 * Draws the fields of one prize in a lottery draft and, once a prize sends codes by itself, the
 * fields for those codes. Nothing is kept here: values come in through `prize`, and edits go out
 * through `onChange` as functions from the current prize to the next one. Choices that decide
 * which codes still fit pass through `withChoice`; the name, the typed codes and the sheet are
 * replaced directly. An upload makes two such edits, one before the request and one after its
 * answer.
 */
import MenuItem from '@mui/material/MenuItem'
import { isPrizeCount, PrizeType } from '#common/lotteries'
import { replyOf } from '../../channels/channel-api'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { LimitInput } from '../../components/LimitInput/LimitInput'
import { Select } from '../../components/Select/Select'
import { SwitchRow } from '../../components/SettingRow/SettingRow'
import { notify } from '../../components/ToastHost/notify'
import { downloadExcel, uploadExcel } from '../../files/spreadsheets'
import { operationRequestServices } from '../../im/message-requests'
import { CodeWay, needsSheet, type PrizeDraft, withChoice } from './lottery-draft'
import styles from './PublishLottery.module.css'

const PRIZE_TYPE_LABELS = { [PrizeType.thing]: '实物奖品', [PrizeType.virtual]: '虚拟奖品' }
/**
 * `Object.entries` gives these keys back as strings, so the menu turns them into numbers again.
 * With `'1'` in place of 1, `way === CodeWay.typed` would be false and the text area would not
 * show.
 */
const CODE_INPUT_WAY_LABELS = { [CodeWay.typed]: '在线填写', [CodeWay.sheet]: '表格上传' }

interface LotteryPrizeEditorProps {
  prize: PrizeDraft
  /** From 1. */
  place: number
  /**
   * Takes a function rather than a finished prize, so that an edit made after an await starts from
   * the prize as it is by then, not as it was when last drawn.
   */
  onChange: (renew: (prize: PrizeDraft) => PrizeDraft) => void
  /**
   * Left out for a prize that has to stay; its button is then not drawn.
   */
  onRemove?: (() => void) | undefined
}

export function LotteryPrizeEditor({ prize, place, onChange, onRemove }: LotteryPrizeEditorProps) {
  const { name, count, prizeType, autoSend } = prize
  // Count, type and sending decide together which codes a prize may keep. With sending on, going
  // from 100 to 101 prizes switches to a sheet and empties the typed codes.
  const choose = (change: Parameters<typeof withChoice>[1]) =>
    onChange((now) => withChoice(now, change))
  // Runs on leaving the field and only tells the user. The text stays in the draft as typed, so it
  // has to be converted for the check.
  const checkCount = () => {
    if (!isPrizeCount(Number(count))) notify('info', '奖品数量只能输入1~99999的正整数')
  }
  return (
    <fieldset className={styles.prize} aria-label={`奖品${place}`}>
      <div className={styles.row}>
        {onRemove && (
          <IconButton label="删除奖品" className={styles.remove} onClick={onRemove}>
            <Icon type="minus" size={16} />
          </IconButton>
        )}
        <span>奖品{place}: </span>
        <Select
          size="small"
          value={prizeType}
          inputProps={{ 'aria-label': '奖品类型' }}
          onChange={(type) => choose({ prizeType: type })}
        >
          {Object.entries(PRIZE_TYPE_LABELS).map(([type, label]) => (
            <MenuItem key={type} value={type}>
              {label}
            </MenuItem>
          ))}
        </Select>
        <div className={styles.field}>
          <LimitInput
            size="small"
            value={name}
            onBlur={() => name || notify('info', '奖品名称不能为空哦')}
            placeholder="请输入奖品描述"
            maxlength={10}
            onChange={(text) => onChange((now) => ({ ...now, name: text }))}
          />
        </div>
      </div>
      <div className={styles.row}>
        <span>奖品{place}数量: </span>
        <div className={styles.field}>
          <LimitInput
            size="small"
            onBlur={checkCount}
            placeholder="请输入奖品数量"
            value={count}
            onChange={(text) => choose({ count: text })}
          />
        </div>
      </div>
      {prizeType === PrizeType.virtual && (
        <SwitchRow
          name="自动发放激活码"
          description="（超过100个必须上传表格）"
          isOn={Boolean(autoSend)}
          onToggle={() => choose({ autoSend: autoSend ? 0 : 1 })}
        />
      )}
      {Boolean(autoSend) && <Codes prize={prize} onChange={onChange} />}
    </fieldset>
  )
}

function Codes({ prize, onChange }: Pick<LotteryPrizeEditorProps, 'prize' | 'onChange'>) {
  const { way, sheetName, isUploading, virtualCodeListStr } = prize
  // Empty lines do not count: 'A\n\nB' gives 2. The number only sets the height of the text area:
  // 72 for up to two lines, 108 for three, and 216 from six on.
  const lines = virtualCodeListStr.split('\n').filter(Boolean).length
  const upload = async () => {
    // The flag is part of the prize, so it outlasts this component when sending is switched off
    // and on again during an upload.
    if (isUploading) return notify('info', '正在上传中，请稍后~')
    // A rejected choice and an empty list both end as no file. The flag is not set yet, so there
    // is nothing to undo.
    const [file] = (await uploadExcel().catch(() => undefined)) ?? []
    if (!file) return
    onChange((now) => ({ ...now, isUploading: true }))
    const reply = await replyOf(operationRequestServices.uploadExcelFile(file))
    const isDone = reply?.error === 0
    if (isDone) notify('success', '上传成功')
    else notify('info', reply?.msg || '网络错误，请稍后再试~')
    // `Object()` makes an empty object of a missing answer, so reading the id cannot throw and
    // gives ''. The sheet enters the prize only if the upload succeeded and the prize, as it is by
    // then, still sends codes from a sheet; otherwise only the flag is cleared.
    const sheet = {
      virtualCodeExcelRid: String(Object(reply?.data).originalRid ?? ''),
      sheetName: file.name,
    }
    // He may have chosen to type them meanwhile.
    onChange((now) => ({
      ...now,
      isUploading: false,
      ...(isDone && now.autoSend && now.way === CodeWay.sheet && sheet),
    }))
  }
  return (
    <>
      <div className={styles.row}>
        <Select
          size="small"
          value={way}
          disabled={needsSheet(prize)}
          inputProps={{ 'aria-label': '激活码填写方式' }}
          onChange={(chosen) => onChange((now) => withChoice(now, { way: chosen }))}
        >
          {Object.entries(CODE_INPUT_WAY_LABELS).map(([key, label]) => (
            <MenuItem key={key} value={Number(key)}>
              {label}
            </MenuItem>
          ))}
        </Select>
        {way === CodeWay.sheet && (
          <button
            type="button"
            className={styles.link}
            onClick={() => downloadExcel(operationRequestServices.downloadTemplate())}
          >
            下载模板
          </button>
        )}
      </div>
      {way === CodeWay.typed && (
        <textarea
          className={styles.codes}
          aria-label="激活码"
          placeholder="输入同等数量的激活码，每行1个，多个请换行"
          style={{ height: lines <= 2 ? 72 : Math.min(36 * lines, 216) }}
          value={virtualCodeListStr}
          onChange={({ target }) =>
            onChange((now) => ({ ...now, virtualCodeListStr: target.value }))
          }
        />
      )}
      {way === CodeWay.sheet && (
        <div className={styles.row}>
          <button type="button" className={styles.link} onClick={upload}>
            {isUploading ? '正在上传中...' : '+ 选择文件'}
          </button>
          {sheetName && (
            <>
              <span className={styles.sheet}>{sheetName}</span>
              <IconButton
                label="删除表格"
                onClick={() =>
                  onChange((now) => ({ ...now, sheetName: '', virtualCodeExcelRid: '' }))
                }
              >
                <Icon type="close" size={14} />
              </IconButton>
            </>
          )}
        </div>
      )}
    </>
  )
}
