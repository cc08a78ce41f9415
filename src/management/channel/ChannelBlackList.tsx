import dayjs from 'dayjs'
import { useState } from 'react'
import { BlacklistOperationSource } from '#common/bans'
import { rowsOf } from '../../channels/channel-api'
import { type BlacklistRecord, channelRequests } from '../../channels/channel-requests'
import { CommonServices } from '../../channels/common-services'
import { usePages } from '../../channels/usePages'
import { ChannelNameInput } from '../../components/ChannelNameInput/ChannelNameInput'
import { ask } from '../../components/ConfirmDialog/modal-confirm'
import { Empty } from '../../components/Empty/Empty'
import { Icon } from '../../components/Icon/Icon'
import { Spinner } from '../../components/Spinner/Spinner'
import { useService } from '../../services/service-look-up'
import { openMemberPage } from '../../text/links'
import { useMountedSignal } from '../../timing/useMountedSignal'
import { PageTitle } from '../PageTitle'
import styles from './ChannelBlackList.module.css'

const REST = 300

/** Who was removed from a channel and may not come back. */
export function ChannelBlackList({ firstChannelId }: { firstChannelId: number }) {
  const [search, setSearch] = useState('')
  const common = useService(CommonServices)
  const { rows, isWhole, end, reload } = usePages({
    search,
    async load(current, nickname) {
      const reply = await channelRequests.getBlackList({ firstChannelId, current, nickname })
      const found = common.rememberMembers(await rowsOf([reply]))
      return current < Number(reply?.data?.pages) ? found : { lastRows: found }
    },
  })
  const getSignal = useMountedSignal()

  async function forgive({ hashUid, nickname, channelNickname }: BlacklistRecord) {
    const options = {
      title: '移出黑名单确认',
      content: `确认要把 ${channelNickname || nickname} 移出黑名单?`,
      okText: '移出',
      cancelText: '取消',
    }
    if ((await ask(options, getSignal())) !== 'ok' || !hashUid) return
    const member = { firstChannelId, type: 'out', hashUid } as const
    const reply = await channelRequests.userBlackListUpdate(member)
    if (reply?.error === 0 && !getSignal().aborted) reload()
  }
  return (
    <>
      <PageTitle>黑名单</PageTitle>
      <ChannelNameInput
        className={styles.search ?? ''}
        placeholder="搜索成员"
        prefix={<Icon type="search" size={12} />}
        debounce={REST}
        onChange={setSearch}
      />
      <p className={styles.note}>*黑名单中的用户无法再次进入频道</p>
      {rows.length > 0 && (
        <table className={styles.table}>
          <thead>
            <tr>
              {['用户昵称', '封禁类型', '操作人', '操作时间', '管理'].map((title) => (
                <th key={title}>{title}</th>
              ))}
            </tr>
          </thead>
          <tbody>
            {rows.map((row) => (
              <Row key={row.hashUid} {...row} onForgive={() => forgive(row)} />
            ))}
          </tbody>
        </table>
      )}
      {isWhole && rows.length === 0 && <Empty />}
      {!isWhole && (
        <div ref={end} className={styles.pager}>
          <Spinner />
        </div>
      )}
    </>
  )
}

function Row({ onForgive, ...record }: BlacklistRecord & { onForgive: () => void }) {
  const { hashUid, nickname, channelNickname, opUserName, createSource, createHashUid } = record
  const time = record.updateOaTime || record.createTime
  const isOfMember = createSource === BlacklistOperationSource.FRONT_OPERATION
  return (
    <tr>
      <td>
        <button
          type="button"
          data-hint={channelNickname || nickname}
          onClick={() => openMemberPage(hashUid)}
        >
          {channelNickname || nickname}
          {channelNickname && <small>Zerva昵称：{nickname}</small>}
        </button>
      </td>
      <td>移出频道</td>
      <td>
        {isOfMember && createHashUid ? (
          <button type="button" onClick={() => openMemberPage(createHashUid)}>
            {opUserName}
          </button>
        ) : (
          opUserName
        )}
      </td>
      <td>{time ? dayjs.unix(time).format('YYYY-MM-DD HH:mm:ss') : ''}</td>
      <td>
        <button type="button" className={styles.action} onClick={onForgive}>
          解封
        </button>
      </td>
    </tr>
  )
}
