import { mkdirSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { once } from 'es-toolkit'
import { type FastifyError, type FastifyInstance, fastify } from 'fastify'
import { type Access, accessTo } from './access'
import { readBodies } from './bodies'
import { Refusal } from './envelope'
import { Faults } from './faults'
import { accountSignIn } from './features/account-sign-in'
import { addresses } from './features/addresses'
import { applications } from './features/applications'
import { blacklist } from './features/blacklist'
import { captcha } from './features/captcha'
import { channelHeat } from './features/channel-heat'
import { channelLists } from './features/channel-lists'
import { channelNames } from './features/channel-names'
import { channelNicknames } from './features/channel-nicknames'
import { channelOrder } from './features/channel-order'
import { channelSettings } from './features/channel-settings'
import { control } from './features/control'
import { creatingChannels } from './features/creating-channels'
import { discovery } from './features/discovery'
import { dissolving } from './features/dissolving'
import { dots } from './features/dots'
import { framedPages } from './features/framed-pages'
import { greetings } from './features/greetings'
import { identityGroupMembers } from './features/identity-group-members'
import { identityGroups } from './features/identity-groups'
import { im } from './features/im'
import { joining } from './features/joining'
import { leadingVoiceRooms } from './features/leading-voice-rooms'
import { letters } from './features/letters'
import { linkCards } from './features/link-cards'
import { liveRooms } from './features/live-rooms'
import { lookingAfterMembers } from './features/looking-after-members'
import { lotteries } from './features/lotteries'
import { memberCards } from './features/member-cards'
import { memberList } from './features/member-list'
import { members } from './features/members'
import { mentionLists } from './features/mention-lists'
import { messageReports } from './features/message-reports'
import { messageStates } from './features/message-states'
import { microphoneSeats } from './features/microphone-seats'
import { noticeSwitches } from './features/notice-switches'
import { ownerReports } from './features/owner-reports'
import { permissions } from './features/permissions'
import { phoneBinding } from './features/phone-binding'
import { pictureSizes } from './features/picture-sizes'
import { pictures } from './features/pictures'
import { pins } from './features/pins'
import { postSources } from './features/post-sources'
import { profile } from './features/profile'
import { reactions } from './features/reactions'
import { revoking } from './features/revoking'
import { robots } from './features/robots'
import { roomActivities } from './features/room-activities'
import { roomGroups } from './features/room-groups'
import { runningClients } from './features/running-clients'
import { scanSignIn } from './features/scan-sign-in'
import { sessions } from './features/sessions'
import { sharing } from './features/sharing'
import { sitePages } from './features/site-pages'
import { staticConfig } from './features/static-config'
import { stickers } from './features/stickers'
import { subChannelSettings } from './features/sub-channel-settings'
import { textScreening } from './features/text-screening'
import { timestamp } from './features/timestamp'
import { toDos } from './features/to-dos'
import { updates } from './features/updates'
import { videos } from './features/videos'
import { voice } from './features/voice'
import { voicePeople } from './features/voice-people'
import { readFields } from './fields'
import type { Addresses, Feature, Platform } from './hosts'
import { Chat } from './im/chat'
import { allowOrigins, applicationOrigins, refuseForeignPages, refuseOtherNames } from './origins'
import { PictureStore } from './pictures'
import { logRequests, prepareLog } from './request-log'
import { openSecrets } from './secrets'
import { Community } from './seeds/community'
import { plantSeeds } from './seeds/seed'
import { checkCalls, checkTokens } from './signed-requests'
import { asSent, hashPassword } from './signin/passwords'
import { WaitingSignIns } from './signin/waiting-sign-ins'
import { Sockets } from './sockets'
import { StateFile } from './state-file'
import { VideoStore } from './videos'
import { SignalAgents } from './voice/agents'
import { VoiceRooms } from './voice/rooms'

const features: readonly Feature[] = [
  accountSignIn,
  addresses,
  applications,
  blacklist,
  captcha,
  channelHeat,
  channelLists,
  channelNames,
  channelNicknames,
  channelOrder,
  channelSettings,
  control,
  creatingChannels,
  discovery,
  dissolving,
  dots,
  framedPages,
  greetings,
  identityGroupMembers,
  identityGroups,
  im,
  joining,
  leadingVoiceRooms,
  letters,
  linkCards,
  liveRooms,
  lookingAfterMembers,
  lotteries,
  memberCards,
  memberList,
  members,
  messageReports,
  mentionLists,
  messageStates,
  microphoneSeats,
  noticeSwitches,
  permissions,
  phoneBinding,
  pictures,
  pictureSizes,
  pins,
  postSources,
  profile,
  reactions,
  revoking,
  robots,
  roomActivities,
  roomGroups,
  runningClients,
  scanSignIn,
  sessions,
  sharing,
  sitePages,
  staticConfig,
  stickers,
  subChannelSettings,
  textScreening,
  ownerReports,
  timestamp,
  toDos,
  updates,
  videos,
  voice,
  voicePeople,
]

const LARGEST_BODY = 256 * 1024 * 1024

export interface PlatformOptions {
  dataDir: string
  /** Port of the main host. */
  port?: number
  /** Where its clients may still look for it. All other ports are free ones. */
  lastAddresses?: Partial<Addresses>
  log?: string
  origins?: readonly string[]
}

export interface RunningPlatform {
  addresses: Addresses
  access: Access
  save(): void
  close(): Promise<void>
}

export async function startPlatform({
  dataDir,
  port,
  lastAddresses = {},
  log = join(dataDir, 'requests.log'),
  origins = applicationOrigins,
}: PlatformOptions): Promise<RunningPlatform> {
  mkdirSync(dataDir, { recursive: true })
  prepareLog(log)
  const { isPasswordNew, ...secrets } = await openSecrets(dataDir)
  const demoPassword = once(() => hashPassword(asSent(secrets.demoPassword)))
  const plantFirstDay = () => plantSeeds(demoPassword())
  // Filled once the hosts have their addresses, which the saved tables name.
  const { state } = new Community()
  let open = () => {}
  const opened = new Promise<void>((resolve) => {
    open = resolve
  })
  const addresses: Addresses = { main: '', pc: '', passport: '' }
  const file = new StateFile(join(dataDir, 'state.json'), state, addresses)
  const sockets = new Sockets(origins)
  const faults = new Faults()
  const voiceRooms = new VoiceRooms(state)
  const platform: Platform = {
    addresses,
    state,
    saveSoon: () => file.saveSoon(),
    secrets,
    waiting: new WaitingSignIns(),
    beacons: [],
    pictures: new PictureStore(join(dataDir, 'pictures')),
    videos: new VideoStore(join(dataDir, 'videos')),
    sockets,
    faults,
    chat: new Chat(join(dataDir, 'chat.jsonl'), addresses, state),
    voiceRooms,
    signalAgents: new SignalAgents(sockets, faults, voiceRooms),
    reset() {
      platform.voiceRooms.clear()
      const firstDay = plantFirstDay()
      Object.assign(state, firstDay.state)
      platform.waiting.clear()
      platform.beacons.length = 0
      platform.offeredUpdate = undefined
      platform.chat.restart(firstDay.talk)
      platform.faults.clear()
      platform.sockets.cut('all')
    },
  }

  const hosts = (['pc', 'passport', 'main'] as const).map((name) => {
    const host = createHost()
    host.addHook('onRequest', () => opened)
    refuseOtherNames(host, name, addresses)
    allowOrigins(host, origins)
    logRequests(host, name, log)
    platform.faults.applyTo(host)
    if (name === 'passport') refuseForeignPages(host, addresses)
    checkCalls(host)
    // Tokens that have expired are renewed at the passport.
    if (name !== 'passport') checkTokens(host, state)
    host.addHook('onResponse', async () => file.saveSoon())
    for (const feature of features) {
      // In a scope of its own, so that a feature's hooks and parsers touch no other's routes.
      host.register(async (scope) => feature[name]?.(scope, platform))
    }
    return { name, host }
  })
  for (const { name, host } of hosts) {
    if (name === 'main' && port) await host.listen({ host: '127.0.0.1', port })
    else await listenAgain(host, lastAddresses[name])
    addresses[name] = `http://127.0.0.1:${(host.server.address() as AddressInfo).port}`
  }
  // Messages name rooms and people of their state.
  if (file.load()) {
    platform.chat.open(() => plantFirstDay().talk)
    // Lost secrets leave accounts behind that know the password of before.
    if (isPasswordNew) {
      for (const each of Object.values(state.credentials)) {
        if (each.password) each.password = demoPassword()
      }
    }
  } else {
    platform.chat.setAside()
    platform.reset()
  }
  open()
  // Engines that wait for the platform to return need all of it.
  for (const { name, host } of hosts) if (name === 'main') platform.sockets.attach(host.server)

  return {
    addresses,
    access: accessTo(platform),
    save: () => file.save(),
    async close() {
      platform.voiceRooms.clear()
      platform.sockets.cut('all', Number.POSITIVE_INFINITY)
      await Promise.all(hosts.map(({ host }) => host.close()))
      file.close()
      platform.chat.close()
    },
  }
}

async function listenAgain(host: FastifyInstance, lastAddress?: string): Promise<void> {
  const port = Number(URL.parse(lastAddress ?? '')?.port ?? 0)
  try {
    await host.listen({ host: '127.0.0.1', port })
  } catch {
    // Somebody else has taken it meanwhile.
    await host.listen({ host: '127.0.0.1', port: 0 })
  }
}

const noSchemas = () => {
  throw new Error('Routes have no schemas here: loading their compilers takes too long')
}

function createHost(): FastifyInstance {
  const host = fastify({
    schemaController: {
      compilersFactory: { buildValidator: () => noSchemas, buildSerializer: () => noSchemas },
    },
    bodyLimit: LARGEST_BODY,
    forceCloseConnections: true,
    routerOptions: { querystringParser: (text) => readFields(new URLSearchParams(text)) },
  })
  readBodies(host)
  host.setErrorHandler((error: FastifyError | Refusal, _request, reply) => {
    if (error instanceof Refusal) return reply.send(error.envelope)
    const status = error.statusCode ?? 500
    if (status >= 500) process.stderr.write(`${error.stack}\n`)
    return reply.code(status).send(new Refusal(status, error.message).envelope)
  })
  host.setNotFoundHandler(({ method, url }, reply) =>
    reply.code(404).send(new Refusal(404, `No answer to ${method} ${url.split('?')[0]}`).envelope),
  )
  return host
}
