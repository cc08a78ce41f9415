import { parseArgs } from 'node:util'
import { startPlatform } from './platform'

async function main(): Promise<void> {
  const { values } = parseArgs({
    options: {
      'data-dir': { type: 'string' },
      port: { type: 'string' },
      log: { type: 'string' },
      origin: { type: 'string' },
    },
  })
  const dataDir = values['data-dir']
  if (!dataDir) throw new Error('Say where to keep the data: --data-dir=DIR')
  const platform = await startPlatform({
    dataDir,
    port: Number(values.port ?? 0),
    log: values.log,
    origins: values.origin?.split(','),
  })
  // However the process ends, short of being killed, nothing is lost.
  process.on('exit', platform.save)
  const end = () => platform.close().finally(() => process.exit())
  process.once('SIGTERM', end)
  process.once('SIGINT', end)
  process.stdout.write(`${JSON.stringify(platform.addresses)}\n`)
}

main().catch((error: Error) => {
  process.stderr.write(`The local platform can't start: ${error.message}\n`)
  // Some of its hosts may listen already and would keep the process alive.
  process.exit(1)
})
