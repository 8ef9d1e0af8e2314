import { useLayoutEffect, useRef } from 'react';
import {
  copyCommand,
  cutCommand,
  pasteCommand,
  selectAllCommand,
} from '~/editor/commands/clipboard_commands.ts';
import { isCollapsed } from '~/editor/core/selection.ts';
import { useEditorState } from '~/editor/services/editor_context.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import type { FloatingToolbarBuilder } from '~/editor/services/view/floating_toolbar.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './selection_toolbar.module.css';

const forRange = [
  ['editor.copy', copyCommand],
  ['editor.cut', cutCommand],
] as const;
const always = [
  ['editor.paste', pasteCommand],
  ['editor.selectAll', selectAllCommand],
] as const;

export const drawSelectionToolbar: FloatingToolbarBuilder = (toolbar) => <SelectionToolbar {...toolbar} />;

/** What phones offer beside selected text. */
function SelectionToolbar({ anchor, hide }: Parameters<FloatingToolbarBuilder>[0]) {
  const state = useEditorState();
  const toolbar = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const { offsetWidth: width, offsetHeight: height, parentElement, style } = toolbar.current!;
    const text = parentElement!.getBoundingClientRect();
    const sight = state.services.get(EditorServiceKeys.scrollService)!.visiblePart;
    const left = anchor.left + (anchor.width - width) / 2;
    const above = anchor.top - height - 8;
    // Below the line it keeps clear of the handles.
    const top = above > sight.top ? above : Math.min(anchor.bottom + 24, sight.bottom - height - 8);
    style.translate = `${Math.max(text.left + 8, Math.min(left, text.right - width - 8))}px ${top}px`;
  });
  const actions = state.selection && isCollapsed(state.selection) ? always : [...forRange, ...always];
  return (
    <div ref={toolbar} className={css.toolbar}>
      {actions.map(([label, command]) => (
        <TapArea
          key={label}
          className={css.button}
          onTap={() => {
            hide();
            command.execute(state);
          }}
        >
          <StyledText fontWeight={500}>{t(label)}</StyledText>
        </TapArea>
      ))}
    </div>
  );
}
