/*
 * Offers a right either to everybody or to ticked identity groups. The parent holds the list of
 * group ids, and an empty list is the sign for everybody, so the radio buttons are derived from it
 * and not stored. Choosing the restricted side fills the list, which makes the checkboxes appear;
 * each tick then hands a new list to the same `onChange`.
 */
import { useState } from 'react'
import { RoleGroupType } from '#common/identity-groups'
import { ChannelRadioGroup } from '../../components/ChannelRadioGroup/ChannelRadioGroup'
import { Checkbox } from '../../components/Checkbox/Checkbox'
import { reverseEscapeChar } from '../../text/entities'
import { Field } from './Field'
import styles from './fields.module.css'
import { type Access, type GroupWithRight, withFixed } from './room-settings'

interface AccessFieldProps {
  name: string
  /** What stands beside "全部". */
  restricted?: string
  access: Access
  /** None where everybody has the right. */
  groups: string[]
  /** The room's name. */
  roomName: string
  disabled: boolean
  onChange: (groups: string[]) => void
}

/** Whether everybody has a right, or some identity groups alone. */
export function AccessField(props: AccessFieldProps) {
  const { name, restricted = '身份组用户', access, groups, roomName, disabled, onChange } = props
  const isRestricted = groups.length > 0
  // Turns true once a radio button is used. A list that is there from the start therefore does not
  // scroll the page by itself.
  const [isChosen, setChosen] = useState(false)
  return (
    <Field name={name}>
      <ChannelRadioGroup
        label={name}
        radioList={[
          { value: 0, text: '全部' },
          { value: 1, text: restricted },
        ]}
        value={Number(isRestricted)}
        disabled={disabled}
        onChange={(chosen) => {
          setChosen(true)
          // The restricted side starts from `access.selected`, passed through `withFixed`, and not
          // from the ids ticked before the switch to everybody.
          onChange(chosen === 0 ? [] : withFixed(access, access.selected))
        }}
      />
      {isRestricted && (
        <IdentityGroupCheckList
          arrayList={access.all}
          checkedList={groups}
          roomName={roomName}
          disabled={disabled}
          comesIntoView={isChosen}
          onChange={onChange}
        />
      )}
    </Field>
  )
}

interface IdentityGroupCheckListProps {
  arrayList: readonly GroupWithRight[]
  checkedList: readonly string[]
  roomName: string
  disabled: boolean
  /** What comes into being below the edge would not be noticed. */
  comesIntoView: boolean
  onChange: (checkedList: string[]) => void
}

/**
 * Defined outside the component to stay the same function between renders. React would call a new
 * ref function after each render and scroll again with each tick. It also passes null when the
 * list goes away, hence the check.
 */
const bringIntoView = (list: HTMLElement | null) => list?.scrollIntoView({ block: 'nearest' })

function IdentityGroupCheckList(props: IdentityGroupCheckListProps) {
  const { arrayList, checkedList, roomName, disabled, comesIntoView, onChange } = props
  return (
    <fieldset ref={comesIntoView ? bringIntoView : undefined} className={styles.groups}>
      <legend>身份组</legend>
      {arrayList.map(({ identityGroupId: id, identityGroupName, identityGroupType, noEdit }) => {
        // The list without this group serves both to tell whether it is ticked and to untick it.
        // With ['1', '2'] and id '2', one of two is left, so it is ticked and a click gives ['1'].
        // For id '3' both are left, so it is not ticked and a click gives ['1', '2', '3'].
        const others = checkedList.filter((each) => each !== id)
        const isChecked = others.length < checkedList.length
        return (
          <Checkbox
            key={id}
            checked={isChecked}
            disabled={disabled || noEdit === true}
            onChange={() => onChange(isChecked ? others : [...others, id])}
            label={
              <>
                {reverseEscapeChar(identityGroupName)}
                {identityGroupType === RoleGroupType.GROUP_TYPE_SUB_ADMIN && (
                  <>
                    {' - '}
                    <strong>{roomName}</strong>
                  </>
                )}
              </>
            }
          />
        )
      })}
    </fieldset>
  )
}
