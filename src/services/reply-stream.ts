import { from, type Observable } from 'rxjs'

/**
 * The reply to a request that is on its way, for late subscribers too. A failure reaches those who
 * subscribe; where nobody does, it is no error of the page.
 */
export function replyStream<Reply>(request: Promise<Reply>): Observable<Reply> {
  request.catch(() => {})
  return from(request)
}
