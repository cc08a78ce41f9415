import dayjs from 'dayjs'
import { DatePicker } from '../../components/DatePicker/DatePicker'
import { SettingRow, SwitchRow } from '../../components/SettingRow/SettingRow'
import { notify } from '../../components/ToastHost/notify'
import styles from './fields.module.css'

const DEFAULT_DAYS = 7
const MOST_DAYS = 30

interface TopLiveConfigProps {
  top: boolean
  /** As YYYY-MM-DD. */
  topExpireTime: string
  onChange: (top: { isOpen: boolean; time: number }) => void
  /** Told why the day in the field can't be saved; the text is empty where it is none. */
  onRefusal: (reason: string | undefined) => void
}

/** Whether a live room stands in the channel's player, and until when. */
export function TopLiveConfig(props: TopLiveConfigProps) {
  const { top, topExpireTime, onChange, onRefusal } = props
  const today = dayjs().startOf('day')
  const last = today.add(MOST_DAYS, 'day')
  const standard = today.add(DEFAULT_DAYS, 'day')
  const end = topExpireTime ? dayjs(topExpireTime) : standard
  const findFault = (day: Date) => {
    if (today.isAfter(day)) return '生效时长最短1天'
    return last.isBefore(day) ? `生效时长最长${MOST_DAYS}天` : ''
  }
  const isOffered = (day: Date) => !findFault(day)

  function check(day: Date) {
    // Nobody has chosen the day that it begins with.
    if (!isOffered(day) && !end.isSame(day)) notify('info', findFault(day))
    return isOffered(day)
  }
  return (
    <div>
      <SwitchRow
        name="顶部展示"
        description="开启后，该直播间将优先展示在顶部播放器，生效期结束后自动关闭"
        isOn={top}
        onToggle={() => onChange({ isOpen: !top, time: standard.valueOf() })}
      />
      {top && (
        <SettingRow name="顶部展示生效期">
          <div className={styles.date}>
            <DatePicker
              label="顶部展示生效期"
              value={end.toDate()}
              withTime={false}
              dateFormat="YYYY年MM月DD日"
              dateValidator={check}
              checkEnableDate={isOffered}
              withOffsetDate
              onChange={(day) => onChange({ isOpen: true, time: day.getTime() })}
              onRefusal={(isRefused, day = end.toDate()) =>
                onRefusal(isRefused ? findFault(day) : undefined)
              }
            />
          </div>
        </SettingRow>
      )}
    </div>
  )
}
