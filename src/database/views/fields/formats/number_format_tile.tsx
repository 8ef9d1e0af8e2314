/*
 * Draws the tile that shows a field's number format, and the sheet with a search in which another
 * is chosen. A tap in the list closes the sheet with the chosen format, which choose awaits and
 * hands to onChanged. The text searched for lives in the list, so each opening starts with the
 * full list.
 */
import { useState } from 'react';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { ChoiceGroup } from '~/ui_kit/option_tile/choice_group.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { OpeningTile } from '~/ui_kit/option_tile/opening_tile.tsx';
import { MobileSearchField } from '~/ui_kit/pickers/mobile_search_field.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { NumberFormatPB } from '~proto/type_option_pb.ts';
import css from '../fields.module.css';
import type { TypeSectionsProps } from '../type_sections.tsx';
import { currencyDisplayName, currencySymbol, findNumberFormats } from './number_formats.ts';

export function NumberFormatTile({ values, onChanged }: TypeSectionsProps) {
  // A field without a stored format is shown as a plain number. This default is for display and is
  // not saved by itself.
  const { numberFormat = NumberFormatPB.Num } = values;
  const choose = async () => {
    // The sheet's close function is passed as onChosen, so the tapped format becomes the result of
    // this promise.
    const chosen = await openSheet<NumberFormatPB>(
      (close) => <NumberFormatList selected={numberFormat} onChosen={close} />,
      {
        title: t('grid.field.numberFormat'),
        withDragHandle: true,
        backgroundColor: 'var(--raised)',
        draggable: true,
        startFraction: 0.5,
        maxFraction: 1,
      },
    );
    // Undefined means that nothing was chosen, and the field stays as it is. The test is not for
    // truthiness, as a format is a number and 0 would be lost.
    if (chosen !== undefined) void onChanged({ numberFormat: chosen });
  };
  return (
    <OpeningTile
      title={t('grid.field.numberFormat')}
      value={currencyDisplayName(numberFormat)}
      onTap={() => void choose()}
    />
  );
}

interface NumberFormatListProps {
  readonly selected: NumberFormatPB;
  readonly onChosen: (format: NumberFormatPB) => void;
}

function NumberFormatList({ selected, onChosen }: NumberFormatListProps) {
  const [searched, setSearched] = useState('');
  // Worked out anew on each render, so the list follows the typing and no second state has to be
  // kept in step.
  const found = findNumberFormats(searched);
  // The status element stays in place even when it is empty, since screen readers announce
  // reliably only what changes inside a live region that is already there.
  return (
    <>
      <div className={css.search}>
        <MobileSearchField onChanged={setSearched} />
      </div>
      <ChoiceGroup label={t('grid.field.numberFormat')}>
        {found.map((format) => (
          <NuvexOptionTile.Checkbox
            key={format}
            title={currencyDisplayName(format)}
            showTopBorder={false}
            isSelected={format === selected}
            onTap={() => onChosen(format)}
            content={
              <span className={css.format} data-selected={format === selected || undefined}>
                {currencyDisplayName(format)}
                <StyledText className={css.symbol} fontSize={16} color="var(--text-2)">
                  {currencySymbol(format)}
                </StyledText>
              </span>
            }
          />
        ))}
      </ChoiceGroup>
      <div role="status">
        {found.length === 0 && (
          <StyledText className={css.nothing} color="var(--text-2)">
            {t('inlineActions.noResults')}
          </StyledText>
        )}
      </div>
    </>
  );
}
