import { dot, type Ext } from '../analytics/dots'

/** The tray's pop-up of messages. */
export const trayDots = {
  Point_200500K01001_Click_Dot: (ext: Ext) => dot.click('200500K01001', ext),
  Point_200500K01001_Expose_Dot: (ext: Ext) => dot.expose('200500K01001', ext),
}
