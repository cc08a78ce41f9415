import { useLayoutEffect, useRef, useState } from 'react'
import type { IdentityGroupItem } from '../../channels/identity-groups/identities'
import { Icon } from '../../components/Icon/Icon'
import type { PopupPlace } from '../../components/Popup/Popup'
import { PopupMenu } from '../../components/PopupMenu/PopupMenu'
import { useAppDispatch, useAppSelector } from '../../store/app-hooks'
import { reverseEscapeChar } from '../../text/entities'
import { channelManageSlice } from '../channel-management'
import { mayBeDeleted } from './delete-group'
import styles from './identity-groups.module.css'

interface IdentityGroupSideListProps {
  groups: readonly IdentityGroupItem[]
  current: IdentityGroupItem
  onDelete: (group: IdentityGroupItem) => void
}

/** Leads from one group to another. */
export function IdentityGroupSideList(props: IdentityGroupSideListProps) {
  const { groups, current, onDelete } = props
  const dispatch = useAppDispatch()
  const mayDelete = useAppSelector(
    (state) => state.permissionReducer.lv1ChannelPermissionData.groupDelete,
  )
  const [menu, setMenu] = useState<{ at: PopupPlace; group: IdentityGroupItem }>()
  const list = useRef<HTMLDivElement>(null)
  const elementId = ({ identityGroupId = '' }: IdentityGroupItem) =>
    `IdentityGroup-${identityGroupId}`
  const currentId = elementId(current)
  useLayoutEffect(() => {
    const element = document.getElementById(currentId)
    if (element) list.current?.scrollTo({ top: element.offsetTop - list.current.offsetTop })
  }, [currentId])
  return (
    <div ref={list} className={styles.list}>
      {groups.map((group) => (
        <button
          key={elementId(group)}
          id={elementId(group)}
          type="button"
          className={styles.row}
          aria-current={group === current}
          data-hint={reverseEscapeChar(group.name)}
          onClick={() => dispatch(channelManageSlice.actions.updateCurrentIdentityGroup(group))}
          onContextMenu={(event) => {
            event.preventDefault()
            const { clientX: x, clientY: y } = event
            if (mayDelete && mayBeDeleted(group)) setMenu({ at: { x, y }, group })
          }}
        >
          <span style={{ color: group.color }}>
            <Icon type="group-user" size={16} />
          </span>
          <span className={styles.text}>{reverseEscapeChar(group.name)}</span>
        </button>
      ))}
      {menu && (
        <PopupMenu
          key={elementId(menu.group)}
          at={menu.at}
          label={reverseEscapeChar(menu.group.name)}
          entries={[
            {
              key: 'delete',
              label: '删除身份组',
              isDangerous: true,
              onClick: () => onDelete(menu.group),
            },
          ]}
          onClose={() => setMenu(undefined)}
        />
      )}
    </div>
  )
}
