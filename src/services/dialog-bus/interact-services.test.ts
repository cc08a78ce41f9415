import { expect, test } from 'vitest'
import type { InteractEvent } from './events'
import { InteractServices } from './interact-services'

test('what is asked before the dialogs are mounted reaches them, once, unless all were closed since', () => {
  const bus = new InteractServices()
  const heard: InteractEvent['type'][] = []
  bus.emit('CLOSE_OPRATION')
  bus.emit('DESTORY_ALL')
  bus.emit('UNCOVER_ROOM')
  bus.get$().subscribe(({ type }) => heard.push(type))
  bus.dialogsAreMounted()
  bus.dialogsAreMounted()
  bus.emit('DESTORY_ALL')
  expect(heard).toEqual(['UNCOVER_ROOM', 'DESTORY_ALL'])
})
