/*
 * Opens a sheet in which a cell's options are searched, chosen and created. The search text and
 * the choosing live in useOptionChoice; the editor here hands its results to the search field and
 * the rows. Choosing goes back through toggle or submit, and a row's second button leads on to the
 * option's own sheet. Unfinished search text is held under a place made from the cell's ids, so
 * that a later opening of the same cell can pick it up.
 */
import { useEffectEvent, useLayoutEffect } from 'react';
import { keptWords, takeBackRefused } from '~/ui_kit/draft_text_field/draft.ts';
import { useHeldText } from '~/ui_kit/draft_text_field/use_held_text.ts';
import { MobileSearchField } from '~/ui_kit/pickers/mobile_search_field.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { CellProps } from '../cell_kind.ts';
import sheetCss from '../editor_sheet.module.css';
import { editorSheet } from '../editor_sheet.ts';
import { idsOf } from '../ids_of_cell.ts';
import { openOptionSheet } from './mobile_option_edit_page.tsx';
import { MobileCreateOptionRow, MobileOptionRow } from './mobile_option_row.tsx';
import css from './mobile_select_option_editor.module.css';
import { useOptionChoice } from './use_option_choice.ts';

interface MobileSelectOptionEditorProps {
  readonly cell: CellProps;
  readonly title: string;
  readonly close: () => void;
}

/** Chooses a cell's options, finds them by name and makes new ones. A single choice ends with the first tap. */
function MobileSelectOptionEditor({ cell, title, close }: MobileSelectOptionEditorProps) {
  const isSingle = cell.field.field.fieldType === FieldType.SingleSelect;
  // Only a single choice passes close on. It then runs right after an existing option is tapped,
  // but for a new one only after createOption has succeeded, so a refused name leaves the sheet
  // open with the name back in the field.
  const choice = useOptionChoice(cell, isSingle ? close : undefined);
  const { search, setSearch, submit, paste, toggle, isChosen, found, newName } = choice;
  useKeptSearch(cell, search, setSearch);
  return (
    <div className={sheetCss.body}>
      <div className={css.search}>
        <MobileSearchField
          text={search}
          hintText={t('grid.selectOption.searchOrCreateOption')}
          onChanged={setSearch}
          onSubmitted={submit}
          onPaste={paste}
        />
      </div>
      <div className={css.options}>
        {newName && <MobileCreateOptionRow name={newName} onTap={submit} />}
        {found.map((option) => (
          <MobileOptionRow
            key={option.id}
            option={option}
            isSingle={isSingle}
            isChosen={isChosen(option)}
            onTap={() => toggle(option)}
            onMore={() => void openOptionSheet({ cell, option, title })}
          />
        ))}
      </div>
    </div>
  );
}

/** A phone may throw the page away in the midst of a name. Whoever opens the cell's options then goes on with it. */
function useKeptSearch(cell: CellProps, search: string, setSearch: (search: string) => void): void {
  const place = { kind: 'optionSearch', ...idsOf(cell) } as const;
  // As an effect event it can use the current place and setSearch without being a dependency of
  // the effect below. The words go into the field only if some were left and takeBackRefused
  // yields them.
  const begin = useEffectEvent(() => {
    const left = keptWords(place)?.left;
    if (left && takeBackRefused(place)) setSearch(left);
  });
  // The empty list makes this run once per opening. A layout effect sets the search before the
  // browser paints, so the field doesn't first appear empty.
  useLayoutEffect(() => begin(), []);
  useHeldText(place, '', search);
}

/**
 * The field type is read when the sheet is opened and picks the title, which the option sheets
 * opened from the rows get as well.
 */
export function openSelectOptionSheet(cell: CellProps): Promise<void> {
  const isSingle = cell.field.field.fieldType === FieldType.SingleSelect;
  const title = t(isSingle ? 'grid.field.singleSelectFieldName' : 'grid.field.multiSelectFieldName');
  return openSheet(
    (close) => <MobileSelectOptionEditor cell={cell} title={title} close={close} />,
    editorSheet(title, cell),
  );
}
