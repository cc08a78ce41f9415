import { defineConfig } from 'vitest/config'

/** Only what hangs takes as long: a slow machine must not fail a test. */
const patience = {
  testTimeout: 180_000,
  hookTimeout: 180_000,
  expect: { poll: { timeout: 60_000 } },
}

export default defineConfig({
  test: {
    // An application keeps more than one core busy: more workers only make each other wait.
    maxWorkers: '60%',
    projects: [
      {
        test: {
          ...patience,
          name: 'unit',
          include: ['{common,host,bridge,src,web-voice,local,scripts}/**/*.test.{ts,tsx}'],
          isolate: false,
          pool: 'threads',
          setupFiles: ['tests/harness/fresh-file.ts', 'tests/harness/patience.ts'],
        },
      },
      {
        test: {
          ...patience,
          name: 'application',
          include: ['tests/**/*.test.ts'],
          // The files of a worker share an application, see `tests/harness/test.ts`.
          isolate: false,
          globalSetup: 'tests/harness/run-folder.ts',
          setupFiles: ['tests/harness/failures.ts', 'tests/harness/patience.ts'],
          // No windows in the way of whoever works at this machine.
          env: { DISPLAY: '' },
          // After the unit tests, whose timing is finer.
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
})
