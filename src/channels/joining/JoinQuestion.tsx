import { useState } from 'react'
import { ChannelTextArea } from '../../components/ChannelTextArea/ChannelTextArea'
import styles from './JoinQuestion.module.css'

interface JoinQuestionProps {
  heading: string
  placeholder: string
  maxLen: number
  tip?: string
  onChange: (text: string) => void
}

/** What a channel wants to know of who joins it. */
export function JoinQuestion({ heading, tip, onChange, ...field }: JoinQuestionProps) {
  const [text, setText] = useState('')
  return (
    <div className={styles.question}>
      <p>{heading}</p>
      <ChannelTextArea
        {...field}
        value={text}
        onChange={(typed) => {
          setText(typed)
          onChange(typed)
        }}
        autoFocus
        autoSize
        showCount
        useChannelComputeRule
        filterWhiteSpace
      />
      {tip && <p className={styles.tip}>{tip}</p>}
    </div>
  )
}
