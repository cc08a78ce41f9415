import { isEqual } from 'es-toolkit'
import { useEffect, useState } from 'react'
import { isVoiceType } from '#common/channel-kinds'
import { dot } from '../../analytics/dots'
import { selectFirstChannelById } from '../../channels/first-channels'
import { useSecondChannelInfoByID } from '../../channels/rooms/sub-channels'
import { loadShareLink } from '../../channels/share-link'
import { Button } from '../../components/Button/Button'
import { Dialog } from '../../components/Dialog/Dialog'
import { notify } from '../../components/ToastHost/notify'
import { useAppDispatch, useAppSelector } from '../../store/app-hooks'
import { type ShareParameters, shareSlice, useShareStore } from '../share'
import styles from './InviteDialog.module.css'
import { shareTypeCodes } from './share-dots'

const WIDTH = 510
const EXPOSURE = 3

/** A channel and a room in it are counted under codes of their own. */
function report(share: ShareParameters, codes: { channel: string; room: string }, event_id = 1) {
  const { fid, sid, groupId, channelType } = share
  const _pinid = String(fid ?? 0)
  const room = {
    _s_pinid: String(sid ?? 0),
    _group_id: String(groupId ?? 0),
    _zpindao_type: shareTypeCodes[channelType ?? 0],
  }
  dot.report(
    channelType ? codes.room : codes.channel,
    event_id,
    channelType ? { _pinid, ...room } : { _pinid },
  )
}

/** Gives a link that brings friends into a channel, or straight into one of its rooms. */
export function InviteDialog() {
  const { visible, ...current } = useShareStore()
  // A dialog that closes still shows what it was about.
  const [share, setShare] = useState(current)
  if (visible && !isEqual(share, current)) setShare(current)
  const dispatch = useAppDispatch()
  const { name: channelName = '' } =
    useAppSelector((state) => selectFirstChannelById(state, share.fid ?? 0)) ?? {}
  const roomName = useSecondChannelInfoByID(share.sid ?? 0)?.secondChannelName
  const ofRoom = roomName ? `邀请好友加入【${roomName}】(来自${channelName})` : '邀请好友加入频道'
  return (
    <Dialog
      open={visible}
      width={WIDTH}
      title={share.sid ? ofRoom : `邀请好友加入【${channelName}】`}
      showFooter={false}
      onClose={() => dispatch(shareSlice.actions.closeShareDialog())}
    >
      <ShareLink key={`${share.fid}/${share.sid}`} share={share} />
    </Dialog>
  )
}

/** Mounted with each opening, which so begins without a link. */
function ShareLink({ share }: { share: ShareParameters }) {
  const [link, setLink] = useState<string>()
  const [hasFailed, setFailed] = useState(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: one opening is about one place
  useEffect(() => {
    let isOpen = true
    report(share, { channel: '200500J0100H', room: '200500J0100K' }, EXPOSURE)
    loadShareLink(share).then(
      (loaded) => isOpen && setLink(loaded),
      (failure: Error) => {
        if (!isOpen) return
        setFailed(true)
        notify('error', failure.message)
      },
    )
    return () => {
      isOpen = false
    }
  }, [])

  async function copy() {
    if (!link) return
    await api.clipboard.copyText(link)
    notify('success', '已复制')
    report(share, { channel: '200500J0100I', room: '200500J0100L' })
  }
  return (
    <div className={styles.share}>
      <div className={styles.link}>
        <output>{hasFailed ? '获取分享参数失败, 请稍后再试' : link}</output>
        <Button onClick={copy} disabled={!link}>
          复制
        </Button>
      </div>
      <p>分享此链接，好友点击即可加入此{isVoiceType(share.channelType) && '语音子'}频道</p>
    </div>
  )
}
