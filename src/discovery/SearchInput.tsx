import { useState } from 'react'
import { Icon } from '../components/Icon/Icon'
import { IconButton } from '../components/IconButton/IconButton'
import { useDebounceFn } from '../timing/useDebounceFn'
import styles from './Discover.module.css'

/** Searches on Enter, and at once when it is emptied. */
export function SearchInput({ onSearch }: { onSearch: (words: string) => void }) {
  const [words, setWords] = useState('')
  const search = useDebounceFn(onSearch, 300)

  function change(text: string) {
    setWords(text)
    if (!text) search('')
  }

  return (
    <label className={styles.search}>
      <Icon type="search" size={16} />
      <input
        value={words}
        placeholder="搜索频道名"
        aria-label="搜索频道名"
        onChange={(event) => change(event.target.value)}
        onKeyUp={(event) => event.key === 'Enter' && search(words.trim())}
      />
      {words && (
        <IconButton label="清空" className={styles.clear} onClick={() => change('')}>
          <Icon type="close" size={14} />
        </IconButton>
      )}
    </label>
  )
}
