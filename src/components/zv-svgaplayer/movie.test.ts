import { compileRaw } from 'pbf/compile'
import { resolve } from 'pbf/resolve'
import { expect, test } from 'vitest'

/** Whoever changes the `.proto` file makes them anew: `npx vitest run src/components/zv-svgaplayer -u` */
test('The readers and writers are those of the schema', async () => {
  const schema = resolve(new URL('movie.proto', import.meta.url))
  await expect(compileRaw(schema)).toMatchFileSnapshot('movie.js')
  await expect(compileRaw(schema, { dts: true })).toMatchFileSnapshot('movie.d.ts')
})
