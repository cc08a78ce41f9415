import { dot, type Ext, streamDot } from '../analytics/dots'

type Id = number | string

interface QuickRead extends Ext {
  _s_pinid_list: Id[]
}

export const sideBarDots = {
  Point_200500J0K_Click_Dot: () => dot.click('200500J0K'),
  Point_200500J0100V_Click_dot: () => dot.click('200500J0100V'),
  Point_200500J01004_Click_Dot: ({ _s_pinid_list, ...ext }: QuickRead) =>
    dot.click('200500J01004', { ...ext, _s_pinid_list: _s_pinid_list.join(',') }),
  Point_200500J01005_Click_Dot: (ext: Ext) => dot.click('200500J01005', ext),
  Point_200500J01009_Click_dot: (ext: Ext) => dot.click('200500J01009', ext),
}

/** A row of the sub-channel list was clicked: a group, or a room in it. */
export const reportClickSubChannel = (
  _pinid: Id,
  _group_id: Id = '',
  _s_pinid: Id = '',
  _zpindao_type: Id = '',
) => dot.click('200500J01002', { _pinid, _s_pinid, _group_id, _zpindao_type })

export const reportClickVoiceSubChannel = (
  _pinid: Id,
  _s_pinid: Id,
  _group_id: Id,
  needsPassword: boolean,
) =>
  streamDot.click('160102206001', { _pinid, _s_pinid, _group_id, _msg: needsPassword ? '1' : '0' })

/** A room that has a gift for who signs in there, shown (3) or clicked (1). */
export const reportSignTipShow = (_pinid: Id, _s_pinid: Id, _com_id: Id = '', event_id = 1) =>
  streamDot.report('11010220B002', event_id, { _pinid, _s_pinid, _com_id })
