import { dot, type Ext } from '../analytics/dots'

export const signInDots = {
  Point_200500J01019_Click_dot: (ext: Ext) => dot.click('200500J01019', ext),
  Point_200500J01019_Expose_dot: (ext: Ext) => dot.expose('200500J01019', ext),
  Point_200500J0101A_Click_dot: (ext: Ext) => dot.click('200500J0101A', ext),
  Point_200500J0101A_Expose_dot: () => dot.expose('200500J0101A'),
  Point_LoginSuccess_Dot: (ext: Ext) => dot.click('200500J0101B', ext),
  Point_LoginFail_Dot: (ext: Ext) => dot.click('200500J0101C', ext),
  Point_ExitLogin_Expose_Dot: (ext: Ext) => dot.expose('200500J0101D', ext),
  Point_ExitLogin_Click_Dot: (ext: Ext) => dot.click('200500J0101D', ext),
}
