import { debounce } from 'es-toolkit'
import { useEffect, useRef, useState } from 'react'
import { channelRequests } from '../../channels/channel-requests'
import { ChannelServices } from '../../channels/channel-services'
import { useFirstChannelInfoByID } from '../../channels/current-channel'
import { SwitchRow } from '../../components/SettingRow/SettingRow'
import { useService } from '../../services/service-look-up'
import { useSaves } from '../../timing/useSaves'

/** Milliseconds. Whoever tries what the switch does sends its first and its last state. */
const REST = 300

/** Whether the channel shows how many of its members are online. */
export function OnlineCountSwitch({ firstChannelId }: { firstChannelId: number }) {
  const channelServices = useService(ChannelServices)
  const { onlineCountSwitch } = useFirstChannelInfoByID(firstChannelId)
  const [accepted, setAccepted] = useState(Boolean(onlineCountSwitch))
  const [isOn, setOn] = useState(accepted)
  const isUnsent = useRef(false)
  const saves = useSaves({
    value: accepted,
    async save(isWanted) {
      const changes = { onlineCountSwitch: Number(isWanted) }
      const reply = await channelRequests.updateChannelInfo({ firstChannelId, ...changes })
      if (reply?.error !== 0) return false
      setAccepted(isWanted)
      channelServices.updateFirstChannelInfo(firstChannelId, changes)
      return true
    },
    show: (next) => isUnsent.current || setOn(next),
  })
  const [send] = useState(() =>
    debounce(
      (isWanted: boolean) => {
        isUnsent.current = false
        saves.set(isWanted)
      },
      REST,
      { edges: ['leading', 'trailing'] },
    ),
  )
  useEffect(() => () => send.flush(), [send])

  const toggle = () => {
    isUnsent.current = true
    setOn(!isOn)
    send(!isOn)
  }
  return <SwitchRow name="展示在线人数" isOn={isOn} onToggle={toggle} />
}
