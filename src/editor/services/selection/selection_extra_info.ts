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
} as const;
