import { BRIDGE } from '#common/channels/loose'
import { answer } from '../channels/answer'

/** The tokens that a bridge puts on its requests; empty while nobody can sign in. */
export function answerRequestTokens() {
  answer(BRIDGE.GET_REQUEST_TOKENS, () => ({ token: '', jwt_token: '' }))
}
