import { useRef, useState } from 'react'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { PopupMenu } from '../../components/PopupMenu/PopupMenu'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { useService } from '../../services/service-look-up'

/** Creates another group without a way back to the overview. */
export function UserGroupMenu({ hasFans }: { hasFans: boolean }) {
  const bus = useService(InteractServices)
  const button = useRef<HTMLButtonElement>(null)
  const [place, setPlace] = useState<DOMRect>()
  const toggle = () => setPlace(place ? undefined : button.current?.getBoundingClientRect())
  return (
    <>
      <IconButton
        ref={button}
        label="创建身份组"
        aria-haspopup="menu"
        aria-expanded={place !== undefined}
        onClick={toggle}
      >
        <Icon type="add" size={16} />
      </IconButton>
      {place && (
        <PopupMenu
          at={{ x: place.x, y: place.y, height: place.height }}
          button={button}
          label="创建身份组"
          entries={[
            {
              key: 'normal',
              label: '常规创建',
              icon: 'normal-create',
              onClick: () =>
                bus.emit('CLICK_CREATE_IDENTITY_GROUP', 'CREATE_IDENTITY_GROUP_NORMAL'),
            },
            ...(hasFans
              ? ([
                  {
                    key: 'fans',
                    label: '粉丝属性创建',
                    icon: 'create-fans',
                    onClick: () =>
                      bus.emit('CLICK_CREATE_IDENTITY_GROUP', 'CREATE_IDENTITY_GROUP_FANS'),
                  },
                ] as const)
              : []),
          ]}
          onClose={() => setPlace(undefined)}
        />
      )}
    </>
  )
}
