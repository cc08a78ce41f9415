import { dot, type Ext, withVersion } from '../../analytics/dots'
import { pczvsub } from '../../analytics/pczvsub'

/** The title bar: pinned (1) or no longer pinned (2), letters, settings, the update. */
export const titleBarDots = {
  Point_200500J06_Click_Dot: (click_results: 1 | 2) => dot.click('200500J06', { click_results }),
  Point_200500J07_Click_Dot: () => dot.click('200500J07'),
  Point_200500J08_Click_Dot: () => dot.click('200500J08'),
  Point_200500J0E_Expose_Dot: (ext: Ext) => dot.expose('200500J0E', withVersion(ext)),
  /** Completes once it has left, for a click that ends the application. */
  Point_200500J0F_Click_Dot: (ext: Ext) =>
    pczvsub({ action_code: '200500J0F', event_id: 1, type: 1, ext: withVersion(ext) }),
}
