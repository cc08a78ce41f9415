/*
 * Signs a client in by a code that is confirmed on another page. The state of a code lives in
 * `waiting.scans`: it is 'new', becomes 'opened' when the page is loaded, and ends as 'cancelled'
 * or as an object with the chosen uid. The client polls, and gets a numbered refusal until a uid
 * is there. The page's GET and POST move the code forward.
 */
import { randomUUID } from 'node:crypto'
import * as v from 'valibot'
import { Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import {
  accountsOf,
  sendCancelled,
  sendChoice,
  sendConfirmed,
  sendExpired,
} from '../pages/phone-page'
import { openSession } from '../sessions'
import { anyone } from '../signed-requests'

const Client = v.object({ biz_type: Id })
const Poll = v.object({ ...Client.entries, code: v.string() })
const Scanned = v.object({ scan_code: v.string() })
const Answer = v.object({ ...Scanned.entries, answer: v.picklist(['confirm', 'cancel']), uid: Id })

const PHONE_PAGE = '/scan/checkLogin'
const LIFE = 180

/** Signs in by QR code. Its address leads to a page in place of the application on a phone. */
export const scanSignIn: Feature = {
  passport(host, platform) {
    const { addresses, state, waiting } = platform

    host.post('/japi/app/scan/code', ({ body }) => {
      checkFields(Client, body)
      const code = randomUUID().replaceAll('-', '')
      waiting.scans.set(code, 'new')
      process.stdout.write(`QR code: ${addresses.passport}${PHONE_PAGE}?scan_code=${code}\n`)
      return success({ code, url: PHONE_PAGE, expire: LIFE })
    })

    host.post('/japi/app/scan/auth', ({ body }) => {
      const { code, biz_type } = checkFields(Poll, body)
      const scan = waiting.scans.get(code)
      if (scan === 'new') throw new Refusal(-4, '等待用户扫码')
      if (scan === 'opened') throw new Refusal(-5, '已扫码')
      // An unknown code, one used up and one cancelled all give -2. Past this line only a
      // confirmed scan with its uid is left.
      if (!scan || scan === 'cancelled') throw new Refusal(-2, '客户端还未扫码')
      // Taken before the session is opened, so the next poll with this code ends in -2.
      waiting.scans.take(code)
      return success(openSession(state, scan.uid, biz_type))
    })

    host.get(PHONE_PAGE, anyone, ({ query }, reply) => {
      const { scan_code } = checkFields(Scanned, query)
      if (!isOpen(scan_code)) return sendExpired(reply)
      // Loading the page again while it is 'opened' is allowed and changes nothing.
      waiting.scans.set(scan_code, 'opened')
      return sendChoice(reply, platform, scan_code)
    })

    host.post(PHONE_PAGE, anyone, ({ body }, reply) => {
      const { scan_code, answer, uid } = checkFields(Answer, body)
      if (!isOpen(scan_code)) return sendExpired(reply)
      // The uid comes from the form, so it has to be among the accounts of accountsOf. A
      // confirmation with any other uid counts as a cancellation.
      const isConfirmed = answer === 'confirm' && accountsOf(platform).some((a) => a.uid === uid)
      waiting.scans.set(scan_code, isConfirmed ? { uid } : 'cancelled')
      return isConfirmed ? sendConfirmed(reply) : sendCancelled(reply)
    })

    // False once an answer was given, so a later one cannot replace it.
    function isOpen(code: string): boolean {
      const scan = waiting.scans.get(code)
      return scan === 'new' || scan === 'opened'
    }
  },
}
