import type { EditorState } from './editor_state.ts';

/** A key press without a selection isn't for the editor: the next command may have it. */
const whileSelected = (step: (state: EditorState) => void) => (state: EditorState) => {
  if (!state.selection) return 'ignored' as const;
  step(state);
  return 'handled' as const;
};

export const undoCommand = {
  key: 'undo',
  command: 'ctrl+z',
  description: 'undo',
  handler: whileSelected((state) => state.undoManager.undo()),
};

export const redoCommand = {
  key: 'redo',
  command: 'ctrl+y,ctrl+shift+z',
  description: 'redo',
  handler: whileSelected((state) => state.undoManager.redo()),
};
