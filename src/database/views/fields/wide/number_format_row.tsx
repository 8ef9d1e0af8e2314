/*
 * Shows the number format of a field and lets people search for another. The row names the format
 * that is set; its list keeps the searched text to itself, so typing there redraws the list alone.
 * A chosen format goes back through `onChanged` with no other value beside it.
 */
import { useState } from 'react';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { StyledTextField } from '~/ui_kit/elements/styled_text_field.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { MenuChoices } from '~/ui_kit/wide/menu_choices.tsx';
import { OpeningRow } from '~/ui_kit/wide/opening_row.tsx';
import { NumberFormatPB } from '~proto/type_option_pb.ts';
import { currencyDisplayName, findNumberFormats } from '../formats/number_formats.ts';
import { SpacedDivider } from '../spaced_divider.tsx';
import css from './field_editor.module.css';
import type { TypeRowsProps } from './type_rows.tsx';

export function NumberFormatRow({ values, onChanged }: TypeRowsProps) {
  // A field whose values name no format counts as a plain number.
  const { numberFormat = NumberFormatPB.Num } = values;
  const title = t('grid.field.numberFormat');
  const chosen = currencyDisplayName(numberFormat);
  // The caption stands outside the row, so the row's accessible name repeats it: "Number format,
  // Euro" instead of a mere "Euro".
  return (
    <>
      <div className={css.caption}>{title}</div>
      <OpeningRow title={chosen} name={`${title}, ${chosen}`} label={title} width={180} maxHeight={440}>
        <NumberFormatList
          chosen={numberFormat}
          onChosen={(numberFormat) => void onChanged({ numberFormat })}
        />
      </OpeningRow>
    </>
  );
}

interface NumberFormatListProps {
  readonly chosen: NumberFormatPB;
  readonly onChosen: (format: NumberFormatPB) => void;
}

/**
 * `choice` is handed on whole to the list, whose props have the same names.
 */
function NumberFormatList(choice: NumberFormatListProps) {
  const [searched, setSearched] = useState('');
  const found = findNumberFormats(searched);
  // The element with the role "status" is there even while it is empty. Screen readers announce a
  // text that appears in such an element, but may miss one that arrives together with it.
  return (
    <>
      <div className={css.search}>
        <StyledTextField
          autoFocus
          hintText={t('search.label')}
          onChanged={setSearched}
          height={28}
          style={{ fontSize: 13 }}
        />
        <SpacedDivider space={0} />
      </div>
      <MenuChoices
        {...choice}
        label={t('grid.field.numberFormat')}
        choices={found.map((value) => ({ value, title: currencyDisplayName(value) }))}
      />
      <div role="status">
        {found.length === 0 && (
          <StyledText className={css.nothing} fontSize={13} color="var(--text-2)">
            {t('inlineActions.noResults')}
          </StyledText>
        )}
      </div>
    </>
  );
}
