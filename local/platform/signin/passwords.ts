import { createHash, randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'

/** What clients send in place of a password. */
export const asSent = (password: string) => createHash('md5').update(password).digest('hex')

/** Salt and hash of what a client sends. */
export function hashPassword(sent: string): string {
  const salt = randomBytes(16).toString('hex')
  return `${salt} ${derive(sent, salt).toString('hex')}`
}

export function isPassword(sent: string, stored: string): boolean {
  const [salt = '', hash = ''] = stored.split(' ')
  return timingSafeEqual(derive(sent, salt), Buffer.from(hash, 'hex'))
}

const derive = (sent: string, salt: string) => scryptSync(sent, salt, 32)
