import { dot, type Ext } from '../../analytics/dots'
import { selectCurrentVisitChannelID } from '../visit/current-visit'

const withSource = (ext: Ext) => ({
  ...ext,
  _url_source: String(selectCurrentVisitChannelID().fromSource ?? ''),
})

/** The join bar and the voice room's stage. */
export const joinDots = {
  Point_200500J0G_Expose_Dot: (ext: Ext) => dot.view('200500J0G', withSource(ext)),
  Point_200500J0H_Click_Dot: (ext: Ext) => dot.click('200500J0H', withSource(ext)),
}
