import { expect, test } from 'vitest'
import type { InteractEvent } from './events'
import { InteractServices } from './interact-services'

test('what is asked before the dialogs are mounted reaches them, once', () => {
  const bus = new InteractServices()
  const heard: InteractEvent['type'][] = []
  bus.emit('DESTORY_ALL')
  bus.get$().subscribe(({ type }) => heard.push(type))
  bus.dialogsAreMounted()
  bus.dialogsAreMounted()
  bus.emit('UNCOVER_ROOM')
  expect(heard).toEqual(['DESTORY_ALL', 'UNCOVER_ROOM'])
})
