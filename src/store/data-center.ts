import { cookie } from './cookie'
import { EventDataCenter } from './event-data-center'
import { StorageDataCenter } from './storage-data-center'

let local: StorageDataCenter | undefined
let session: StorageDataCenter | undefined
let event: EventDataCenter | undefined

/** What the page keeps in the browser, and its window events. Each part is made on first use. */
export const DataCenter = {
  get localStorage() {
    local ??= new StorageDataCenter({ prefix: '' })
    return local
  },
  get sessionStorage() {
    session ??= new StorageDataCenter({
      prefix: 'ds_',
      storage: 'sessionStorage',
      life: { enable: false },
    })
    return session
  },
  get event() {
    event ??= new EventDataCenter()
    return event
  },
  cookie,
}
