import { useState } from 'react';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { FieldPB } from '~proto/field_pb.ts';
import {
  type FieldChange,
  type FieldOptionValues,
  fieldOptionValuesFromField,
  withChange,
} from '../../core/fields/field_option_values.ts';
import { type FieldPlace, saveField } from '../../core/fields/save_field.ts';
import type { ChangeField } from './type_sections.tsx';

let takeBack = () => {};

/** Tells the person how many cells the new type has emptied, in place of the same message about the type before. */
function tellEmptied(count = 0): void {
  takeBack();
  if (count > 0) takeBack = showMessage(t('grid.field.emptied', { count }), { lines: 4 });
}

/** What is set of a stored field. A change shows at once, and goes back when the core refuses it. */
export function useFieldChanges(place: FieldPlace, field: FieldPB): [FieldOptionValues, ChangeField] {
  const [onTheirWay, setOnTheirWay] = useState<readonly FieldChange[]>([]);
  const change: ChangeField = async (change) => {
    setOnTheirWay((others) => [...others, change]);
    const saved = await runCommand(saveField(place, change));
    if (change.type !== undefined && saved.kind === 'success') tellEmptied(saved.value?.emptiedCells);
    setOnTheirWay((others) => others.filter((other) => other !== change));
    return saved;
  };
  return [onTheirWay.reduce(withChange<FieldOptionValues>, fieldOptionValuesFromField(field)), change];
}
