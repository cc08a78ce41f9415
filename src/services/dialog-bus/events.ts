/**
 * What each event carries. Features add theirs from where their dialogs are declared, so that a
 * wrong name or value doesn't compile.
 */
export interface InteractEvents {
  /**
   * Closes the open dialogs and popups of this bus but three: the channel heat award dialog, the
   * guild auction dialog and the side bar's context menu. The member right-click menu and the side
   * bar's join-application list close too. Confirmations stay.
   */
  DESTORY_ALL: undefined
  /** A link has led to a room: whatever still lies over it closes too. */
  UNCOVER_ROOM: undefined
}

export type InteractEvent = {
  [Type in keyof InteractEvents]: { type: Type; data: InteractEvents[Type] }
}[keyof InteractEvents]
