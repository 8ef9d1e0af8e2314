import type { CSSProperties, ReactNode } from 'react';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Selection } from '~/editor/core/selection.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import { selectionExtraInfo } from '~/editor/services/selection/selection_extra_info.ts';
import { openPopover, type PopoverLook } from '~/ui_kit/popover/open_popover.tsx';
import { makeRoom } from '../open_text_sheet.tsx';

/**
 * The selection's `extraInfo` while a popover changes the text. The toolbar at the page's end stays, so that the text
 * doesn't move.
 */
export const whilePopoverIsOpen = {
  [selectionExtraInfo.disableFloatingToolbar]: true,
  [selectionExtraInfo.doNotAttachTextService]: true,
};

interface TextPopover<T> extends Pick<PopoverLook, 'direction' | 'offset'> {
  /** What it is for. */
  readonly selection: Selection;
  readonly label: string;
  readonly surface: CSSProperties;
  readonly draw: (close: (value?: T) => void) => ReactNode;
  /** What it is closed with at a press elsewhere, such as in the text. */
  readonly valueOnLeaving?: () => T | undefined;
}

/** Opens something beside the words that it is for. They stay selected meanwhile, and a press elsewhere goes there. */
export async function openTextPopover<T = void>(
  state: EditorState,
  { selection, draw, valueOnLeaving, ...look }: TextPopover<T>,
): Promise<T | undefined> {
  const { services } = state;
  const scroll = services.get(EditorServiceKeys.scrollService);
  // Somebody has left the text while this was being loaded.
  if (!scroll) return undefined;
  const lineInSight = () => {
    const sight = scroll.visiblePart;
    const lines = services.get(EditorServiceKeys.geometry)?.selectionRects(selection);
    return lines?.find(({ top, bottom }) => bottom > sight.top && top < sight.bottom);
  };
  if (!lineInSight()) scroll.revealSelection();
  const comeBack = makeRoom(state, { selection, extraInfo: whilePopoverIsOpen });
  const close = (value?: T) => void popover.close(value);
  const popover = openPopover({
    target: () => {
      const line = lineInSight();
      return line ? { getBoundingClientRect: () => line } : null;
    },
    direction: 'bottomRight',
    offset: { x: 5, y: 5 },
    ...look,
    draw: () => draw(close),
    onPressBeneath: () => close(valueOnLeaving?.()),
  });
  const value = (await popover.result) as T | undefined;
  comeBack();
  return value;
}
