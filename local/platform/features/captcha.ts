/*
 * Serves the captcha script and answers its two calls. Both look the challenge up among the
 * waiting captchas shared through the platform; solving writes a proof onto the entry found there,
 * which ends its use on these routes.
 */
import { randomUUID } from 'node:crypto'
import * as v from 'valibot'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { captchaScript } from '../pages/captcha-script'
import { anyone } from '../signed-requests'

const Challenge = v.object({ challenge: v.string() })

/** The captcha service: its script, and what the script asks. */
export const captcha: Feature = {
  main(host, { waiting }) {
    // As for any service of others, the pages that ask are not the platform's.
    host.addHook('onSend', async (_request, reply) => {
      reply.header('access-control-allow-origin', '*')
    })
    // The script's source is wrapped in a call, so it runs as soon as a page loads it.
    host.get('/captcha/v3.js', anyone, (_request, reply) =>
      reply.type('text/javascript; charset=utf-8').send(`(${captchaScript})()`),
    )

    const find = (body: unknown) => {
      const { challenge } = checkFields(Challenge, body)
      const found = waiting.captchas.get(challenge)
      // An unknown challenge and one already solved get the same refusal, so a proof can't be
      // replaced by solving twice.
      if (!found || found.proof) throw new Refusal(BAD_REQUEST, '验证已失效')
      return { challenge, found }
    }
    host.post('/captcha/open', anyone, ({ body }) => {
      // Called only for its refusal; opening changes nothing.
      find(body)
      return success()
    })
    host.post('/captcha/solve', anyone, ({ body }) => {
      const { challenge, found } = find(body)
      found.proof = { validate: randomUUID(), seccode: randomUUID() }
      return success({
        geetest_challenge: challenge,
        geetest_validate: found.proof.validate,
        geetest_seccode: found.proof.seccode,
      })
    })
  },
}
