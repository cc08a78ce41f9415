import { uniq, without } from 'es-toolkit'
import { useEffect, useState } from 'react'
import { dot } from '../../analytics/dots'
import { change, read, rowsOf } from '../../channels/channel-api'
import { useLoaded } from '../../channels/useLoaded'
import { Button } from '../../components/Button/Button'
import { ChannelNameInput } from '../../components/ChannelNameInput/ChannelNameInput'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { Spin } from '../../components/Spin/Spin'
import { notify } from '../../components/ToastHost/notify'
import { useSaves } from '../../timing/useSaves'
import { PageTitle } from '../PageTitle'
import styles from './KeywordShieldPage.module.css'

const MOST = 50
const SEPARATOR = ','

interface KeywordShieldPageProps {
  firstChannelId: number
  /** Back to the other settings. */
  switchPage: () => void
}

/** Words that nobody may write in the channel. */
export function KeywordShieldPage({ firstChannelId, switchPage }: KeywordShieldPageProps) {
  const load = async () => {
    const reply = await read<string[]>('v3/first/keyWord/query', { firstChannelId })
    return reply && { ...reply, data: reply.data ?? [] }
  }
  const [loaded] = useLoaded(load)
  const [saved, setSaved] = useState<string[]>()
  const keywords = saved ?? loaded
  const saves = useSaves({
    value: keywords ?? [],
    // Only the whole list can be saved, with what other managers have changed.
    load: () =>
      rowsOf(load()).catch((failure: Error) => {
        notify('error', failure.message || '网络繁忙')
        throw failure
      }),
    async save(words) {
      const keyWordStr = words.join(SEPARATOR) || undefined
      const texts = { success: '操作成功', failure: '请求失败' }
      const reply = await change('v3/first/keyWord/save', { firstChannelId, keyWordStr }, texts)
      return reply?.error === 0
    },
    show: setSaved,
  })
  const [text, setText] = useState('')
  useEffect(() => {
    dot.view('20010220300D', { _pinid: firstChannelId })
  }, [firstChannelId])

  const isFull = keywords !== undefined && keywords.length >= MOST
  const typed = text
    .split(SEPARATOR)
    .map((word) => word.trim())
    .filter(Boolean)
  async function add() {
    if (!keywords || isFull || typed.length === 0) return
    const isSaved = await saves.change((words) => uniq([...words, ...typed]))
    // The next one may stand there already.
    if (isSaved) setText((now) => (now === text ? '' : now))
  }
  return (
    <>
      <button type="button" className={styles.back} onClick={switchPage}>
        <Icon type="back" size={16} />
        返回
      </button>
      <PageTitle>关键词屏蔽</PageTitle>
      <p className={styles.note}>
        最多10个字符，可添加50个关键词。添加后，用户将无法在当前频道发送含有关键词的消息。
      </p>
      <form
        onSubmit={(event) => {
          event.preventDefault()
          add()
        }}
      >
        <ChannelNameInput
          className={styles.input ?? ''}
          defaultValue={text}
          onChange={setText}
          placeholder={isFull ? '关键词已达上限' : '请输入关键词'}
          disabled={!keywords || isFull}
          suffix={
            <Button type="submit" disabled={!keywords || isFull || typed.length === 0}>
              添加
            </Button>
          }
        />
      </form>
      {keywords ? (
        <ul aria-label="关键词" className={styles.words}>
          {keywords.map((word) => (
            <li key={word}>
              {word}
              <IconButton
                label={`删除“${word}”`}
                onClick={({ detail }) => {
                  // The second click of a double one would meet the word that has moved up.
                  if (detail <= 1) saves.change((words) => without(words, word))
                }}
              >
                <Icon type="close" size={12} />
              </IconButton>
            </li>
          ))}
        </ul>
      ) : (
        <Spin show hasBlack={false} />
      )}
    </>
  )
}
