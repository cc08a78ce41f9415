import { createSelector } from '@reduxjs/toolkit'
import { isEqual } from 'es-toolkit'
import { useCallback, useEffect, useRef } from 'react'
import { useCheckIsLv1Inside, useCheckIsLv1Visitor } from '../../channels/me/membership'
import { SubChannelService } from '../../channels/rooms/sub-channel-service'
import { useCurrentVisitChannelID } from '../../channels/visit/current-visit'
import { RowList } from '../../components/RowList/RowList'
import { useService } from '../../services/service-look-up'
import type { RootState } from '../../start/create-store'
import { useAppSelector } from '../../store/app-hooks'
import { selectShownGroups } from '../ordering/sub-channel-order'
import { useOrdering } from '../ordering/useOrdering'
import { reportClickSubChannel } from '../side-bar-dots'
import { MovableRow } from './MovableRow'
import { type SideBarRow, toKey, toRows } from './rows'
import { SubChannelGroupHeader } from './SubChannelGroupHeader'
import { SubChannelItem } from './SubChannelItem'
import styles from './SubChannelList.module.css'
import { useChosenRoom } from './useChosenRoom'
import { useScrollMemory } from './useScrollMemory'
import { useSeenRows } from './useSeenRows'

const ROW_HEIGHT = 36
const HEADER_HEIGHT = 32
const toHeight = ({ kind }: SideBarRow) => (kind === 'group' ? HEADER_HEIGHT : ROW_HEIGHT)

/** A group is dragged with its rooms. */
const isPartOf = (row: SideBarRow, dragged: string | undefined) =>
  dragged !== undefined &&
  (toKey(row) === dragged || (row.kind === 'room' && dragged === `group ${row.groupId}`))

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
  const { open, chosen, clicks } = useChosenRoom()
  const layout = useService(SubChannelService)
  const scroller = useRef<HTMLElement>(null)
  const noteSeen = useSeenRows(firstChannelId, rows, scroller)
  const { dragged, drop } = useOrdering({ firstChannelId, rows, isEnabled: canOrder, scroller })
  useScrollMemory(firstChannelId, rows.length > 0, scroller)
  useVisitedRoom()

  const toggle = useCallback(
    (groupId: number) => {
      reportClickSubChannel(firstChannelId, groupId)
      layout.toggleGroupFoldStateByID(groupId, firstChannelId)
    },
    [firstChannelId, layout],
  )
  return (
    <RowList
      ref={scroller}
      rows={rows}
      toKey={toKey}
      toHeight={toHeight}
      label="子频道列表"
      shown={toKey({ kind: 'room', id: open })}
      data-role="subchannellist"
      className={styles.list ?? ''}
      onScroll={noteSeen}
    >
      {(row, tabIndex) => (
        <MovableRow
          row={row}
          isEnabled={canOrder}
          isDragged={isPartOf(row, dragged)}
          drop={toKey(row) === drop?.key ? drop.at : undefined}
        >
          {row.kind === 'group' ? (
            <SubChannelGroupHeader {...row} tabIndex={tabIndex} onToggle={toggle} />
          ) : (
            <SubChannelItem
              id={row.id}
              groupId={row.groupId}
              firstChannelId={firstChannelId}
              isOpen={row.id === open}
              isChosen={row.id === chosen}
              isMember={isMember}
              tabIndex={tabIndex}
              clicks={clicks}
            />
          )}
        </MovableRow>
      )}
    </RowList>
  )
}

/** A visitor has no read marks on the servers, so that what he looks at counts as read here. */
function useVisitedRoom() {
  const secondChannelId = useCurrentVisitChannelID('secondChannelId')
  const isVisitor = useCheckIsLv1Visitor()
  const isKnown = useAppSelector((state) => secondChannelId in state.channel.subChannel.entities)
  const layout = useService(SubChannelService)
  useEffect(() => {
    if (isVisitor && isKnown) layout.clearLastMessageStatus(secondChannelId)
  }, [isVisitor, isKnown, secondChannelId, layout])
}
