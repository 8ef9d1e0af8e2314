import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { useStore } from '~/base/react.ts';
import { SettableState } from '~/base/store.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import type { Selection } from '~/editor/core/selection.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import { selectionExtraInfo } from '~/editor/services/selection/selection_extra_info.ts';
import { useKeyboardInset } from '~/ui_kit/sheet/keyboard_inset.ts';
import { openSheet, type SheetOptions } from '~/ui_kit/sheet/open_sheet.tsx';
import { useIsOnTop } from '~/ui_kit/stack/use_page.ts';

/** Goes with each change that a sheet makes to the selected text: keyboard and toolbars stay away. */
export const whileSheetIsOpen = {
  [selectionExtraInfo.disableMobileToolbar]: true,
  [selectionExtraInfo.disableFloatingToolbar]: true,
  [selectionExtraInfo.doNotAttachTextService]: true,
};

interface RoomOptions {
  /** The block that something is done to. It stays in sight: the caret may be far away from it. */
  readonly block?: Node;
  /** The words that something is done to, where they aren't selected yet. */
  readonly selection?: Selection | undefined;
  readonly extraInfo?: Readonly<Record<string, unknown>>;
}

/**
 * Puts keyboard and toolbars away while something else has the focus. Returns a function that brings them back,
 * together with the selection, if there was one.
 */
export function makeRoom(
  state: EditorState,
  { block, selection, extraInfo = whileSheetIsOpen }: RoomOptions = {},
): () => void {
  const before = state.selection;
  const release = before && state.services.get(EditorServiceKeys.keyboardService)?.keepFocus();
  const keep = (node: Node | null | undefined) =>
    node && state.services.get(EditorServiceKeys.scrollService)?.keepInSight(node);
  const ofWords = selection && state.getNodeAtPath(selection.end.path);
  void state.updateSelectionWithReason(selection ?? before, { extraInfo });
  keep(block);
  return () => {
    const extraInfo = { [selectionExtraInfo.disableFloatingToolbar]: true };
    // What has been done meanwhile may have moved it.
    const after = selection ? before : (state.selection ?? before);
    void state.updateSelectionWithReason(after, { extraInfo });
    keep(block ?? ofWords);
    release?.();
  };
}

/**
 * Notes how far the text is scrolled, before a sheet scrolls it to show what the sheet is for. Returns a function that
 * scrolls back, so that a second tap finds the same thing there as the first.
 */
export function keepTextsPlace(state: EditorState): () => void {
  const scroll = state.services.get(EditorServiceKeys.scrollService);
  const place = scroll?.dy;
  return () => {
    if (place === undefined || scroll!.dy === place) return;
    scroll!.jumpTo(place);
    // The caret may have moved meanwhile.
    scroll!.revealSelection();
  };
}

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
  { selection, ...options }: TextSheetOptions,
): Promise<T | undefined> {
  const goBack = keepTextsPlace(state);
  const comeBack = makeRoom(state, { selection });
  const answer = await openSheet<T>((close) => <AboveTheText>{draw(close)}</AboveTheText>, {
    withDragHandle: true,
    ...options,
  });
  comeBack();
  goBack();
  return answer;
}

/** A sheet that belongs to the toolbar: it looks like its menu, and lets people watch what changes above it. */
export const toolbarSheet = {
  withHeader: true,
  backgroundColor: 'var(--toolbar-6)',
  backdropColor: 'transparent',
} satisfies SheetOptions;

/** How much of the page's lower end the open sheet covers. The text ends above it, so that it can scroll there. */
const covered = new SettableState(0);
/** The sheet that covers it. One can open while the one before is still on its way out. */
let covering: HTMLElement | undefined;

/** Stands in the toolbar's place while a sheet lies over it, or a keyboard for a field among the blocks. */
export function RoomForSheet() {
  const sheet = useStore(covered);
  const keyboard = useKeyboardInset();
  const height = Math.max(sheet, useIsOnTop() ? keyboard : 0);
  const blockSize = height && `calc(${height}px + env(safe-area-inset-bottom, 0px))`;
  const isUnderSheet = sheet > 0 || undefined;
  return (
    <div
      data-under-sheet={isUnderSheet}
      data-in-keyboards-place={isUnderSheet}
      style={{ flex: 'none', blockSize }}
    />
  );
}

/** Holds what a sheet shows that belongs to the text: the text ends above it. */
export function AboveTheText({ children }: { children: ReactNode }) {
  const content = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const sheet = content.current!.closest<HTMLElement>('[role="dialog"]')!;
    // Without the room below its content, which the page leaves free, too.
    covering = sheet;
    const measure = () => {
      if (covering !== sheet) return;
      covered.state = sheet.clientHeight - Number.parseFloat(getComputedStyle(sheet).paddingBlockEnd);
    };
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(sheet);
    return () => {
      observer.disconnect();
      if (covering === sheet) covered.state = 0;
    };
  }, []);
  return (
    <div ref={content} data-above-text>
      {children}
    </div>
  );
}
