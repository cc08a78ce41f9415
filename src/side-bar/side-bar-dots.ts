import { dot, type Ext } from '../analytics/dots'

interface QuickRead extends Ext {
  _s_pinid_list: (number | string)[]
}

/** @planned */
export const sideBarDots = {
  Point_200500J0K_Click_Dot: () => dot.click('200500J0K'),
  Point_200500J0100V_Click_dot: () => dot.click('200500J0100V'),
  Point_200500J01004_Click_Dot: ({ _s_pinid_list, ...ext }: QuickRead) =>
    dot.click('200500J01004', { ...ext, _s_pinid_list: _s_pinid_list.join(',') }),
  Point_200500J01005_Click_Dot: (ext: Ext) => dot.click('200500J01005', ext),
  Point_200500J01009_Click_dot: (ext: Ext) => dot.click('200500J01009', ext),
}
