/*
 * Lists the options of a select field, each with a panel to rename, recolour or delete it, and a
 * row on top to add more. New and changed options go through `onChanged` one at a time, so a save
 * never carries the other options along and can't set back what somebody else has done to them.
 * Deleting is a request of its own.
 */
import { useState } from 'react';
import { send } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { MenuRow } from '~/ui_kit/wide/menu_row.tsx';
import { OpeningRow } from '~/ui_kit/wide/opening_row.tsx';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';
import { SelectOptionTag } from '../../../cells/select_option/select_option_tag.tsx';
import { SelectOptionPanel } from '../../../cells/select_option/wide/select_option_panel.tsx';
import css from './field_editor.module.css';
import { NewOptionField } from './new_option_field.tsx';
import type { TypeRowsProps } from './type_rows.tsx';

/** What can be chosen in the cells of a field. */
export function SelectOptionRows(props: TypeRowsProps) {
  const { values, place, onChanged } = props;
  // While this is true, the text field takes the place of the row that opened it. Leaving the
  // field brings the row back.
  const [isAdding, setAdding] = useState(false);
  // Goes past `onChanged`, which is only given options that are to be there afterwards.
  const remove = (option: SelectOptionPB) =>
    runCommand(send('DeleteSelectOption', { ...place, items: [option] }));
  // Rows have the option's id as their key, not its name. With the name, each renaming would make
  // a new row and close the panel in which it is typed.
  return (
    <>
      <div className={css.caption}>{t('grid.field.optionTitle')}</div>
      {isAdding ? (
        <NewOptionField {...props} onLeft={() => setAdding(false)} />
      ) : (
        <MenuRow icon="16x/add" title={t('grid.field.addSelectOption')} onTap={() => setAdding(true)} />
      )}
      <div className={css.options}>
        {values.selectOption?.map((option) => (
          <OpeningRow
            key={option.id}
            title={option.name}
            content={
              <span className={css.tag}>
                <SelectOptionTag option={option} />
              </span>
            }
            trailing={<SvgIcon icon="16x/details" color="var(--icon-2)" />}
            label={option.name}
            width={196}
            maxHeight={470}
          >
            <SelectOptionPanel
              option={option}
              place={{ kind: 'optionName', ...place, optionId: option.id }}
              onUpdated={(changed) => onChanged({ selectOption: [changed] })}
              onDeleted={() => void remove(option)}
            />
          </OpeningRow>
        ))}
      </div>
    </>
  );
}
