/*
 * Two tables with the same keys let one piece of connection code serve both directions, by taking
 * its names, log codes and events from the table it is given. A third maps the browser's ICE
 * states to outcomes.
 */
import { LinkMicKeyEvent, LogNameCode } from '#common/voice/signalling/schema.js'

/** What the two directions of a connection call the same steps. */
export const PUBLISHER = {
  name: 'publisher',
  verb: 'publish',
  offerCode: LogNameCode.L_CODE_PUBLISH_OFFER,
  candidateCode: LogNameCode.L_CODE_PUBLISH_CANDIDATE,
  offer: LinkMicKeyEvent.EVENT_PUB_OFFER,
  answer: LinkMicKeyEvent.EVENT_PUB_ANSWER,
  candidate: LinkMicKeyEvent.EVENT_PUB_CANDIDATE,
  remoteCandidate: LinkMicKeyEvent.EVENT_RECV_CANDIDATE,
  ready: LinkMicKeyEvent.EVENT_PUB_READY,
} as const

/**
 * Needs the same keys as `PUBLISHER`. Remote candidates too have an event of their own for each
 * direction.
 */
export const SUBSCRIBER = {
  name: 'subscriber',
  verb: 'subscribe',
  offerCode: LogNameCode.L_CODE_SUBSCRIBE_OFFER,
  candidateCode: LogNameCode.L_CODE_SUBSCRIBE_CANDIDATE,
  offer: LinkMicKeyEvent.EVENT_SUB_OFFER,
  answer: LinkMicKeyEvent.EVENT_SUB_ANSWER,
  candidate: LinkMicKeyEvent.EVENT_SUB_CANDIDATE,
  remoteCandidate: LinkMicKeyEvent.EVENT_RECV_SUB_CANDIDATE,
  ready: LinkMicKeyEvent.EVENT_SUB_READY,
} as const

/**
 * ICE states without an entry in `OUTCOMES`, such as "checking" or "closed", give undefined there.
 */
export type Outcome = 'ready' | 'disconnected' | 'failed'

/** What a state of the line means for its stream. */
export const OUTCOMES: { [State in RTCIceConnectionState]?: Outcome } = {
  connected: 'ready',
  disconnected: 'disconnected',
  failed: 'failed',
}
