import { useState } from 'react'
import { createRoot } from 'react-dom/client'
import { LimitInput } from '../../src/components/LimitInput/LimitInput'

/** What the field reported, which is also what it is given. */
export const reported: string[] = []

function Field() {
  const [name, setName] = useState('')
  const change = (text: string) => {
    reported.push(text)
    setName(text)
  }
  return <LimitInput value={name} placeholder="频道名" maxlength={12} onChange={change} />
}

export function showField() {
  const element = document.createElement('div')
  document.body.prepend(element)
  createRoot(element).render(<Field />)
}
