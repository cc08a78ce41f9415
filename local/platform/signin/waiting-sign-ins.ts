import { randomInt, randomUUID } from 'node:crypto'
import { ShortLived } from './short-lived'

const MINUTE = 60

interface Captcha {
  /** What whoever solved it can show. */
  proof?: { validate: string; seccode: string }
  /** Stands for the captcha where a code is asked for. */
  codeToken?: string
}

interface SmsCode {
  code: string
  phone: string
}

/** A QR code: seen, refused, or confirmed for an account. */
type Scan = 'new' | 'opened' | 'cancelled' | { uid: number }

export type ClientKind = 'pcClient' | 'toolClient'

/** Everything between a first request and a signed-in device. It ends with the process. */
export class WaitingSignIns {
  /** By their challenge. */
  readonly captchas = new ShortLived<Captcha>(10 * MINUTE)
  /** Users and the numbers that they may take from another account, by the captcha solved for it. */
  readonly takeovers = new ShortLived<string>(10 * MINUTE)
  /** By what they are for: a phone number to sign in with, a user who binds one. */
  readonly codes = new ShortLived<SmsCode>(5 * MINUTE)
  /** By the name or the number that was tried. */
  readonly tries = new ShortLived<number>(10 * MINUTE)
  readonly scans = new ShortLived<Scan>(3 * MINUTE)
  /** Accounts by the codes that running clients gave out for them. */
  readonly clientCodes = new ShortLived<number>(MINUTE)
  /** Whose clients run on this computer, for tests. */
  readonly clients = new Map<ClientKind, number>()

  clear(): void {
    for (const waiting of Object.values(this)) waiting.clear()
  }

  addCaptcha(codeToken?: string) {
    const challenge = randomUUID()
    this.captchas.set(challenge, { codeToken })
    return { gt: 'local', challenge, success: 1 }
  }

  /** Writes a new code where the person who started the platform reads it. */
  sendCode(purpose: string, phone: string): void {
    const code = String(randomInt(1_000_000)).padStart(6, '0')
    this.codes.set(purpose, { code, phone })
    process.stdout.write(`SMS code for +${phone}: ${code}\n`)
  }

  /** The phone number to which this code was sent. A code counts once. */
  takeCode(purpose: string, code: string): string | undefined {
    const sent = this.codes.get(purpose)
    return sent?.code === code ? this.codes.take(purpose)?.phone : undefined
  }
}
