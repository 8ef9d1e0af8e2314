/*
 * Holds one option that isn't saved yet, with its id and colour, while its name is typed. Saving
 * gives it the typed name and hands it on; submitting puts the next option in its place.
 */
import { useState } from 'react';
import { longestShortText } from '~/base/short_text.ts';
import { DraftTextField } from '~/ui_kit/draft_text_field/draft_text_field.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { findNamed } from '../../../cells/select_option/find_options.ts';
import { newOption } from '../new_option.ts';
import css from './field_editor.module.css';
import type { TypeRowsProps } from './type_rows.tsx';

interface NewOptionFieldProps extends TypeRowsProps {
  readonly onLeft: () => void;
}

/** Makes an option of each name that is typed, until the field is left. */
export function NewOptionField({ values, place, onChanged, onLeft }: NewOptionFieldProps) {
  // Passed as a function, so that an option is made for the first drawing only.
  const [option, setOption] = useState(newOption);
  // The id is also the key of the text field: a new option brings a new, empty field that takes
  // the focus again.
  const { id: optionId, color } = option;
  const add = (typed: string) => {
    const name = typed.trim();
    // A name of blanks is trimmed to nothing and adds no option, just like one that is already
    // taken.
    const isNew = name && findNamed(values.selectOption ?? [], name).length === 0;
    return isNew ? onChanged({ selectOption: [{ ...option, name }] }) : undefined;
  };
  return (
    <DraftTextField
      key={optionId}
      className={css.newOption}
      aria-label={t('grid.field.typeANewOption')}
      placeholder={t('grid.field.typeANewOption')}
      autoFocus
      text=""
      place={{ kind: 'optionName', ...place, optionId, color }}
      maxLength={longestShortText}
      savesInPauses={false}
      onSave={add}
      onSubmitted={() => setOption(newOption())}
      onBlur={onLeft}
    />
  );
}
