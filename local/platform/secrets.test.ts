import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { openSecrets } from './secrets'

test('a folder of earlier days keeps its secrets, and gets once what it lacks', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'secrets-'))
  const earlier = { privateKey: 'key', demoPassword: '123456' }
  writeFileSync(join(dataDir, 'secrets.json'), JSON.stringify(earlier))
  const secrets = await openSecrets(dataDir)
  expect(secrets).toEqual({
    ...earlier,
    scheduleSecret: expect.stringMatching(/^\w{16}$/),
    isPasswordNew: false,
  })
  expect(await openSecrets(dataDir)).toEqual(secrets)
  rmSync(dataDir, { recursive: true })
})
