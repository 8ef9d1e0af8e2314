/*
 * Draws the menu of text looks from a table of choices built once when the module loads. A choice
 * bundles its label, icon, tap action and optional questions to the editor state; small factories
 * make the ones for blocks, styles, nesting and alignment. The menu lays them out in rows, and one
 * button component turns each choice into a toolbar button that follows the state, wrapped in a
 * popup when the choice has more to offer. Taps get the menu's own props, so an action can reach
 * both the editor and the toolbar service.
 */
import { type Alignment, alignmentOf } from '~/editor/commands/align_commands.ts';
import { canIndent, canOutdent, indentCommand, outdentCommand } from '~/editor/commands/nesting_commands.ts';
import { canHaveLooks, isStyleOn, type TextStyle, toggleAttribute } from '~/editor/commands/text_formats.ts';
import { updateNodesInSelection } from '~/editor/commands/update_nodes.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { selectionExtraInfo } from '~/editor/services/selection/selection_extra_info.ts';
import { MobileToolbarMenuButton } from '~/ui_kit/elements/toolbar_menu_button.tsx';
import type { IconName } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { type BlockButton, blocksOfferedIn } from './block_choices.ts';
import { canHaveColor, showColors } from './color_sheet.tsx';
import { FontButton } from './font_button.tsx';
import { canHaveLink, editLink } from './link_sheet.tsx';
import type { ToolbarMenuProps } from './mobile_toolbar_item.ts';
import { PopupChoiceButton } from './popup_choice_button.tsx';
import css from './text_decoration_menu.module.css';
import { useEditorFact } from './use_editor_fact.ts';

interface Choice {
  /**
   * A function, because the choices are made while the module loads, whereas the text is looked up
   * at each drawing. It also serves as the React key, so labels within one group must differ.
   */
  readonly label: () => string;
  /** Without one the label itself is shown. */
  readonly icon?: IconName;
  /**
   * Left out for actions that are neither on nor off. The button then receives undefined instead
   * of false.
   */
  readonly isSelected?: (state: EditorState) => boolean;
  /**
   * Left out where the choice is always possible; a missing answer counts as true.
   */
  readonly isEnabled?: (state: EditorState) => boolean;
  readonly onTap: (props: ToolbarMenuProps) => void;
  /** What the button offers besides while it is held. */
  readonly more?: readonly Choice[];
}

/** The menu stays open while people try out looks, so the keyboard must not come back for them. */
const extraInfo = {
  [selectionExtraInfo.doNotAttachTextService]: true,
  [selectionExtraInfo.disableFloatingToolbar]: true,
};

/**
 * Takes the block's action out and passes its remaining fields on as they are, so those have to
 * fit Choice. The action is called with the extra info that keeps the keyboard away.
 */
const block = ({ turn, ...button }: BlockButton): Choice => ({
  ...button,
  onTap: ({ editorState }) => turn(editorState, extraInfo),
});

const style = (name: TextStyle, label: () => string, icon: IconName): Choice => ({
  label,
  icon,
  isSelected: (state) => isStyleOn(state, name),
  isEnabled: canHaveLooks,
  onTap: ({ editorState }) => toggleAttribute(editorState, name, { selectionExtraInfo: extraInfo }),
});

/**
 * The question and the command come as a pair: canIndent belongs with indentCommand, canOutdent
 * with outdentCommand. Mixing them up would still compile if their types agree, but would grey out
 * the wrong button.
 */
const nesting = (
  command: typeof indentCommand,
  isEnabled: typeof canIndent,
  label: () => string,
  icon: IconName,
): Choice => ({
  label,
  icon,
  isEnabled,
  // The command runs inside the service's moveBlocks instead of directly, unlike the other
  // choices, which act on the editor state alone.
  onTap: ({ editorState, service }) => service.moveBlocks(() => command.execute(editorState)),
});

/**
 * A tap edits the link, while holding the button offers inline code, which has no button of its
 * own in this menu.
 */
const link: Choice = {
  label: () => t('editor.link'),
  icon: '16x/m_aa_link',
  isEnabled: canHaveLink,
  onTap: ({ editorState }) => editLink(editorState),
  more: [style('code', () => t('editor.code'), '16x/m_aa_code')],
};

const color: Choice = {
  label: () => t('editor.textColor'),
  icon: '16x/m_aa_color',
  isEnabled: canHaveColor,
  onTap: ({ editorState }) => void showColors(editorState),
};

/**
 * Has no isSelected: which alignment is in force shows in the button that AlignButton draws.
 */
const alignTo = (align: Alignment, label: () => string, icon: IconName): Choice => ({
  label,
  icon,
  onTap: ({ editorState }) => updateNodesInSelection(editorState, { align }, extraInfo),
});

/**
 * These three are named constants because they are used twice: as the next step of a tap, and as
 * the list shown while the button is held.
 */
const left = alignTo('left', () => t('editor.alignLeft'), '16x/m_aa_align_left');
const center = alignTo('center', () => t('editor.alignCenter'), '16x/m_aa_align_center');
const right = alignTo('right', () => t('editor.alignRight'), '16x/m_aa_align_right');

/** What a tap on the alignment makes of each. */
const nextAlignment = { left: center, center: right, right: left };

const kinds = blocksOfferedIn('kinds').map(block);
const styles = [
  style('bold', () => t('editor.bold'), '16x/m_aa_bold'),
  style('italic', () => t('editor.italic'), '16x/m_aa_italic'),
  style('underline', () => t('editor.underline'), '16x/m_aa_underline'),
  style('strikethrough', () => t('editor.strikethrough'), '16x/m_aa_strike'),
];
/**
 * Two groups of blocks and the link share one bar, so only the very first and very last of them
 * count as its ends.
 */
const lists = [...[...blocksOfferedIn('lists'), ...blocksOfferedIn('others')].map(block), link];
const levels = [
  nesting(outdentCommand, canOutdent, () => t('editor.outdent'), '16x/m_aa_outdent'),
  nesting(indentCommand, canIndent, () => t('editor.indent'), '16x/m_aa_indent'),
];

/** The "Aa" menu: what the text can be, and how it can look. */
export const TextDecorationMenu = (props: ToolbarMenuProps) => (
  <div className={css.menu}>
    <div className={css.kinds}>
      {kinds.map((choice) => (
        <ChoiceButton key={choice.label()} {...props} choice={choice} />
      ))}
    </div>
    <div className={css.row}>
      <Bar {...props} choices={styles} />
      <div className={css.side}>
        <ChoiceButton {...props} choice={color} />
      </div>
    </div>
    <div className={css.row}>
      <Bar {...props} choices={lists} />
      <div className={css.side}>
        <AlignButton {...props} />
      </div>
    </div>
    <div className={css.row}>
      <div className={css.font}>
        <FontButton editorState={props.editorState} />
      </div>
      <Bar {...props} choices={levels} />
    </div>
  </div>
);

/** Several buttons, drawn as one. */
const Bar = ({ choices, ...props }: ToolbarMenuProps & { choices: readonly Choice[] }) => (
  <div className={css.bar}>
    {choices.map((choice, index) => (
      <ChoiceButton
        key={choice.label()}
        {...props}
        choice={choice}
        isFirst={index === 0}
        isLast={index === choices.length - 1}
      />
    ))}
  </div>
);

/**
 * One button stands for three alignments. It shows the next one, not the current one: on
 * left-aligned text it has the label and icon of center, and a tap centres the text. The attribute
 * change then makes the hook read again, and the button moves on to right.
 */
function AlignButton(menu: ToolbarMenuProps) {
  const alignment = useEditorFact(menu.editorState, alignmentOf);
  // Spreading makes a new object, so the shared constants stay without a "more" list. If center
  // itself carried one, it would also carry it into the held choices.
  return <ChoiceButton {...menu} choice={{ ...nextAlignment[alignment], more: [left, center, right] }} />;
}

interface ChoiceButtonProps extends ToolbarMenuProps {
  choice: Choice;
  isFirst?: boolean;
  isLast?: boolean;
}

/**
 * Draws any choice, alone or in a bar. Both ends default to true, so a lone button names all four
 * corners. In the bar of four styles, bold gets the two left corners, strikethrough the two right
 * ones, and the two between get none.
 */
function ChoiceButton({ choice, isFirst = true, isLast = true, ...menu }: ChoiceButtonProps) {
  const { editorState: state } = menu;
  const { label, icon, isSelected, isEnabled, onTap, more } = choice;
  // Both hooks run even when the choice lacks the question, since React needs the same hooks in
  // the same order at each drawing. The fallbacks are "not on" and "possible".
  const isOn = useEditorFact(state, (now) => isSelected?.(now) ?? false);
  const isPossible = useEditorFact(state, (now) => isEnabled?.(now) ?? true);
  const button = (
    <MobileToolbarMenuButton
      size={[76, 52]}
      label={label()}
      icon={icon}
      text={icon ? undefined : label()}
      isSelected={isSelected && isOn}
      iconState={isPossible ? undefined : false}
      showDownArrow={more !== undefined}
      corners={[
        ...(isFirst ? (['topLeft', 'bottomLeft'] as const) : []),
        ...(isLast ? (['topRight', 'bottomRight'] as const) : []),
      ]}
      onTap={() => onTap(menu)}
    />
  );
  // From here on the choice has a held list. The popup reports an index into its choices, which
  // are mapped one to one from "more", so filtering or sorting only one of the two would run the
  // wrong action. Held choices are shown by icon, so each needs one.
  if (!more) return button;
  return (
    <PopupChoiceButton
      choices={more.map((held) => ({ icon: held.icon!, label: held.label() }))}
      onSelected={(index) => more[index]!.onTap(menu)}
    >
      {button}
    </PopupChoiceButton>
  );
}
