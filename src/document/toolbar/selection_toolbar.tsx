import { useLayoutEffect, useRef } from 'react';
import {
  copyCommand,
  cutCommand,
  pasteCommand,
  selectAllCommand,
} from '~/editor/commands/clipboard_commands.ts';
import { updateNodesInSelection } from '~/editor/commands/update_nodes.ts';
import { isCollapsed } from '~/editor/core/selection.ts';
import { textDirectionItems } from '~/editor/services/blocks/text_direction_items.ts';
import { useEditorView } from '~/editor/services/editor_context.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import type { FloatingToolbarBuilder } from '~/editor/services/view/floating_toolbar.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { askAI } from '../ai/ai_panels.tsx';
import { hasWritingAI } from '../ai/ai_servers.ts';
import { canBeFormula, makeFormula } from '../mentions/formula/inline_formula.ts';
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

const directionLooks = {
  auto: { icon: '16x/text_direction_auto', label: 'editor.textDirectionAuto' },
  ltr: { icon: '16x/text_direction_ltr', label: 'editor.textDirectionLtr' },
  rtl: { icon: '16x/text_direction_rtl', label: 'editor.textDirectionRtl' },
} as const;

/** What phones offer beside selected text. Where the app runs to the left, words of both kinds stand side by side. */
function SelectionToolbar({ anchor, hide }: Parameters<FloatingToolbarBuilder>[0]) {
  const { state, layoutDirection } = useEditorView();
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
  const isCaret = !state.selection || isCollapsed(state.selection);
  const actions = isCaret ? always : [...forRange, ...always];
  const directions = textDirectionItems.filter(
    ({ isActive }) => layoutDirection === 'rtl' && !isCaret && isActive(state),
  );
  return (
    <div ref={toolbar} data-surface className={css.toolbar}>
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
      {hasWritingAI && !isCaret && (
        <TapArea
          className={css.button}
          onTap={() => {
            hide();
            void askAI(state);
          }}
        >
          <StyledText fontWeight={500}>{t('document.ai.ask')}</StyledText>
        </TapArea>
      )}
      {canBeFormula(state) && (
        <TapArea
          className={css.button}
          label={t('document.plugins.mathEquation.name')}
          onTap={() => {
            hide();
            makeFormula(state);
          }}
        >
          <SvgIcon icon="16x/m_add_block_formula" size={20} />
        </TapArea>
      )}
      {directions.map(({ id, direction }) => (
        <TapArea
          key={id}
          className={css.button}
          label={t(directionLooks[direction].label)}
          onTap={() => {
            hide();
            updateNodesInSelection(state, { textDirection: direction });
          }}
        >
          <SvgIcon icon={directionLooks[direction].icon} size={20} />
        </TapArea>
      ))}
    </div>
  );
}
