import { debounce, isEqual } from 'es-toolkit'
import { useEffect, useState } from 'react'
import { type Ext, streamDot } from '../../analytics/dots'
import { selectGroupBySubChannelId } from '../../channels/rooms/sub-channel-views'
import { Button } from '../../components/Button/Button'
import { Radio } from '../../components/Radio/Radio'
import { SwitchRow } from '../../components/SettingRow/SettingRow'
import { notify } from '../../components/ToastHost/notify'
import { getStore } from '../../store/app-store'
import styles from './greeting.module.css'
import {
  type RoomProps,
  requestGreeting,
  type SentGreeting,
  saveGreeting,
} from './greeting-requests'
import { ImageUpload } from './ImageUpload'
import { ReceptionTextInput } from './ReceptionTextInput'

const EMPTY = { pushSwitch: 0, textContent: '', firstImage: '', secondImage: '' }
const LONGEST = 300
const GATHERING = 200

const toForm = ({ text_content, images = [], switch: pushSwitch }: SentGreeting) => ({
  pushSwitch: pushSwitch ?? 0,
  textContent: text_content ?? '',
  firstImage: images[0]?.url ?? '',
  secondImage: images[1]?.url ?? '',
})

/** What the room says to everybody who comes in. */
export function VoiceModel({ firstChannelId, secondChannelId }: RoomProps) {
  const room = { firstChannelId, secondChannelId }
  const [form, setForm] = useState(EMPTY)
  // Nothing until it has come: whatever is changed before would be lost, or replace it.
  const [saved, setSaved] = useState<typeof EMPTY>()
  const [editable, setEditable] = useState(true)
  const isLoading = !saved
  const isLocked = isLoading || !editable
  const change = (changes: Partial<typeof EMPTY>) => setForm((form) => ({ ...form, ...changes }))

  useEffect(() => {
    let isShown = true
    report()
    requestGreeting({ firstChannelId, secondChannelId }).then((reply) => {
      if (!isShown) return
      if (reply?.error !== 0) {
        setSaved(EMPTY)
        notify('error', reply?.msg || '网络繁忙')
        return
      }
      const data = reply.data ?? {}
      setForm(toForm(data))
      setSaved(toForm(data))
      setEditable(data.audit_status !== 0)
    })
    return () => {
      isShown = false
    }
  }, [firstChannelId, secondChannelId])

  async function save() {
    reportOf(room, '1')
    const { pushSwitch, textContent, firstImage, secondImage } = form
    if (!editable) {
      notify('error', '接待语图片内容已推送审核')
      return
    }
    if (pushSwitch && !textContent && !firstImage && !secondImage) {
      notify('error', '接待语不能为空')
      return
    }
    const reply = await saveGreeting(room, {
      text_content: textContent,
      first_image: firstImage,
      second_image: secondImage,
      switch: pushSwitch,
    })
    if (reply?.error !== 0) {
      notify('error', reply?.msg || '网络繁忙')
      return
    }
    notify('info', reply.msg)
    setEditable(false)
    setForm(form)
    setSaved(form)
  }
  // Whoever closes the dialog right after the click has saved as well.
  const [saveSoon] = useState(() => debounce((run: () => void) => run(), GATHERING))

  const isDirty = !isEqual(form, saved)
  const pictures = [
    ['firstImage', 1],
    ['secondImage', 2],
  ] as const
  return (
    <>
      <header className={styles.header}>
        <h2>接待语设置</h2>
        <Button typeColor={0} disabled={isLoading} onClick={() => setForm(EMPTY)}>
          重置
        </Button>
        <Button
          typeColor={editable && isDirty ? 1 : 0}
          disabled={isLoading}
          onClick={() => saveSoon(save)}
        >
          保存
        </Button>
      </header>
      <h3 className={styles.name}>接待语推送频率</h3>
      <Radio
        label="仅用户每次进入语音频道推送"
        checked
        value={1}
        onChange={() => {}}
        disabled={isLocked}
      />
      <h3 className={styles.name}>接待语内容</h3>
      <ReceptionTextInput
        placeholder="支持输入文字、emoj，不支持url和子频道超链接"
        label="接待语内容"
        maxLimit={LONGEST}
        defaultValue={form.textContent}
        disabled={isLocked}
        onChange={(textContent) => change({ textContent })}
      />
      <div className={styles.pictures}>
        {pictures.map(([name, idx]) => (
          <ImageUpload
            key={idx}
            {...room}
            idx={idx}
            url={form[name]}
            disabled={isLocked}
            onChange={(_, url) => change({ [name]: url })}
          />
        ))}
      </div>
      <SwitchRow
        name="开启接待语"
        description="（开启后，系统将在语音子频道聊天区自动推送接待语）"
        isOn={form.pushSwitch === 1}
        disabled={isLocked}
        onToggle={() => {
          reportOf(room, '2')
          change({ pushSwitch: Number(!form.pushSwitch) })
        }}
      />
    </>
  )
}

const report = (ext?: Ext) => streamDot.expose('20010220600J', ext)

/** "1" for saving, "2" for the switch. */
function reportOf({ firstChannelId, secondChannelId }: RoomProps, _act_type: '1' | '2') {
  const group = selectGroupBySubChannelId(getStore().getState(), secondChannelId)
  const place = { _pinid: firstChannelId, _s_pinid: secondChannelId }
  report({ ...place, _act_type, _group_id: String(group ?? '') })
}
