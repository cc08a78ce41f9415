/**
 * Loaded into a page first, this module knows what others that tests load there have begun and not
 * ended. Its own memory of them holds nothing back.
 */
const begun: (() => string | undefined)[] = []
const timers = new Set<number>()

/** What is still there, by its kind. */
export const leftovers = () => [
  ...begun.flatMap((stateOf) => stateOf() ?? []),
  ...Array.from(timers, () => 'timer'),
]

function watch<Thing extends object>(
  thing: Thing,
  name: string,
  isOver: (thing: Thing) => boolean,
) {
  const reference = new WeakRef(thing)
  begun.push(() => {
    const thing = reference.deref()
    return thing && !isOver(thing) ? name : undefined
  })
}

function watchAll<Name extends 'AudioContext' | 'RTCPeerConnection' | 'WebSocket'>(
  name: Name,
  isOver: (thing: InstanceType<(typeof window)[Name]>) => boolean,
) {
  window[name] = new Proxy(window[name], {
    construct(kind, args, target) {
      const thing = Reflect.construct(kind, args, target)
      watch(thing, name, isOver)
      return thing
    },
  })
}

watchAll('AudioContext', ({ state }) => state === 'closed')
watchAll('RTCPeerConnection', ({ signalingState }) => signalingState === 'closed')
watchAll('WebSocket', ({ readyState }) => readyState === WebSocket.CLOSED)

const { mediaDevices } = navigator
const capture = mediaDevices.getUserMedia.bind(mediaDevices)
mediaDevices.getUserMedia = async (constraints) => {
  const media = await capture(constraints)
  for (const track of media.getTracks()) {
    watch(track, 'track', ({ readyState }) => readyState === 'ended')
  }
  return media
}

const { setTimeout, setInterval, clearTimeout } = window
const isOfPage = () => new Error().stack?.includes(location.origin)
window.setTimeout = ((task: (...args: unknown[]) => void, delay?: number, ...args: unknown[]) => {
  const timer = setTimeout(() => {
    timers.delete(timer)
    task(...args)
  }, delay)
  if (!isOfPage()) timers.add(timer)
  return timer
}) as typeof setTimeout
window.setInterval = ((...args: Parameters<typeof setInterval>) => {
  const timer = setInterval(...args)
  if (!isOfPage()) timers.add(timer)
  return timer
}) as typeof setInterval
window.clearTimeout = window.clearInterval = (timer) => {
  timers.delete(Number(timer))
  clearTimeout(timer)
}
