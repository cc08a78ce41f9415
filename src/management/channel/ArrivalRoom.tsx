import { useRef, useState } from 'react'
import { recordOf } from '../../channels/channel-api'
import { channelRequests } from '../../channels/channel-requests'
import { useFirstChannelInfoByID } from '../../channels/current-channel'
import { useLoaded } from '../../channels/useLoaded'
import { Button } from '../../components/Button/Button'
import { Empty } from '../../components/Empty/Empty'
import { Icon } from '../../components/Icon/Icon'
import type { PopupPlace } from '../../components/Popup/Popup'
import { PopupMenu } from '../../components/PopupMenu/PopupMenu'
import { useLockFn } from '../../timing/useLockFn'
import styles from './channel-manage.module.css'

interface OpenRoom {
  secondChannelId?: string | number
  secondChannelName?: string
}

/** The room where newcomers arrive. */
export function ArrivalRoom({ firstChannelId }: { firstChannelId: number }) {
  const channel = useFirstChannelInfoByID(firstChannelId)
  const savedId = Number(channel.defaultSecondChannelId ?? 0)
  const [chosen, setChosen] = useState<{ id: number; name: string; insteadOf: number }>()
  const isChosen = chosen?.insteadOf === savedId
  const chosenId = isChosen ? chosen.id : savedId
  const chosenName = isChosen ? chosen.name : channel.defaultSecondChannelName
  const [place, setPlace] = useState<PopupPlace>()
  const [isSaving, setSaving] = useState(false)
  const box = useRef<HTMLButtonElement>(null)

  const save = useLockFn(async () => {
    setSaving(true)
    await channelRequests.setChannelBizExt({ firstChannelId, defaultSecondChannelId: chosenId })
    setSaving(false)
  })
  function toggle() {
    const { left, top, height } = box.current?.getBoundingClientRect() ?? new DOMRect()
    setPlace(place ? undefined : { x: left, y: top, height })
  }
  return (
    <section className={styles.field}>
      <h3>默认进入子频道</h3>
      <p>新用户默认访问的子频道，仅PC有效</p>
      <div className={styles.line}>
        <button
          ref={box}
          type="button"
          aria-haspopup="menu"
          aria-expanded={place !== undefined}
          className={styles.select}
          onClick={toggle}
        >
          <span>{chosenName || '未设置'}</span>
          <Icon type="arrow-down" size={16} />
        </button>
        {chosenId > 0 && chosenId !== savedId && (
          <Button loading={isSaving} onClick={save}>
            保存
          </Button>
        )}
      </div>
      {place && (
        <OpenSubChannelDropdown
          firstChannelId={firstChannelId}
          chosenId={chosenId}
          at={place}
          button={box}
          onClickItem={({ secondChannelId: id, secondChannelName: name = '' }) =>
            setChosen({ id: Number(id), name, insteadOf: savedId })
          }
          onClose={() => setPlace(undefined)}
        />
      )}
    </section>
  )
}

interface OpenSubChannelDropdownProps {
  firstChannelId: number
  chosenId: number
  at: PopupPlace
  button: React.RefObject<HTMLElement | null>
  onClickItem: (room: OpenRoom) => void
  onClose: () => void
}

/** The rooms that are open to everybody. */
function OpenSubChannelDropdown(props: OpenSubChannelDropdownProps) {
  const { firstChannelId, chosenId, onClickItem, ...menu } = props
  const [data] = useLoaded(async () => {
    const reply = await channelRequests.getAllOpenSubChannelList(firstChannelId)
    return reply && { ...reply, data: toRooms(reply.data) }
  })
  return (
    <PopupMenu
      {...menu}
      label="默认进入子频道"
      className={styles.rooms ?? ''}
      isLoading={!data}
      entries={(data ?? []).map((room) => ({
        key: String(room.secondChannelId),
        label: room.secondChannelName || '子频道',
        choice: 'one',
        isChecked: Number(room.secondChannelId) === chosenId,
        onClick: () => onClickItem(room),
      }))}
      empty={<Empty size={80} emptyText="暂无可用子频道" />}
    />
  )
}

const toRooms = (rows: unknown): OpenRoom[] =>
  Array.isArray(rows) ? rows.map((row) => recordOf<OpenRoom>(row) ?? {}) : []
