import { Subject } from 'rxjs'
import { expect, test, vi } from 'vitest'
import { TYPES } from '#common/im/types'
import { toChatListMessage } from '../messages/chat-list-message'
import { ImagePreviewServices } from '../messages/viewer/image-preview-services'
import { getSingleInstance } from '../services/service-look-up'
import { createStore } from '../start/create-store'
import { chatMessageService } from './chat-message-service'
import { followPictures, showImagePreview } from './room-pictures'

const revocations = vi.hoisted(() => ({ stream: undefined as unknown }))
vi.mock('../analytics/stream-dots', () => ({ zvsub2() {} }))
vi.mock('../webapi/http', () => ({ http: { get: async () => undefined } }))
vi.mock('../components/ConfirmDialog/modal-confirm', () => ({ ask: async () => 'ok' }))
vi.mock('../im/tim-services', () => ({
  TimServices: class {
    getObservable = () => revocations.stream
  },
}))

test('whoever looks at a picture that he has just sent hears that it is revoked', async () => {
  const revoked$ = new Subject<{ ID: string }[]>()
  revocations.stream = revoked$
  createStore()
  followPictures()
  const picture = { type: 0, url: 'https://a.example/p', width: 9, height: 9 }
  const payload = { imageInfoArray: [picture] } as never
  const draft = toChatListMessage({ ID: 'draft', type: TYPES.MSG_IMAGE, status: 'unSend', payload })
  const stored = { ...draft, status: 'success', sequence: 1, successID: 'stored' } as const
  chatMessageService.dispatchEvent({ type: 'latest', isAsked: true })
  const load = chatMessageService.room.loads.latest?.id ?? 0
  chatMessageService.dispatchEvent({ type: 'page', load, messages: [] })
  for (const message of [draft, stored]) chatMessageService.dispatchEvent({ type: 'own', message })
  showImagePreview('draft')
  const previews = getSingleInstance(ImagePreviewServices)
  expect(previews.checkImageIsShowing('draft')).toBe(true)
  revoked$.next([{ ID: 'stored' }])
  await vi.waitFor(() => expect(previews.getStore().visible).toBe(false))
})
