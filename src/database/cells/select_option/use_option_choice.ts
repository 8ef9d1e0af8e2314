import { type ClipboardEvent, useState } from 'react';
import { joinPastedLines, pastedLines } from '~/ui_kit/elements/paste_lines.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';
import { useShownCell } from '../../core/use_database.ts';
import type { CellProps } from '../cell_kind.ts';
import { createOption, setChosen } from './change_options.ts';
import { filterOptions, findMeant, namesIn } from './find_options.ts';
import { useOptions } from './use_options.ts';

/**
 * What an editor of a cell's options shows and does, however it is drawn. `onChosen` is called once a choice has been
 * made, and a new option once it is stored.
 */
export function useOptionChoice(cell: CellProps, onChosen?: () => void) {
  const [search, setSearch] = useState('');
  const options = useOptions(cell);
  const chosen = useShownCell(cell, FieldType.SingleSelect, FieldType.MultiSelect)?.selectOptions ?? [];
  const isChosen = ({ id }: SelectOptionPB) => chosen.some((option) => option.id === id);
  const { found, newName } = filterOptions(options, search);

  const create = async (name: string) => {
    setSearch('');
    const created = await createOption(cell, name);
    // What was refused is there again, unless somebody has gone on writing.
    if (created.kind === 'failure') setSearch((typed) => typed || name);
    else onChosen?.();
  };
  const choose = (option: SelectOptionPB, isChosen: boolean) => {
    void setChosen(cell, option, isChosen);
    onChosen?.();
  };
  return {
    search,
    setSearch,
    options,
    chosen,
    isChosen,
    found,
    newName,
    /** Each pasted line names an option, as if a comma stood behind it. */
    paste: (event: ClipboardEvent<HTMLInputElement>) => {
      if (cell.field.field.fieldType === FieldType.MultiSelect) return joinPastedLines(', ')(event);
      if (pastedLines(event).length < 2) return;
      event.preventDefault();
      showMessage(t('grid.selectOption.holdsOne'));
    },
    toggle: (option: SelectOptionPB) => {
      // It has found the option, and would name a new one when the field is left.
      setSearch('');
      choose(option, !isChosen(option));
    },
    /** Chooses what is called as the search, and makes what isn't there. */
    submit: () => {
      setSearch('');
      for (const name of namesIn(search, cell.field.field, options)) {
        const named = findMeant(options, name);
        const unchosen = named.find((option) => !isChosen(option));
        if (unchosen) choose(unchosen, true);
        else if (named.length === 0) void create(name);
      }
    },
  };
}
