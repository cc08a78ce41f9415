import { autoScrollForElements } from '@atlaskit/pragmatic-drag-and-drop-auto-scroll/element'
import { createSelector } from '@reduxjs/toolkit'
import { isEqual } from 'es-toolkit'
import { type ReactNode, useEffect, useRef } from 'react'
import { useCheckIsLv1Inside } from '../../channels/membership'
import { SubChannelService } from '../../channels/sub-channel-service'
import { RowList } from '../../components/RowList/RowList'
import { useService } from '../../services/service-look-up'
import type { RootState } from '../../start/create-store'
import { useAppSelector } from '../../store/app-hooks'
import { useDragging } from '../ordering/dragging'
import { SubChannelOrderServices, selectShownGroups } from '../ordering/sub-channel-order'
import { reportClickSubChannel } from '../side-bar-dots'
import { type SideBarRow, toKey, toRows } from './rows'
import { SubChannelGroupHeader } from './SubChannelGroupHeader'
import { SubChannelItem } from './SubChannelItem'
import styles from './SubChannelList.module.css'
import { useRoomClicks } from './useRoomClicks'
import { useScrollMemory } from './useScrollMemory'
import { useSeenRows } from './useSeenRows'

const ROW_HEIGHT = 36
const HEADER_HEIGHT = 32

const selectCanOrder = ({ permissionReducer }: RootState) =>
  permissionReducer.lv1ChannelPermissionData.dragDrop

const selectRows = createSelector(
  [selectShownGroups, (state: RootState) => state.channel.subChannel.entities, selectCanOrder],
  (groups, entities, withEmptyGroups) =>
    toRows(groups, {
      typeOf: (sid) => entities[sid] && (entities[sid].secondChannelType ?? 0),
      withEmptyGroups,
    }),
)

/** The rooms of one first-level channel, in their groups. Mounted anew for each channel. */
export function SubChannelList({ firstChannelId }: { firstChannelId: number }) {
  const rows = useAppSelector((state) => selectRows(state, firstChannelId), isEqual)
  const canOrder = useAppSelector(selectCanOrder)
  const isMember = useCheckIsLv1Inside()
  const { chosen, click, doubleClick } = useRoomClicks()
  const layout = useService(SubChannelService)
  const order = useService(SubChannelOrderServices)
  const scroller = useRef<HTMLElement>(null)
  const noteSeen = useSeenRows(firstChannelId, rows, scroller)
  useScrollMemory(firstChannelId, rows.length > 0, scroller)
  useEffect(() => {
    const element = scroller.current
    return element && canOrder ? autoScrollForElements({ element }) : undefined
  }, [canOrder])

  const draw = (row: SideBarRow, tabIndex: 0 | -1) =>
    row.kind === 'group' ? (
      <SubChannelGroupHeader
        {...row}
        tabIndex={tabIndex}
        onToggle={() => {
          reportClickSubChannel(firstChannelId, row.id)
          layout.toggleGroupFoldStateByID(row.id, firstChannelId)
        }}
      />
    ) : (
      <SubChannelItem
        id={row.id}
        groupId={row.groupId}
        firstChannelId={firstChannelId}
        isChosen={row.id === chosen}
        isMember={isMember}
        tabIndex={tabIndex}
        onClick={click}
        onDoubleClick={doubleClick}
      />
    )
  return (
    <RowList
      ref={scroller}
      rows={rows}
      toKey={toKey}
      toHeight={({ kind }) => (kind === 'group' ? HEADER_HEIGHT : ROW_HEIGHT)}
      label="子频道列表"
      className={styles.list ?? ''}
      onScroll={noteSeen}
    >
      {(row, tabIndex) => (
        <Movable row={row} isEnabled={canOrder} onMove={(move) => order.move(firstChannelId, move)}>
          {draw(row, tabIndex)}
        </Movable>
      )}
    </RowList>
  )
}

interface MovableProps {
  row: SideBarRow
  isEnabled: boolean
  onMove: Parameters<typeof useDragging>[0]['onMove']
  children: ReactNode
}

function Movable({ row, isEnabled, onMove, children }: MovableProps) {
  const { element, isDragging, dropSide } = useDragging({ what: row, isEnabled, onMove })
  return (
    <div ref={element} className={styles.row} data-dragging={isDragging} data-drop={dropSide}>
      {children}
    </div>
  )
}
