import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    // An application keeps more than one core busy.
    maxWorkers: '75%',
    projects: [
      {
        test: {
          name: 'unit',
          include: ['{common,host,bridge,src,local,scripts}/**/*.test.{ts,tsx}'],
        },
      },
      {
        test: {
          name: 'application',
          include: ['tests/**/*.test.ts'],
          globalSetup: 'tests/harness/run-folder.ts',
          setupFiles: ['tests/harness/failures.ts', 'tests/harness/patience.ts'],
          // No windows in the way of whoever works at this machine.
          env: { DISPLAY: '' },
          // Only what hangs takes as long: a slow machine must not fail a test.
          testTimeout: 180_000,
          hookTimeout: 180_000,
          expect: { poll: { timeout: 60_000 } },
          // After the unit tests, whose timing is finer.
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
})
