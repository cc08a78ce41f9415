import type { Candidate } from './candidate'

/** Where the posts of a post sub-channel come from: chosen topics or chosen publishers. */
export const PostPaseType = { TOPIC: 1, SPEAKER: 2 } as const

export interface ContentSourceParams {
  title: string
  placeholder: string
  /** One of `PostPaseType`. */
  type: number
  /** Chosen at first; a topic stands there with its id and its name. */
  value: Candidate[]
  maxNum?: number
  onConfirm: (chosen: Candidate[]) => void
}
