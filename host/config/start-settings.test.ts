/*
 * Checks how `readStartSettings` divides a command line between the host's settings and the
 * application's own arguments, and that only unpackaged runs may choose platform and system.
 */
import { describe, expect, test } from 'vitest'
import { readStartSettings } from './start-settings'

/**
 * The second address ends in a slash, which must be gone from the result.
 */
const platform = '--platform=http://127.0.0.1:1,http://127.0.0.1:2/,https://passport.test'

describe('start settings', () => {
  test('stand apart from the arguments of the application', () => {
    const given = [
      '--user-data-dir=/d',
      '--openType=pcclient',
      platform,
      '--os=mac',
      'zvchannel://a',
    ]
    expect(readStartSettings(['zv', '--remote-debugging-port=1', '/app', ...given], false)).toEqual(
      {
        startArguments: ['zv', '--openType=pcclient', 'zvchannel://a'],
        localPlatform: {
          main: 'http://127.0.0.1:1',
          pc: 'http://127.0.0.1:2',
          passport: 'https://passport.test',
        },
        system: 'mac',
      },
    )
  })

  test('choose no platform and no system in a packaged run', () => {
    expect(readStartSettings(['zv', platform, '--os=mac', 'zvchannel://a'], true)).toEqual({
      startArguments: ['zv', 'zvchannel://a'],
    })
  })

  test.each([
    '--platform=http://127.0.0.1:1',
    '--platform=file:///a,http://b,http://c',
    '--os=beos',
    '--os',
  ])('%s is refused rather than ignored', (argument) => {
    // The message must name the setting at fault, `--platform` or `--os`.
    expect(() => readStartSettings(['zv', '/app', argument], false)).toThrow(argument.split('=')[0])
  })
})
