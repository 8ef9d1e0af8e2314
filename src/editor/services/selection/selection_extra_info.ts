/**
 * What a change of the selection may say to those who follow it, as keys of the editor state's
 * `selectionExtraInfo`.
 */
export const selectionExtraInfo = {
  /** A `MobileSelectionDragMode`: what the finger was dragging. */
  dragMode: 'selection_drag_mode',
  /** True leaves the keyboard as it is. */
  doNotAttachTextService: 'selectionExtraInfoDoNotAttachTextService',
  /** True shows no toolbar beside the selection. */
  disableFloatingToolbar: 'disableFloatingToolbar',
  /** True hides the phone's toolbar, such as while a sheet asks for a colour. */
  disableMobileToolbar: 'disableMobileToolbar',
  /** True leaves the selected words unmarked, such as while their own colours are being chosen. */
  hideMark: 'hideMark',
} as const;
