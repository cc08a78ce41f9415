import type { Application, FirstChannel } from './state'

const WAITING_TIME = 30 * 24 * 60 * 60 * 1000

export const isExpired = ({ createdAt, decision }: Pick<Application, 'createdAt' | 'decision'>) =>
  !decision && Date.now() - createdAt > WAITING_TIME

export const isPending = (application: Application): boolean =>
  !application.decision && !isExpired(application)

/** Takes the place of an earlier one that still waits. */
export function apply(
  channel: FirstChannel,
  { uid, message, createdAt = Date.now() }: { uid: number; message: string; createdAt?: number },
): Application {
  const all = channel.applications ?? []
  const id = 1 + Math.max(0, ...all.map((each) => each.id))
  const added = { id, uid, message, createdAt }
  channel.applications = [...all.filter((each) => each.uid !== uid || !isPending(each)), added]
  return added
}

/** What the managers of a channel are told of it. */
export function describeWaiting({ applications = [] }: FirstChannel) {
  return {
    showNewUserVerify: 1,
    newUserApplyNum: applications.filter(isPending).length,
    newUserApplyLatestTime: applications.at(-1)?.createdAt ?? 0,
  }
}
