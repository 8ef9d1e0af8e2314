import {
  indentCommand,
  indentedPath,
  outdentCommand,
  outdentedPath,
} from '~/editor/commands/nesting_commands.ts';
import { isStyleOn, type TextStyle, toggleAttribute } from '~/editor/commands/text_formats.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { selectionExtraInfo } from '~/editor/services/selection/selection_extra_info.ts';
import { MobileToolbarMenuButton } from '~/ui_kit/elements/toolbar_menu_button.tsx';
import type { IconName } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { type BlockButton, blocksOfferedIn } from './block_choices.ts';
import type { ToolbarMenuProps } from './mobile_toolbar_item.ts';
import css from './text_decoration_menu.module.css';
import { useEditorFact } from './use_editor_fact.ts';

interface Choice {
  readonly label: () => string;
  /** Without one the label itself is shown. */
  readonly icon?: IconName;
  readonly isSelected?: (state: EditorState) => boolean;
  readonly isEnabled?: (state: EditorState) => boolean;
  readonly onTap: (props: ToolbarMenuProps) => void;
}

/** The menu stays open while people try out looks, so the keyboard must not come back for them. */
const extraInfo = {
  [selectionExtraInfo.doNotAttachTextService]: true,
  [selectionExtraInfo.disableFloatingToolbar]: true,
};

const block = ({ turn, ...button }: BlockButton): Choice => ({
  ...button,
  onTap: ({ editorState }) => turn(editorState, extraInfo),
});

const style = (name: TextStyle, label: () => string, icon: IconName): Choice => ({
  label,
  icon,
  isSelected: (state) => isStyleOn(state, name),
  onTap: ({ editorState }) => toggleAttribute(editorState, name, { selectionExtraInfo: extraInfo }),
});

const nesting = (
  command: typeof indentCommand,
  pathOf: typeof indentedPath,
  label: () => string,
  icon: IconName,
): Choice => ({
  label,
  icon,
  isEnabled: (state) => pathOf(state) !== null,
  onTap: ({ editorState, service }) => {
    service.closeItemMenu();
    command.execute(editorState);
  },
});

const kinds = blocksOfferedIn('kinds').map(block);

/** Each is drawn as one bar. */
const bars = [
  [
    style('bold', () => t('editor.bold'), '16x/m_aa_bold'),
    style('italic', () => t('editor.italic'), '16x/m_aa_italic'),
    style('underline', () => t('editor.underline'), '16x/m_aa_underline'),
    style('strikethrough', () => t('editor.strikethrough'), '16x/m_aa_strike'),
  ],
  [...blocksOfferedIn('lists'), ...blocksOfferedIn('others')].map(block),
  [
    nesting(outdentCommand, outdentedPath, () => t('editor.outdent'), '16x/m_aa_outdent'),
    nesting(indentCommand, indentedPath, () => t('editor.indent'), '16x/m_aa_indent'),
  ],
];

/** The "Aa" menu: what the text can be, and how it can look. */
export const TextDecorationMenu = (props: ToolbarMenuProps) => (
  <div className={css.menu}>
    <div className={css.kinds}>
      {kinds.map((choice) => (
        <ChoiceButton key={choice.label()} {...props} choice={choice} />
      ))}
    </div>
    {bars.map((bar) => (
      <div key={bar[0]!.label()} className={css.bar}>
        {bar.map((choice, index) => (
          <ChoiceButton
            key={choice.label()}
            {...props}
            choice={choice}
            isFirst={index === 0}
            isLast={index === bar.length - 1}
          />
        ))}
      </div>
    ))}
  </div>
);

interface ChoiceButtonProps extends ToolbarMenuProps {
  choice: Choice;
  isFirst?: boolean;
  isLast?: boolean;
}

function ChoiceButton({ choice, isFirst = true, isLast = true, ...menu }: ChoiceButtonProps) {
  const { editorState: state } = menu;
  const { label, icon, isSelected, isEnabled, onTap } = choice;
  const isOn = useEditorFact(state, (now) => isSelected?.(now) ?? false);
  const isPossible = useEditorFact(state, (now) => isEnabled?.(now) ?? true);
  return (
    <MobileToolbarMenuButton
      size={[76, 52]}
      label={label()}
      icon={icon}
      text={icon ? undefined : label()}
      isSelected={isSelected && isOn}
      iconState={isPossible ? undefined : false}
      corners={[
        ...(isFirst ? (['topLeft', 'bottomLeft'] as const) : []),
        ...(isLast ? (['topRight', 'bottomRight'] as const) : []),
      ]}
      onTap={() => onTap(menu)}
    />
  );
}
