import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'

const ELSEWHERE = {
  group: ['electron', '**/../{host,bridge,local,web-voice}/**'],
  message: 'src/ imports common/, types of #bridge/ and itself only.',
}

/** A folder and those above it, which it can't import. */
const rule = (includes: string, above: string[]) => {
  const earlier = {
    group: [`**/../{${above}}/**`],
    importNamePattern: 'RootState|AppDispatch|AppStore',
    invertImportNamePattern: true,
    message: 'Folders import those behind them in the order of docs/architecture.md.',
  }
  const patterns = above.length ? [ELSEWHERE, earlier] : [ELSEWHERE]
  const noRestrictedImports = { level: 'error', options: { patterns } }
  return { includes: [includes], linter: { rules: { style: { noRestrictedImports } } } }
}

/** After a change of the table: `npx vitest run src/folder-order -u`. */
test('the linter holds folders to the order of the table in docs/architecture.md', async () => {
  const guide = await readFile('docs/architecture.md', 'utf8')
  const [table = ''] = guide.split('| folder of `src/` |')[1]?.split('\n\n') ?? []
  const names = table.split('\n').map((row) => row.split('|')[1] ?? '')
  const folders = names.flatMap((cell) =>
    [...cell.matchAll(/`([\w-]+)\/`/g)].map(([, name]) => `${name}`),
  )
  const rules = folders
    .slice(1)
    .map((folder, index) => rule(`${folder}/**`, folders.slice(0, index + 1)))
  const settings = {
    $schema: '../node_modules/@biomejs/biome/configuration_schema.json',
    root: false,
    extends: '//',
    files: {
      includes: [
        '**',
        '!components/zv-svgaplayer/movie.js',
        '!components/zv-svgaplayer/movie.d.ts',
      ],
    },
    formatter: { includes: ['**', '!biome.json'] },
    overrides: [...rules, rule('**/*.test.*', [])],
  }
  const lines = JSON.stringify(settings).replaceAll('{"includes":[', '\n$&')
  await expect(`${lines}\n`).toMatchFileSnapshot('biome.json')
})
