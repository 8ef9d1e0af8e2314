/*
 * Draws the small toolbar that floats beside the selection, and places it. What it offers depends
 * on the selection and on how it was made: clipboard commands for touch and for a caret, the
 * styling items for a range selected with a mouse, and AI, formula and direction buttons where
 * they apply. After each render it measures itself and moves to a spot that stays within the text.
 * Every button calls `hide` first and then acts on the shared `EditorState`; styling items that
 * open a menu hand over to the phone toolbar's service.
 */
import { useLayoutEffect, useRef } from 'react';
import {
  copyCommand,
  cutCommand,
  pasteCommand,
  selectAllCommand,
} from '~/editor/commands/clipboard_commands.ts';
import { updateNodesInSelection } from '~/editor/commands/update_nodes.ts';
import { isCollapsed } from '~/editor/core/selection.ts';
import { isBackward } from '~/editor/core/selection_order.ts';
import { textDirectionItems } from '~/editor/services/blocks/text_direction_items.ts';
import { useEditorView } from '~/editor/services/editor_context.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import { selectionToCopy } from '~/editor/services/input/meant_selection.ts';
import type { FloatingToolbarBuilder } from '~/editor/services/view/floating_toolbar.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { isWide } from '~/ui_kit/wide/is_wide.ts';
import { askAI } from '../ai/ai_panels.tsx';
import { hasWritingAI } from '../ai/ai_servers.ts';
import { canBeFormula, makeFormula } from '../mentions/formula/inline_formula.ts';
import type { MobileToolbarItem } from './mobile_toolbar_item.ts';
import { mobileToolbarKey } from './mobile_toolbar_service.ts';
import css from './selection_toolbar.module.css';
import { selectionItems } from './toolbar_items.ts';
import { useEditorFact } from './use_editor_fact.ts';

/**
 * Offered only when `selectionToCopy` finds something; the two in `always` need no range.
 */
const forRange = [
  ['editor.copy', copyCommand],
  ['editor.cut', cutCommand],
] as const;
const always = [
  ['editor.paste', pasteCommand],
  ['editor.selectAll', selectAllCommand],
] as const;

/**
 * Wraps a component rather than being one, so that the hooks belong to `SelectionToolbar` and not
 * to whoever calls the builder.
 */
export const drawSelectionToolbar: FloatingToolbarBuilder = (toolbar) => <SelectionToolbar {...toolbar} />;

const directionLooks = {
  auto: { icon: '16x/text_direction_auto', label: 'editor.textDirectionAuto' },
  ltr: { icon: '16x/text_direction_ltr', label: 'editor.textDirectionLtr' },
  rtl: { icon: '16x/text_direction_rtl', label: 'editor.textDirectionRtl' },
} as const;

/** What phones offer beside selected text. Where the app runs to the left, words of both kinds stand side by side. */
function SelectionToolbar({ anchor, hide, stay }: Parameters<FloatingToolbarBuilder>[0]) {
  const { state, layoutDirection, selection: gestures } = useEditorView();
  const toolbar = useRef<HTMLDivElement>(null);
  // No selection counts as a caret, so whatever asks for `!isCaret` can rely on a range.
  const isCaret = !state.selection || isCollapsed(state.selection);
  // A range on a wide screen that no finger has touched. It swaps the clipboard commands for the
  // styling items.
  const isByMouse = isWide() && !gestures.isTouched && !isCaret;
  // Has no dependency list on purpose of measuring: the buttons change the width, so it runs after
  // every render, and before the browser paints, so that nobody sees the toolbar jump.
  useLayoutEffect(() => {
    const { offsetWidth: width, offsetHeight: height, parentElement, style } = toolbar.current!;
    const text = parentElement!.getBoundingClientRect();
    const sight = state.services.get(EditorServiceKeys.scrollService)!.visiblePart;
    // Centred on the anchor: one that starts at 100 and is 50 wide puts a toolbar of 200 at 25.
    const left = anchor.left + (anchor.width - width) / 2;
    // Leaves 8 pixels free: an anchor at 300 and a height of 44 give 248.
    const above = anchor.top - height - 8;
    // Below the line it keeps clear of the handles.
    const below = Math.min(anchor.bottom + 24, sight.bottom - height - 8);
    // It stands where the selection doesn't grow to.
    const growsUp = state.selection !== null && isBackward(state, state.selection);
    // Above is the first choice, if it fits below the upper edge of what is visible. With a mouse,
    // a selection that runs backward sends the toolbar below, even where there is room above.
    const top = above > sight.top && !(isByMouse && growsUp) ? above : below;
    // Kept 8 pixels inside the text on both sides. In a text from 0 to 390, a toolbar of 200
    // stands between 8 and 182. If it is wider than the text, the outer `Math.max` wins and its
    // left end stays in sight.
    style.translate = `${Math.max(text.left + 8, Math.min(left, text.right - width - 8))}px ${top}px`;
  });
  const actions = isByMouse ? [] : selectionToCopy(state) ? [...forRange, ...always] : always;
  // Empty unless the app runs from right to left and a range is selected; then each item decides
  // for itself.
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
      {isByMouse &&
        selectionItems.map((item) => <StyleButton key={item.icon} item={item} hide={hide} stay={stay} />)}
      {hasWritingAI && !isCaret && (
        <TapArea
          className={css.button}
          onTap={() => {
            hide();
            // Nobody waits for the answer here; the toolbar has already gone.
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

/** One of the toolbar's own buttons. */
function StyleButton({ item, hide, stay }: { item: MobileToolbarItem; hide: () => void; stay: () => void }) {
  const { icon, iconSize = 20, label, menu, onTap, isSelected, isEnabled } = item;
  const { state } = useEditorView();
  // An item without `isSelected` is never on, and `aria-pressed` is then left out altogether, so
  // it isn't announced as a switch.
  const isOn = useEditorFact(state, (now) => isSelected?.(now) ?? false);
  // An item that doesn't say is possible.
  const isPossible = useEditorFact(state, (now) => isEnabled?.(now) ?? true);
  return (
    <TapArea
      className={css.icon}
      label={label()}
      disabled={!isPossible}
      aria-pressed={isSelected && isOn}
      onTap={() => {
        hide();
        // The service is there only while the phone's toolbar is attached; without it, nothing
        // opens.
        if (menu) state.services.get(mobileToolbarKey)?.toggleMenu(item);
        onTap?.(state);
        // Comes last, after `hide` and the command, and only for items that can be on or off. The
        // others leave it at `hide`.
        if (isSelected) stay();
      }}
    >
      <SvgIcon icon={icon} size={iconSize} />
    </TapArea>
  );
}
