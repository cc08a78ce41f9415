import { compileRaw } from 'pbf/compile'
import { resolve } from 'pbf/resolve'
import { expect, test } from 'vitest'

/** Whoever changes a `.proto` file makes them anew: `npx vitest run common/voice/signalling -u` */
test('The readers and writers are those of the schema', async () => {
  const schema: Parameters<typeof compileRaw>[0] = resolve(new URL('schema.proto', import.meta.url))
  const messages = schema.messages ?? []
  const filled = messages.filter(({ fields = [] }) => fields.length > 0)
  const names = new Set(filled.map(({ name }) => name))
  const types = new Set(filled.flatMap(({ fields = [] }) => fields.map(({ type }) => type)))
  // Without fields only what another message holds is ever written.
  const empty = messages.filter(({ name = '' }) => types.has(name) && !names.has(name))
  schema.messages = [...filled, ...empty]
  await expect(compileRaw(schema)).toMatchFileSnapshot('schema.js')
  await expect(compileRaw(schema, { dts: true })).toMatchFileSnapshot('schema.d.ts')
})
