import { type ReactNode, useEffect, useRef } from 'react';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { normalized, type Selection } from '~/editor/core/selection.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import { selectionExtraInfo } from '~/editor/services/selection/selection_extra_info.ts';
import { openSheet, type SheetOptions } from '~/ui_kit/sheet/open_sheet.tsx';

/** Goes with each change that a sheet makes to the selected text: keyboard and toolbars stay away. */
export const whileSheetIsOpen = {
  [selectionExtraInfo.disableMobileToolbar]: true,
  [selectionExtraInfo.disableFloatingToolbar]: true,
  [selectionExtraInfo.doNotAttachTextService]: true,
};

interface TextSheetOptions extends SheetOptions {
  /** What the sheet is for, where that isn't what is selected. */
  readonly selection?: Selection;
}

/**
 * Opens a sheet that does something to the text. It takes the place of keyboard and toolbar, and what it is for
 * stays in sight. When it has closed, both come back, and what was selected is selected again.
 */
export async function openTextSheet<T = void>(
  state: EditorState,
  draw: (close: (value?: T) => void) => ReactNode,
  { selection = state.selection!, ...options }: TextSheetOptions,
): Promise<T | undefined> {
  const before = state.selection;
  const release = state.services.get(EditorServiceKeys.keyboardService)?.keepFocus();
  void state.updateSelectionWithReason(selection, { extraInfo: whileSheetIsOpen });
  const answer = await openSheet<T>((close) => <BelowTheText state={state}>{draw(close)}</BelowTheText>, {
    withDragHandle: true,
    ...options,
  });
  const extraInfo = { [selectionExtraInfo.disableFloatingToolbar]: true };
  void state.updateSelectionWithReason(before, { extraInfo });
  release?.();
  return answer;
}

/** A sheet that belongs to the toolbar: it looks like its menu, and lets people watch what changes above it. */
export const toolbarSheet = {
  withHeader: true,
  backgroundColor: 'var(--toolbar-6)',
  backdropColor: 'transparent',
} satisfies SheetOptions;

/** So much room is left between the selected words and the sheet. */
const roomAboveSheet = 32;

/** Scrolls the text when the sheet would cover the selected words. */
function BelowTheText({ state, children }: { state: EditorState; children: ReactNode }) {
  const content = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const { selection, services } = state;
    const scroll = services.get(EditorServiceKeys.scrollService);
    const words = selection && services.get(EditorServiceKeys.geometry)?.caretRect(normalized(selection).end);
    const sheet = content.current!.closest<HTMLElement>('[role="dialog"]');
    if (!scroll || !words || !sheet) return;
    const covered = words.bottom + roomAboveSheet - (window.innerHeight - sheet.offsetHeight);
    if (covered > 0) scroll.animateTo(scroll.dy + covered);
  }, [state]);
  return <div ref={content}>{children}</div>;
}
