/*
 * Lists the toolbar's buttons as plain data: an icon, a label, and what to do with or ask of the
 * editor state. The style, color and text style items are defined once and shared by two lists,
 * one for words selected with a mouse and one for the phone's keyboard. Nothing is drawn here;
 * whoever shows a list calls the functions with the current state.
 */
import { canHaveLooks, isStyleOn, type TextStyle, toggleAttribute } from '~/editor/commands/text_formats.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { redoCommand, undoCommand } from '~/editor/core/undo_commands.ts';
import { selectionExtraInfo } from '~/editor/services/selection/selection_extra_info.ts';
import type { IconName } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { showAddBlockSheet } from './add_block_sheet.tsx';
import { blocksOfferedIn } from './block_choices.ts';
import { canHaveColor, showColors } from './color_sheet.tsx';
import { canHaveLink, editLink } from './link_sheet.tsx';
import type { MobileToolbarItem } from './mobile_toolbar_item.ts';
import { TextDecorationMenu } from './text_decoration_menu.tsx';

/** The toolbar is at hand: what it does needs no second one beside the text. */
const withoutFloatingToolbar = { [selectionExtraInfo.disableFloatingToolbar]: true };

/**
 * Makes the item for one text style, so that its tap and its pressed look refer to the same style.
 * The letter isn't bound to a key here: ToolbarItemList only announces it as a shortcut, "B"
 * becoming Control+B, or Meta+B on Apple devices.
 */
const styleItem = (
  style: TextStyle,
  letter: string,
  icon: IconName,
  label: () => string,
): MobileToolbarItem => ({
  icon,
  label,
  letter,
  onTap: (state) => toggleAttribute(state, style, { selectionExtraInfo: withoutFloatingToolbar }),
  isSelected: (state) => isStyleOn(state, style),
  isEnabled: canHaveLooks,
});

/** Opens in the keyboard's place, or at the lower edge of a wide window. */
const textStyle: MobileToolbarItem = {
  icon: '16x/m_toolbar_aa',
  iconSize: 25,
  label: () => t('editor.textStyle'),
  menu: TextDecorationMenu,
};
const styles = [
  styleItem('bold', 'B', '16x/m_toolbar_bold', () => t('editor.bold')),
  styleItem('italic', 'I', '16x/m_toolbar_italic', () => t('editor.italic')),
  styleItem('underline', 'U', '16x/m_toolbar_underline', () => t('editor.underline')),
];
/**
 * Like the add button below, it starts something that returns a promise, and "void" marks that
 * nobody waits for it.
 */
const colors: MobileToolbarItem = {
  icon: '16x/m_toolbar_color',
  label: () => t('grid.selectOption.colorPanelTitle'),
  onTap: (state) => void showColors(state),
  isEnabled: canHaveColor,
};
/**
 * Only in the list for selected words. On the phone's toolbar the link is reached through the text
 * style menu, which has its own entry for it.
 */
const link: MobileToolbarItem = {
  icon: '16x/m_aa_link',
  label: () => t('editor.link'),
  onTap: editLink,
  isEnabled: canHaveLink,
};

/** What one needs beside words that a mouse has selected: copying and cutting have keys. */
export const selectionItems: readonly MobileToolbarItem[] = [textStyle, ...styles, link, colors];

/** The buttons on the phone's keyboard, in their order. */
export const toolbarItems: readonly MobileToolbarItem[] = [
  {
    icon: '16x/m_toolbar_undo',
    label: () => t('editor.undo'),
    letter: 'Z',
    onTap: undoCommand.handler,
    // Asks the stack itself, so the button turns off with the last step undone. After one typed
    // change and one undo, the undo stack is empty again.
    isEnabled: ({ undoManager }) => undoManager.undoStack.length > 0,
  },
  {
    icon: '16x/m_toolbar_redo',
    label: () => t('editor.redo'),
    letter: 'Y',
    onTap: redoCommand.handler,
    // The counterpart for redo, which has something to do only after an undo.
    isEnabled: ({ undoManager }) => undoManager.redoStack.length > 0,
  },
  {
    icon: '16x/m_toolbar_add',
    label: () => t('button.add'),
    onTap: (state) => void showAddBlockSheet(state),
  },
  ...blocksOfferedIn('toolbar').map(({ turn, icon, ...button }) => ({
    ...button,
    icon: icon!,
    // Wrapped so that the block's action gets the state and nothing else. The text style menu
    // calls the same kind of action with extra info for the selection; here that is left out.
    onTap: (state: EditorState) => turn(state),
  })),
  textStyle,
  ...styles,
  colors,
];
