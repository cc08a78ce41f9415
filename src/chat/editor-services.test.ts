import { expect, test, vi } from 'vitest'
import { createStore } from '../start/create-store'
import { EditorServices } from './editor-services'

vi.mock('../webapi/http', () => ({}))

test('an answer changes of the slow mode only what it names', () => {
  createStore()
  const editor = new EditorServices()
  editor.updateSlowMode({ slowSpeedMode: 60, slowSpeedLimitTime: 100 })
  const answer = JSON.parse('{ "slowSpeedMode": null, "slowSpeedLimitTime": 160 }')
  editor.updateSlowMode(answer)
  expect(editor.getStore()).toMatchObject({ slowSpeedMode: 60, slowSpeedLimitTime: 160 })
})
