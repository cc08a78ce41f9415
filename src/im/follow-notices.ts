import type { Observable } from 'rxjs'
import type { EnumBizType } from '#common/biz-types'
import { getSingleInstance } from '../services/service-look-up'
import type { SystemNotice } from './im-observables'
import { TimServices } from './tim-services'

type Handlers = Partial<Record<EnumBizType, (notice: SystemNotice) => void>>

/**
 * Hears of every new system notice of these types until the function that it gives back is called.
 * The last one of each type, which the streams repeat to late listeners, is no news: it has been
 * acted on, or the data loaded since know it.
 */
export function followNotices(
  handlers: Handlers,
  noticesOf: (type: EnumBizType) => Observable<SystemNotice> = getSingleInstance(
    TimServices,
  ).getSYSObservable,
): () => void {
  let isRepeated = true
  const subscriptions = Object.entries(handlers).map(([type, handle]) =>
    noticesOf(Number(type) as EnumBizType).subscribe((notice) => {
      if (!isRepeated) handle(notice)
    }),
  )
  isRepeated = false
  return () => {
    for (const subscription of subscriptions) subscription.unsubscribe()
  }
}
