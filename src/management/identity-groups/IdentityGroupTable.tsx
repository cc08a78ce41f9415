import { combine } from '@atlaskit/pragmatic-drag-and-drop/combine'
import { draggable, dropTargetForElements } from '@atlaskit/pragmatic-drag-and-drop/element/adapter'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { IDENTITY_GROUP_CREATE_TYPE, RoleGroupType } from '#common/identity-groups'
import { change } from '../../channels/channel-api'
import { ChannelServices } from '../../channels/channel-services'
import type { IdentityGroupItem } from '../../channels/identity-groups/identities'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { useService } from '../../services/service-look-up'
import { reverseEscapeChar } from '../../text/entities'
import { mayBeDeleted } from './delete-group'
import { toMove } from './group-order'
import styles from './identity-groups.module.css'

const { GROUP_TYPE_DIY, GROUP_TYPE_NORMAL, GROUP_TYPE_BLACK } = RoleGroupType
const { NORMAL_CREATE, NEW_USER } = IDENTITY_GROUP_CREATE_TYPE
const KEY = 'identityGroup'

interface IdentityGroupTableProps {
  firstChannelId: number
  groups: readonly IdentityGroupItem[]
  onOpen: (group: IdentityGroupItem, model: 'view' | 'edit') => void
  onDelete: (group: IdentityGroupItem) => void
  /** Loads the groups anew, and gives them too. */
  onChange: () => Promise<readonly IdentityGroupItem[] | undefined>
}

const customOf = (groups: readonly IdentityGroupItem[]) =>
  groups.filter(({ type }) => type === GROUP_TYPE_DIY)

/** The custom groups stand between the fixed ones, and can be dragged. */
export function IdentityGroupTable(props: IdentityGroupTableProps) {
  const { firstChannelId, groups, onOpen, onDelete, onChange } = props
  const channelServices = useService(ChannelServices)
  const [dropped, setDropped] = useState<IdentityGroupItem[]>()
  const isLast = ({ type }: IdentityGroupItem) =>
    type === GROUP_TYPE_NORMAL || type === GROUP_TYPE_BLACK
  const custom = dropped ?? customOf(groups)
  const lastMove = useRef<ReturnType<typeof onChange>>(undefined)

  async function move(from: string, to: string) {
    setDropped(toMove(custom, from, to).order)
    const moved = save(from, to, lastMove.current)
    lastMove.current = moved
    await moved
    if (lastMove.current !== moved) return
    lastMove.current = undefined
    setDropped(undefined)
  }
  /** The server takes only moves within its newest order, which others change too. */
  async function save(from: string, to: string, earlier: typeof lastMove.current) {
    const newest = customOf((await earlier) ?? groups)
    const place = { firstChannelId, ...toMove(newest, from, to).fields }
    const reply = await change('identityGroup/edit/index', place, '修改')
    if (reply?.error === 0) channelServices.getLv2ChannelList(firstChannelId, true)
    return onChange()
  }
  const row = (group: IdentityGroupItem) => (
    <IdentityGroupRow
      key={group.identityGroupId ?? ''}
      info={group}
      onMove={move}
      viewIdentityGroup={() => onOpen(group, 'view')}
      modifyIdentityGroup={() => onOpen(group, 'edit')}
      onDeleteConfirm={() => onDelete(group)}
    />
  )
  return (
    <table className={styles.table}>
      <thead>
        <tr>
          <th>名称</th>
          <th>创建类型</th>
          <th>成员</th>
          <th />
        </tr>
      </thead>
      <tbody>
        {groups.filter((group) => group.type !== GROUP_TYPE_DIY && !isLast(group)).map(row)}
        {custom.map(row)}
        {groups.filter(isLast).map(row)}
      </tbody>
    </table>
  )
}

interface IdentityGroupRowProps {
  info: IdentityGroupItem
  onMove: (from: string, to: string) => void
  viewIdentityGroup: () => void
  modifyIdentityGroup: () => void
  onDeleteConfirm: () => void
}

function IdentityGroupRow(props: IdentityGroupRowProps) {
  const { info, onMove, viewIdentityGroup, modifyIdentityGroup, onDeleteConfirm } = props
  const { identityGroupId = '', type, createType, canEdit, canEditTagName } = info
  const element = useRef<HTMLTableRowElement>(null)
  const [isOver, setOver] = useState(false)
  const isMovable = type === GROUP_TYPE_DIY && canEdit
  const drop = useEffectEvent((from: unknown) => onMove(String(from), identityGroupId))
  useEffect(() => {
    if (!element.current || !isMovable) return
    return combine(
      draggable({
        element: element.current,
        getInitialData: () => ({ [KEY]: identityGroupId }),
        // Whoever presses a button clicks it, with a hand that isn't still.
        canDrag: ({ input: { clientX, clientY } }) =>
          !document.elementFromPoint(clientX, clientY)?.closest('button'),
      }),
      dropTargetForElements({
        element: element.current,
        canDrop: ({ source }) => KEY in source.data,
        onDragEnter: () => setOver(true),
        onDragLeave: () => setOver(false),
        onDrop({ source }) {
          setOver(false)
          drop(source.data[KEY])
        },
      }),
    )
  }, [identityGroupId, isMovable])
  return (
    <tr ref={element} data-over={isOver}>
      <td>
        <span className={styles.group}>
          {isMovable && <Icon type="drag" size={16} />}
          <span style={{ color: info.color }}>
            <Icon type="group-user2" size={20} />
          </span>
          <span>{reverseEscapeChar(info.name)}</span>
        </span>
      </td>
      <td>{createType === NORMAL_CREATE || createType === NEW_USER ? '普通创建' : '粉丝属性'}</td>
      <td>
        <span className={styles.count} data-hint="成员">
          {info.count}
          <Icon type="user" size={12} />
        </span>
      </td>
      <td>
        <span className={styles.group}>
          {canEdit || canEditTagName ? (
            <IconButton label="修改" onClick={modifyIdentityGroup}>
              <Icon type="modify-channel" size={16} />
            </IconButton>
          ) : (
            <IconButton label="查看" onClick={viewIdentityGroup}>
              <Icon type="view-channel" size={16} />
            </IconButton>
          )}
          {mayBeDeleted(info) && (
            <IconButton label="删除" onClick={onDeleteConfirm}>
              <Icon type="delete-channel" size={16} />
            </IconButton>
          )}
        </span>
      </td>
    </tr>
  )
}
