/*
 * Lists who has confirmed a to-do, with the total above, in pages of 20. `usePages` calls `load`
 * for the rows, and the total is set from the same answers. An 'UPDATE_TODO_USER_LIST' event
 * reloads the list while it is shown.
 */
import dayjs from 'dayjs'
import { useEffect, useEffectEvent, useState } from 'react'
import { read } from '../../channels/channel-api'
import { useGetMemberInfo } from '../../channels/me/membership'
import { usePages } from '../../channels/usePages'
import { Avatar } from '../../components/Avatar/Avatar'
import { useService } from '../../services/service-look-up'
import { StreamServices } from '../../services/streams'
import styles from './ToDo.module.css'
import type { ToDoIds } from './to-do-requests'

interface DoneUser {
  uid: number
  hashUid: string
  avatar?: string
  channelNickname?: string
  nickName?: string
  /** Seconds since 1970. */
  doneTime?: number
}

const PAGE_SIZE = 20

/** Who has confirmed a to-do. */
export function DoneUsers({ toDo }: { toDo: ToDoIds }) {
  // Kept apart from `rows`, which may hold only the pages loaded so far.
  const [total, setTotal] = useState(0)
  const { rows, isLoading, end, reload } = usePages<DoneUser>({
    search: '',
    async load(page) {
      // Pages count from 1: page 1 starts at offset 0, page 3 at 40.
      const part = { offset: (page - 1) * PAGE_SIZE, limit: PAGE_SIZE }
      const reply = await read<{ total?: number; records?: DoneUser[] }>('todo/doneUserList', {
        ...toDo,
        ...part,
      })
      // An empty list here would pass a failure off as a to-do that nobody has confirmed.
      if (reply?.error !== 0) throw new Error(reply?.msg)
      setTotal(reply.data?.total ?? 0)
      return reply.data?.records ?? []
    },
  })
  const streams = useService(StreamServices)
  // Reaches the latest `reload` without being a dependency, so the effect subscribes anew only
  // when `streams` changes.
  const renew = useEffectEvent(reload)
  useEffect(() => {
    const subscription = streams.subscribe('UPDATE_TODO_USER_LIST', () => renew())
    return () => subscription.unsubscribe()
  }, [streams])
  return (
    <section>
      <h3 className={styles.heading}>已确认（{total}人）</h3>
      <div className={styles.people}>
        {rows.map((user) => (
          <DoneUserRow key={user.hashUid} {...user} />
        ))}
        {!isLoading && rows.length === 0 && <p className={styles.empty}>这儿空空如也</p>}
        <div ref={end} />
      </div>
    </section>
  )
}

function DoneUserRow({ hashUid, avatar, channelNickname, nickName, doneTime }: DoneUser) {
  // The name from the member cache comes before those in the record; `||` also passes over empty
  // names.
  const cached = useGetMemberInfo(hashUid)?.channelNickname
  return (
    <div className={styles.person}>
      <Avatar src={avatar} size={24} alt="" />
      <span className={styles.who}>{cached || channelNickname || nickName || '频道用户'}</span>
      <time>{doneTime ? dayjs.unix(doneTime).format('MM-DD HH:mm') : '--'}</time>
    </div>
  )
}
