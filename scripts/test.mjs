import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { exitCode } from './children.mjs'
import { installPackages, installSystemPackages } from './install.mjs'
import { main } from './script.mjs'
import { repository } from './targets.mjs'

const layers = [
  'common',
  'host',
  'bridge',
  'bridge/preload',
  'src',
  'web-voice',
  'local',
  'tests',
  'scripts',
]

const checks = [
  ...layers.map((layer) => ({ name: `Types of ${layer}`, tool: 'tsc', args: ['-p', layer] })),
  { name: 'Format and lint', tool: 'biome', args: ['ci', '--colors=off'] },
  { name: 'Unused code', tool: 'knip', args: [] },
  {
    name: 'Code that only tests use',
    tool: 'knip',
    args: ['-c', 'knip.production.json', '--production'],
  },
]

await main(async () => {
  installPackages()
  installSystemPackages()
  const results = await Promise.all(checks.map(runCheck))
  const tests = await runTests(process.argv.slice(2))
  const passed = tests.passed + results.filter(Boolean).length
  const failed = tests.failed + results.filter((isGood) => !isGood).length
  console.log(`\n${passed} passed, ${failed} failed`)
  return failed === 0 ? 0 : 1
})

/** Has something to say only where the check fails. */
async function runCheck(/** @type {typeof checks[number]} */ { name, tool, args }) {
  // Without the folder's name, which may hold spaces: a Windows shell would part it there.
  const child = spawn(join('node_modules', '.bin', tool), args, {
    cwd: repository,
    shell: process.platform === 'win32',
  })
  let output = ''
  for (const stream of [child.stdout, child.stderr]) {
    stream.on('data', (text) => {
      output += text
    })
  }
  const isGood = (await exitCode(child)) === 0
  console.log(isGood ? `✓ ${name}` : `✗ ${name}\n${output}`)
  return isGood
}

/** Counts a skipped test as failed, since nobody would look after it. */
async function runTests(/** @type {string[]} */ filters) {
  const { startVitest } = await import('vitest/node')
  const vitest = await startVitest('test', filters, { watch: false, allowOnly: false })
  const modules = vitest.state.getTestModules()
  const tests = modules.flatMap((module) => [...module.children.allTests()])
  const passed = tests.filter((test) => test.result().state === 'passed').length
  const errors = [
    ...modules.flatMap((module) => module.errors()),
    ...vitest.state.getUnhandledErrors(),
  ]
  await vitest.close()
  return { passed, failed: tests.length - passed + errors.length }
}
