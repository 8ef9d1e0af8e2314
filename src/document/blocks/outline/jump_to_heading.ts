import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';

/** Brings the heading to the middle of the screen, with the caret at its end. */
export function jumpToHeading(state: EditorState, heading: Node): void {
  const { services } = state;
  if (state.editable) {
    const end = caretAt(heading.path, heading.delta?.length ?? 0);
    void state.updateSelectionWithReason(end, { reason: 'uiEvent' });
    services.get(EditorServiceKeys.keyboardService)?.focus();
  }
  const jump = () => services.get(EditorServiceKeys.scrollService)?.jumpToBlock(heading, 0.5);
  jump();
  // What hadn't been drawn on the way there may be higher than it was taken to be.
  requestAnimationFrame(jump);
}
