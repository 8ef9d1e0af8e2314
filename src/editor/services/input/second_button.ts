import { isCollapsed, selectionEquals } from '~/editor/core/selection.ts';
import type { EditorView } from '../editor_context.ts';
import { EditorServiceKeys } from '../editor_service_keys.ts';
import { isOnText, isSecondButton, listen } from '../selection/gestures.ts';
import { liftField } from './field_place.ts';

/** Some browsers only show their menu when the button is let go. They do so within this time, in milliseconds. */
const waitForMenu = 300;

/**
 * Offers a menu for the text at the second mouse button. The browser's own corrects misspelled words and pastes without
 * asking, but only in a field: so the field lies above the words for that one press. `place` moves the field to a
 * caret, and without one back.
 */
export function listenToSecondButton(
  field: HTMLTextAreaElement,
  { state, selection, geometry }: EditorView,
  place: (caret?: DOMRect) => void,
): () => void {
  const content = field.parentElement!;
  let isByMouse = false;
  let lower = () => {};
  let timer: ReturnType<typeof setTimeout> | undefined;
  const lowerWithin = (time: number) => {
    clearTimeout(timer);
    timer = setTimeout(() => lower(), time);
  };
  /** A field holds the text of a single block. */
  const isAcrossBlocks = () => {
    const { current } = selection;
    return current !== null && !isCollapsed(current) && state.getNodesInSelection(current).length > 1;
  };

  // Beside the text a press means the nearest place in its line.
  const stop = listen(content.parentElement!, {
    pointerdown(event) {
      lower();
      isByMouse = event.pointerType === 'mouse';
      if (!isByMouse || !isSecondButton(event) || !isOnText(event)) return;
      const point = { x: event.clientX, y: event.clientY };
      const selected = selection.isAmongSelected(point) ? selection.current : selection.caretAt(point);
      // A picture has a menu of its own.
      if (!selected || !state.getNodeAtPath(selected.end.path)?.delta) return;
      selection.isTouched = false;
      state.services.get(EditorServiceKeys.keyboardService)?.focus();
      if (!selectionEquals(selected, selection.current)) selection.updateSelection(selected);
      const caret = geometry.caretRect(selected.end);
      if (!caret || isAcrossBlocks()) return;
      const origin = content.getBoundingClientRect();
      place(new DOMRect(caret.left - origin.left, caret.top - origin.top, caret.width, caret.height));
      const putBack = liftField(field, point);
      lower = () => {
        lower = () => {};
        putBack();
        place();
      };
    },
    pointerup: () => lowerWithin(waitForMenu),
    contextmenu(event) {
      lowerWithin(0);
      // A key asks for it in the field itself.
      const isMeant = event.target === field || (isByMouse && isOnText(event));
      if (!isMeant || !isAcrossBlocks()) return;
      event.preventDefault();
      const isByKey = event.target === field;
      const caret = isByKey && geometry.caretRect(selection.current!.end);
      const at = caret || new DOMRect(event.clientX, event.clientY);
      void import('../selection/text_menu.tsx').then(({ openTextMenu }) => openTextMenu(state, at));
    },
  });
  return () => {
    clearTimeout(timer);
    stop();
  };
}
