import { createLogger } from '../logs/logger'

const SCOPE = 'ZARIDederove'

/** Lines about the engine itself; lines about a user's messages go to `imLog.user`. */
const engine = createLogger({ logCategory: SCOPE })

export const imLog = {
  engine,
  /** Has a file of its own from the first sign-in on. */
  user: engine,
  followUser(userHashId: string, uid: string | number) {
    imLog.user = createLogger({ logCategory: `${SCOPE}-${userHashId}-${uid}` })
  },
}
