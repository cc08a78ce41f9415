/*
 * Pins down which layer wins when configuration is merged, and that a local platform replaces the
 * public hosts while paths survive.
 */
import { expect, test } from 'vitest'
import { mergeConfiguration } from './merge'

test('the table holds over the process environment and the system over the defaults', () => {
  const processEnvironment = { MAIN_URL: 'https://elsewhere.example', CLIENT_ID: '1', HOME: '/me' }
  const env = mergeConfiguration({ processEnvironment, system: 'windows' })
  expect(env).toMatchObject({
    MAIN_URL: 'https://www.zerva.example',
    CLIENT_ID: '40',
    LOGIN_BIZ_TYPE: '47',
    HOME: '/me',
  })
  // This system adds no keys, so CLIENT_ID can come only from the process environment.
  expect(mergeConfiguration({ system: 'other' })).not.toHaveProperty('CLIENT_ID')
  expect(mergeConfiguration({ processEnvironment, system: 'other' }).CLIENT_ID).toBe('1')
})

test('a local platform answers in place of every host, on the same paths', () => {
  const localPlatform = {
    main: 'http://127.0.0.1:1',
    pc: 'http://127.0.0.1:2',
    passport: 'http://127.0.0.1:3',
  }
  const env = mergeConfiguration({ system: 'linux', localPlatform })
  // MSG_H5_URL shares its default origin with MAIN_PC_URL and so follows it to port 2; origins
  // without a mapping go to main.
  expect(env).toMatchObject({
    MAIN_URL: 'http://127.0.0.1:1',
    MAIN_PC_URL: 'http://127.0.0.1:2',
    MSG_H5_URL: 'http://127.0.0.1:2',
    PASSPORT_HOST: 'http://127.0.0.1:3',
    PASSPORT_URL: 'http://127.0.0.1:3',
    H5_ACTIVITES_URL: 'http://127.0.0.1:1/topic/h5',
    ZVSUB_URL: 'http://127.0.0.1:1/vorn3/1.gif',
    VEBO_HOST: '127.0.0.1:1',
    APP_SCHEMES: 'zvchannel',
  })
  // Searching the whole result also catches addresses not listed above.
  expect(JSON.stringify(env)).not.toContain('.example')
})
