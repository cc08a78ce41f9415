interface Step {
  finished: boolean
  key: string
  stepSort: number
}

/** What the founder of a channel is shown step by step. */
export interface NewChannelGuide {
  step1: Step
  step2: Step & { needVisible: boolean; defaultSecondChannelId: number; firstChannelId: number }
  step3: Step
  step4: Step
}

export interface GuideProgress {
  firstChannelId: number
  stepField: 'init' | keyof NewChannelGuide
  result?: boolean
  needVisible?: boolean
  defaultSecondChannelId?: number
}

const step = (key: string, stepSort: number): Step => ({ finished: false, key, stepSort })

const startGuide = ({ firstChannelId, defaultSecondChannelId = 0 }: GuideProgress) => ({
  step1: step('setting', 0),
  step2: { ...step('share', 1), needVisible: false, defaultSecondChannelId, firstChannelId },
  step3: step('moreActionDot', 2),
  step4: step('channelManagerDot', 3),
})

/** The guide afterwards; nothing once every step is finished, or where none was begun. */
export function advanceGuide(
  guide: NewChannelGuide | undefined,
  progress: GuideProgress,
): NewChannelGuide | undefined {
  const { stepField, result = false, needVisible } = progress
  if (stepField === 'init') return guide ?? startGuide(progress)
  if (!guide) return undefined
  const before = guide[stepField]
  // Only the first step can be taken back.
  const finished = stepField === 'step1' ? result : before.finished || result
  const after: NewChannelGuide = { ...guide, [stepField]: { ...before, finished } }
  if (stepField === 'step2' && needVisible) after.step2.needVisible = true
  return Object.values(after).every((each) => each.finished) ? undefined : after
}
