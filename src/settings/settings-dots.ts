import { dot, type Ext } from '../analytics/dots'

interface SettingsPage extends Ext {
  funcPosStatus?: object
  hotkeys?: object
  soundSetTypeStatus?: object
}

const toPairs = (record: object = {}) =>
  Object.entries(record)
    .map(([key, value]) => `${key}#${value}`)
    .join(',')

export const settingsDots = {
  Point_200500J09_Expose_Dot({ funcPosStatus, hotkeys, soundSetTypeStatus, ...ext }: SettingsPage) {
    dot.view('200500J09', {
      ...ext,
      _func_pos: toPairs(funcPosStatus),
      _com_type: toPairs(hotkeys),
      _sound_set_type: toPairs(soundSetTypeStatus),
    })
  },
  Point_200500J0A_Click_Dot: (ext: Ext) => dot.click('200500J0A', ext),
  // The server counts hotkeys under the code of the voice settings.
  Point_200500J0B_Click_Dot: ({ hotkeys }: { hotkeys: object }) =>
    dot.click('200500J0A', { _com_type: toPairs(hotkeys) }),
  Point_200500J0C_Click_Dot: (ext: Ext) => dot.click('200500J0C', ext),
  Point_200500J0D_Click_Dot: (ext: Ext) => dot.click('200500J0D', ext),
  Point_200500J09001_Click_Dot: (ext: Ext) => dot.click('200500J09001', ext),
  Point_200500J09002_Click_Dot: (ext: Ext) => dot.click('200500J09002', ext),
  Point_200500J09003_Click_Dot: (ext: Ext) => dot.click('200500J09003', ext),
}
