/*
 * Measures the speed, memory and processor time of the application and prints each figure as a
 * line of JSON. The parts named on the command line are grouped by what they need: bare starts,
 * one running application, two that talk to each other, and one whose window is closed. Apart from
 * the bare starts, a group opens a platform, starts its applications, waits for their ready line
 * and takes their pages over the DevTools port. The pages then go to the measuring functions of
 * the neighbouring modules. Within a group the order matters, since later parts use the signed-in
 * page that earlier steps leave behind.
 */
import { once } from 'node:events'
import { mkdtempSync, readdirSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { setTimeout } from 'node:timers/promises'
import { startApplication } from './application.mjs'
import { build } from './build.mjs'
import { endChild, startChild } from './children.mjs'
import { prepareShell } from './install.mjs'
import { measureActions } from './measure-actions.mjs'
import { measureEntering, measureTalking } from './measure-entering.mjs'
import { measureMedia } from './measure-media.mjs'
import { menuTimes, openMembers, scrollingTask, searchingTask } from './measure-members.mjs'
import { measureMessages } from './measure-messages.mjs'
import { hostCallTimes, layoutTime, roomTimes } from './measure-page.mjs'
import { measureRoom } from './measure-room.mjs'
import { channelTimes, openLargeChannel, roomTasks } from './measure-side-bar.mjs'
import { measureStore } from './measure-store.mjs'
import { measureTray } from './measure-tray.mjs'
import { measureVoice } from './measure-voice.mjs'
import { measureWriting } from './measure-writing.mjs'
import { openPlatform } from './platform.mjs'
import { signIn } from './platform-orders.mjs'
import { removeFolder } from './remove-folder.mjs'
import { main, PlainError } from './script.mjs'
import { repository } from './targets.mjs'

/** @typedef {import('node:child_process').ChildProcess} ChildProcess */

/** How long after its start an application has come to rest. */
const REST = 120_000
const MINUTE = 60_000

const OWNER = 30010001
const MEMBER = 30010002

/** What `npm run bench -- NAME …` measures; without a name, all of it. */
const PARTS = {
  start: 'how soon the application stands there',
  page: 'memory at rest, host calls, entering a room',
  room: 'the list of a room while others write',
  'side-bar': 'channels and rooms',
  members: 'a channel of 10,000 members',
  store: 'changes in large slices',
  messages: 'messages between two clients',
  writing: 'keys, sent texts and lists of names',
  actions: 'menus and reactions',
  media: 'photos of 12 megapixels',
  voice: 'how soon one hears another',
  away: 'the application with its window closed',
}
const chosen = process.argv.slice(2)
/**
 * One match is enough, so a group's costly setup runs as soon as any of its parts was named.
 */
const isWanted = (/** @type {(keyof typeof PARTS)[]} */ ...parts) =>
  chosen.length === 0 || parts.some((part) => chosen.includes(part))

await main(async () => {
  // Checked before the build, so a mistyped name ends at once with the list of parts.
  if (chosen.some((name) => !(name in PARTS))) {
    const parts = Object.entries(PARTS).map(([name, what]) => `  ${name.padEnd(9)} ${what}`)
    throw new PlainError(`Parts that can be measured:\n${parts.join('\n')}`)
  }
  const electron = prepareShell()
  await build()
  const folder = mkdtempSync(join(tmpdir(), 'zv-bench-'))
  try {
    // Uses the same folder as measureRunning, which therefore finds data from earlier starts when
    // both run, and a new folder when 'start' was not chosen.
    if (isWanted('start')) await measureStart(join(folder, 'data'))
    if (isWanted('page', 'room', 'side-bar', 'members', 'store')) {
      await measureRunning(join(folder, 'data'), electron)
    }
    if (isWanted('messages', 'writing', 'actions', 'media', 'voice')) {
      await measureChat(join(folder, 'chat'), electron)
    }
    if (isWanted('away')) await measureAway(join(folder, 'away'), electron)
  } finally {
    removeFolder(folder)
  }
  return 0
})
// A measurement that failed leaves connections and programs behind, which end with this one.
process.exit()

function report(
  /** @type {string} */ name,
  /** @type {number} */ value,
  /** @type {string} */ unit,
) {
  // Rounds to two decimals, so 12.3456 is printed as 12.35. NaN, the result of an empty series, is
  // printed as null.
  console.log(JSON.stringify({ name, value: Math.round(value * 100) / 100, unit }))
}

function median(/** @type {number[]} */ values) {
  // With an even count this is the upper of the two middle values: 10, 20, 30 and 40 give 30. No
  // values give NaN.
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN
}

function p95(/** @type {number[]} */ values) {
  // Of 100 values this is the one at index 95, so four are higher; with 20 values or fewer it is
  // simply the largest.
  return values.toSorted((a, b) => a - b)[Math.floor(values.length * 0.95)] ?? Number.NaN
}

/** The first start on new data is slower and doesn't count. */
async function measureStart(/** @type {string} */ dataFolder) {
  const whole = []
  const application = []
  // Six starts, of which round 0 only prepares the data, so the median is the third of five
  // values.
  for (let round = 0; round <= 5; round++) {
    const before = performance.now()
    const npm = startChild('npm', ['start', '--', `--user-data-dir=${dataFolder}`], {
      cwd: repository,
      stdio: ['ignore', 'pipe', 'inherit'],
    })
    const line = await readyLine(npm)
    if (round > 0) {
      whole.push(performance.now() - before)
      // The application's own figure, taken from its ready line: "850 ms" in it gives 850. It
      // leaves out the time that npm needs before the application runs.
      application.push(Number(/(\d+) ms/.exec(line)?.[1]))
    }
    // As Ctrl+C does: npm alone would not wait for the rest.
    process.kill(-(npm.pid ?? 0), 'SIGINT')
    // The next round uses the same data folder, so it must not begin while this application is
    // still ending.
    await once(npm, 'close')
  }
  report('npm start to shown main window', median(whole), 'ms')
  report('application start to shown main window', median(application), 'ms')
}

/** @returns {Promise<string>} */
function readyLine(/** @type {ChildProcess} */ child) {
  // Resolves with the first line that starts with "ready". The reader stays attached afterwards,
  // which keeps the pipe from filling up and blocking the application; the rejection when the
  // output closes later has no effect on a settled promise.
  return new Promise((resolve, reject) => {
    if (!child.stdout) throw new Error('The application has no output')
    createInterface({ input: child.stdout })
      .on('line', (line) => line.startsWith('ready') && resolve(line))
      .on('close', () => reject(new Error('The application ended before its main window showed')))
  })
}

async function measureRunning(
  /** @type {string} */ dataFolder,
  /** @type {string | undefined} */ electron,
) {
  const platform = await openPlatform({ dataFolder })
  // With port 0 the system picks a free one, so that several applications can run side by side.
  // The browser writes the chosen port into its data folder, where devTools reads it.
  const rest = ['--remote-debugging-port=0']
  const options = { dataFolder, addresses: platform.addresses, electron, rest }
  const application = startApplication({ ...options, output: 'pipe' })
  await readyLine(application)
  let page = await mainPage(dataFolder)
  // The part 'page' is split around the sign-in: memory, host calls and layout are taken before
  // it, while entering a room needs a user.
  if (isWanted('page')) {
    await setTimeout(3000)
    report('memory of all processes at rest', memory(application.pid ?? 0), 'MB')
    report('host call', median(await hostCallTimes(page)), 'ms')
    report('page navigation to shown layout', await layoutTime(page), 'ms')
  }
  await signIn(page, platform.addresses, OWNER)
  if (isWanted('page')) report('room entry to first row', median(await roomTimes(page)), 'ms')
  if (isWanted('room')) await reportRoom(page, platform.addresses)
  if (isWanted('side-bar')) await measureSideBar(page, platform.addresses)
  if (isWanted('members')) {
    await measureMembers(page, platform.addresses, dataFolder)
    // Taken anew, because measureMembers connects to the page again on its way and the page held
    // here dates from before that.
    page = await mainPage(dataFolder)
  }
  if (isWanted('store')) {
    const { loading, times } = await measureStore(page)
    report('1,000 sub-channels loaded into the store', loading, 'ms')
    report('change in the largest slices of the store', median(times), 'ms')
  }
  // The client ends before its platform, so it doesn't spend its last moments with lost
  // connections.
  await endChild(application)
  await platform.close()
}

async function measureSideBar(
  /** @type {import('playwright-core').Page} */ page,
  /** @type {import('./platform.mjs').Addresses} */ addresses,
) {
  await openLargeChannel(page, addresses)
  const { small, large } = await channelTimes(page)
  report('click on a channel to its drawn rooms', median(small), 'ms')
  report('the same with 1,000 rooms', median(large), 'ms')
  const { scrolling, folding, dragging, writing } = await roomTasks(page, addresses)
  report('longest task over 50 ms, scrolling through 1,000 rooms', scrolling, 'ms')
  report('the same, folding a group', folding, 'ms')
  report('the same, dragging rooms', dragging, 'ms')
  report('the same, 50 messages a second in 50 rooms', writing, 'ms')
}

/**
 * @param {import('playwright-core').Page} page
 * @param {import('./platform.mjs').Addresses} addresses
 */
async function reportRoom(page, addresses) {
  const room = await measureRoom(page, addresses)
  report('first visible row, moved by older pages', room.moved, 'px')
  report('new messages shown at 50/s, 95th percentile', p95(room.times), 'ms')
  report('longest task at 50 messages/s, if over 50 ms', room.longest, 'ms')
  report('1,000 messages at once, until the last shows', room.burst, 'ms')
  report('heap after 90,000 more messages and 45 more rooms', room.heapGrowth, 'MB more')
  report('page nodes after them', room.nodeGrowth, '% more')
  report('event listeners after them', room.listenerGrowth, '% more')
}

async function measureMembers(
  /** @type {import('playwright-core').Page} */ page,
  /** @type {import('./platform.mjs').Addresses} */ addresses,
  /** @type {string} */ dataFolder,
) {
  await openMembers(page, addresses, 10_000)
  report('right click on a member to the items of his menu', median(await menuTimes(page)), 'ms')
  // Hands over a way to read the window titles over plain HTTP, so that the scrolling can be
  // watched without a debugging connection to the page.
  const scrolling = await scrollingTask(page, () => pageTitles(dataFolder))
  report('longest task over 50 ms, scrolling through 10,000 members', scrolling, 'ms')
  // Searching gets a newly connected page rather than the one that was given to the scrolling.
  const { longest, times } = await searchingTask(await mainPage(dataFolder))
  report('the same, searching among them', longest, 'ms')
  report('last key of a search to the first member found', median(times), 'ms')
}

/** The address at which the browser of this folder's application takes orders. */
function devTools(/** @type {string} */ dataFolder) {
  // The first line of this file is the port; what follows is the path of the browser's own socket,
  // which isn't needed here.
  const [port] = readFileSync(join(dataFolder, 'DevToolsActivePort'), 'utf8').split('\n')
  return `http://127.0.0.1:${port}`
}

/** @returns {Promise<string[]>} without a connection to any of the pages */
async function pageTitles(/** @type {string} */ dataFolder) {
  const pages = await (await fetch(`${devTools(dataFolder)}/json/list`)).json()
  return /** @type {{ title: string }[]} */ (pages).map(({ title }) => title)
}

/** The main window's page of the application that keeps this folder's data, or that of another one. */
async function mainPage(/** @type {string} */ dataFolder, name = 'mainWindow') {
  const { chromium } = await import('playwright-core')
  const browser = await chromium.connectOverCDP(devTools(dataFolder), { noDefaults: true })
  // A window is shown before its page knows its name.
  for (const end = performance.now() + 10_000; performance.now() < end; await setTimeout(50)) {
    for (const page of browser.contexts().flatMap((context) => context.pages())) {
      // A page that navigates or closes during the call makes it fail. That counts as having no
      // name yet, and the next round asks again.
      const windowName = await page
        .evaluate(() => /** @type {any} */ (globalThis).__HOST_KIVO_SUBWINDOWINFO__?.name)
        .catch(() => undefined)
      if (windowName === name) return page
    }
  }
  throw new Error(`The application has no window "${name}"`)
}

async function measureChat(
  /** @type {string} */ folder,
  /** @type {string | undefined} */ electron,
) {
  const { addresses, close } = await openPlatform({ dataFolder: folder })
  // Starts one client on a data folder of its own. Both clients share the platform, which is
  // opened once above.
  const start = async (/** @type {string} */ dataFolder) => {
    const rest = ['--remote-debugging-port=0']
    const application = startApplication({ dataFolder, addresses, electron, rest, output: 'pipe' })
    await readyLine(application)
    return { application, page: await mainPage(dataFolder) }
  }
  // These folders lie beside the platform's folder but still within the temporary one, so they are
  // removed with it.
  const [one, other] = await Promise.all([start(`${folder}-1`), start(`${folder}-2`)])
  if (isWanted('messages')) {
    const messages = await measureMessages([one.page, other.page], addresses)
    report('messages from client to client', median(messages.rates), '1/s')
    report('messages from page to page', median(messages.ratesThroughServices), '1/s')
    report('message from client to client', median(messages.times), 'ms')
  } else {
    // The parts below need both clients signed in, as two different users. This does it when
    // measureMessages was not run.
    await signIn(one.page, addresses, OWNER)
    await signIn(other.page, addresses, MEMBER)
  }
  if (isWanted('writing')) {
    const writing = await measureWriting(one.page)
    report('Enter to the own message in the list', median(writing.rows), 'ms')
    report('"@" to the drawn list of members', median(writing.lists), 'ms')
    report('key press while 50 messages a second arrive, p95', p95(writing.letters), 'ms')
    report('longest task of a text of 100,000 signs', writing.longest, 'ms')
  }
  if (isWanted('actions')) {
    const actions = await measureActions([one.page, other.page], addresses)
    report('right click on a message to its drawn menu', median(actions.menus), 'ms')
    report('reaction from client to client', median(actions.reactions), 'ms')
    report('longest task over 50 ms, 100 reactions a second', actions.longest, 'ms')
    report('row that is read, moved by them', actions.moved, 'px')
  }
  if (isWanted('voice')) {
    const entries = await measureEntering(one.page)
    report('click to "语音已连接"', median(entries), 'ms')
    const applications = [one.application, other.application]
    // Gives the processor times of both clients in the order of the pages, so the first share
    // belongs to the one that talks. The shares are fractions of a core: 0.12 is reported as 12 %.
    const shares = await measureTalking([one.page, other.page], () =>
      applications.map(({ pid }) => processorTime(pid ?? 0)),
    )
    report('processor time of a client that talks, of one core', 100 * Number(shares[0]), '%')
    report('processor time of one that listens, of one core', 100 * Number(shares[1]), '%')
    const { unmutings, delays } = await measureVoice([one.page, other.page], addresses.voice)
    report('unMuteVoice to the first sound at the other page', median(unmutings), 'ms')
    report('tone through the service, later than directly', median(delays), 'ms')
  }
  // Photos are measured in one client alone, so the other ends first and takes no processor time
  // from it.
  await endChild(other.application)
  if (isWanted('media')) {
    // The memory is read through a callback because the browser's processes have to be summed from
    // outside the page.
    const media = await measureMedia(one.page, () => memory(one.application.pid ?? 0))
    report('longest task over 50 ms, sending 20 photos of 12 megapixels', media.sending, 'ms')
    report('memory after them', media.sendingMemory, 'MB more')
    report('longest task over 50 ms, scrolling through 100 of them', media.scrolling, 'ms')
    report('memory after that', media.scrollingMemory, 'MB more')
  }
  await endChild(one.application)
  await close()
}

/** What an application costs whose window is closed, and how soon its tray tells of a message. */
async function measureAway(
  /** @type {string} */ dataFolder,
  /** @type {string | undefined} */ electron,
) {
  const { addresses, close } = await openPlatform({ dataFolder })
  const rest = ['--remote-debugging-port=0', '--os=windows']
  const application = startApplication({ dataFolder, addresses, electron, rest, output: 'pipe' })
  await readyLine(application)
  // Started but not awaited yet, so the tray is measured within the two minutes of rest. If that
  // takes 50 seconds, the wait below lasts another 70; if it takes longer than two minutes, there
  // is no wait.
  const atRest = setTimeout(REST)
  await setTimeout(3000)
  // Two windows of the same application, the main one and the tray's list of messages, each found
  // by its name.
  const [page, list] = [await mainPage(dataFolder), await mainPage(dataFolder, 'messageBox')]
  const { times, longest } = await measureTray(page, list, addresses)
  report("message to the tray's list", median(times), 'ms')
  report('longest task at 50 messages a second in 50 rooms, window closed', longest, 'ms')
  await atRest
  const before = processorTime(application.pid ?? 0)
  await setTimeout(MINUTE)
  // The difference of two readings a minute apart: 300 ms used within 60,000 ms are reported as
  // 0.5 %.
  const used = processorTime(application.pid ?? 0) - before
  report('processor time at rest, window closed, of one core', (used / MINUTE) * 100, '%')
  await endChild(application)
  await close()
}

/** Of the process and all below it, in ms: the system counts in hundredths of a second. */
function processorTime(/** @type {number} */ root) {
  // The program's name stands in brackets and may hold spaces, so fields are counted from behind
  // ") ". There, index 11 is the time in user mode and 12 that in the kernel. With 25 and 5 ticks
  // a process adds 300 ms; one that has ended adds nothing.
  return family(root)
    .map((pid) => readProcess(`${pid}`, 'stat').split(') ')[1]?.split(' ') ?? [])
    .reduce((sum, fields) => sum + 10 * (Number(fields[11] ?? 0) + Number(fields[12] ?? 0)), 0)
}

/** Of the process and all below it. Pages of memory that several share count once. */
function memory(/** @type {number} */ root) {
  // Pss divides a shared page among its users: a page of 4 kB that four processes share counts 1
  // kB in each, so the sum holds it once. The system gives kB, hence the division for MB.
  return (
    family(root)
      .map((pid) => Number(/^Pss: +(\d+)/m.exec(readProcess(`${pid}`, 'smaps_rollup'))?.[1] ?? 0))
      .reduce((sum, value) => sum + value, 0) / 1024
  )
}

/** The process and all below it. */
function family(/** @type {number} */ root) {
  // One pass over /proc maps each process to its parent, the second field behind the name. A
  // process that ends during the pass gets NaN as its parent.
  const parents = new Map(
    readdirSync('/proc')
      .filter((name) => /^\d+$/.test(name))
      .map((pid) => [Number(pid), Number(readProcess(pid, 'stat').split(') ')[1]?.split(' ')[1])]),
  )
  const isBelow = (/** @type {number | undefined} */ pid) => {
    // Climbs from parent to parent until it meets the root, which thereby counts as its own
    // family. If 300 was started by 200 and 200 by 100, then 300 belongs to 100. A parent that is
    // 0, NaN or not in the map ends the climb.
    for (let at = pid; at; at = parents.get(at)) if (at === root) return true
    return false
  }
  return [...parents.keys()].filter(isBelow)
}

/** Empty where the process has just ended. */
function readProcess(/** @type {string} */ pid, /** @type {string} */ file) {
  try {
    return readFileSync(`/proc/${pid}/${file}`, 'utf8')
  } catch {
    return ''
  }
}
