import type { FastifyInstance } from 'fastify'
import type { Faults } from './faults'
import type { Chat } from './im/chat'
import type { PictureStore } from './pictures'
import type { Secrets } from './secrets'
import type { WaitingSignIns } from './signin/waiting-sign-ins'
import type { Sockets } from './sockets'
import type { State } from './state'
import type { VideoStore } from './videos'
import type { SignalAgents } from './voice/agents'
import type { VoiceRooms } from './voice/rooms'

/** The hosts of the web API that clients know, each a port of its own here. */
export type HostName = 'main' | 'pc' | 'passport'
export type Addresses = Record<HostName, string>

/** What the routes share. All of it stays the same object while the platform runs. */
export interface Platform {
  /** Base addresses, known once the platform listens. */
  addresses: Addresses
  /** Changes are saved by themselves after each request; what comes on sockets says so. */
  state: State
  saveSoon(): void
  secrets: Secrets
  waiting: WaitingSignIns
  /** The latest reports of what users did. */
  beacons: unknown[]
  /** The version that clients find to install; without it the running one. */
  offeredUpdate?: { version: string; isDamaged: boolean } | undefined
  pictures: PictureStore
  videos: VideoStore
  sockets: Sockets
  faults: Faults
  /** Messages, and notices to the clients of a channel's members. */
  chat: Chat
  voiceRooms: VoiceRooms
  signalAgents: SignalAgents
  /** Back to the seed, with nothing left of what tests ordered. */
  reset(): void
}

/** The routes of one feature, under the host that answers them. */
export type Feature = Partial<Record<HostName, (host: FastifyInstance, platform: Platform) => void>>
