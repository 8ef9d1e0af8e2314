/*
 * Draws the form in which an option is renamed, recoloured or deleted. It stores nothing itself:
 * the text field and the rows call useOptionEdits, which puts the changes together and passes them
 * to the owner's callbacks. The option comes back in through the props, and the mark on the chosen
 * colour follows from there, not from the tap.
 */
import { longestShortText } from '~/base/short_text.ts';
import type { TextPlace } from '~/bridge/unsaved/stored_texts.ts';
import type { SaveDraft } from '~/ui_kit/draft_text_field/draft.ts';
import { DraftTextField } from '~/ui_kit/draft_text_field/draft_text_field.tsx';
import { ChoiceGroup } from '~/ui_kit/option_tile/choice_group.tsx';
import { selectOptionColors, selectOptionTintColor } from '~/ui_kit/pickers/select_option_color_grid.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { MenuRow } from '~/ui_kit/wide/menu_row.tsx';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';
import { useOptionEdits } from '../use_option_edits.ts';
import css from './select_option_panel.module.css';

interface SelectOptionPanelProps {
  /** As it is at present. */
  readonly option: SelectOptionPB;
  /** Where its name is stored; null while nothing of it is. */
  readonly place: TextPlace | null;
  /** Gets the whole option with each change. */
  readonly onUpdated: (option: SelectOptionPB) => ReturnType<SaveDraft>;
  /**
   * Called only after a stored option's deletion has been confirmed, or at once for one that isn't
   * stored.
   */
  readonly onDeleted: () => void;
}

/** An option's name and colour, and the way to delete it: what a popover beside the option holds. */
export function SelectOptionPanel({ option, place, ...owner }: SelectOptionPanelProps) {
  // Having a place is what makes the option count as stored, so null here also skips the question
  // before deleting. Changes add up: if "Done" is renamed to "Ready" and then made green, the
  // second update carries the new name as well, even if the option prop still says "Done".
  const { rename, recolor, remove } = useOptionEdits(option, { ...owner, isStored: place !== null });
  const colors = t('grid.selectOption.colorPanelTitle');
  return (
    <div className={css.panel}>
      <DraftTextField
        className={css.name}
        aria-label={t('grid.field.name')}
        autoFocus
        text={option.name}
        place={place}
        maxLength={longestShortText}
        onSave={rename}
      />
      <MenuRow icon="16x/delete" title={t('grid.selectOption.deleteTag')} onTap={() => void remove()} />
      <hr />
      <h3>{colors}</h3>
      <ChoiceGroup label={colors}>
        {selectOptionColors.map(([color, name]) => (
          <MenuRow
            key={color}
            leading={
              <span data-sample className={css.color} style={{ background: selectOptionTintColor(color) }} />
            }
            title={t(name)}
            isChosen={color === option.color}
            onTap={() => recolor(color)}
          />
        ))}
      </ChoiceGroup>
    </div>
  );
}
