import { makeSuccess } from '~/base/result.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import type { FieldInfo } from '../../core/fields/field_info.ts';
import type { StoredCell } from '../cell_kind.ts';
import { namedIn, optionsOf } from './change_options.ts';
import { optionColors } from './option_colors.ts';

/**
 * Makes at once all options that the texts for a column name and that aren't there. Answers with the field that has them. A
 * name that the core refuses is left to its cell, which says why.
 */
export async function makeNamed(
  column: Pick<StoredCell, 'database' | 'field'>,
  texts: readonly string[],
): Promise<CoreResult<FieldInfo>> {
  const { viewId } = column.database;
  const fieldId = column.field.field.id;
  const names = new Map<string, string>();
  for (const text of texts) {
    const { added, isTooMuch } = namedIn(text, column);
    for (const name of isTooMuch ? [] : added) {
      const small = name.toLowerCase();
      if (!names.has(small)) names.set(small, name);
    }
  }
  const thoughtUp = await Promise.all(
    [...names.values()].map((optionName) => send('CreateSelectOption', { viewId, fieldId, optionName })),
  );
  const items = thoughtUp.flatMap((option) => (option.kind === 'success' ? option.value : []));
  if (items.length === 0) return makeSuccess(column.field);
  // Each was thought up as the next one.
  const before = optionsOf(column).length;
  for (const [index, item] of items.entries()) {
    item.color = optionColors[(before + index) % optionColors.length]!;
  }
  const stored = await send('InsertOrUpdateSelectOption', { viewId, fieldId, items });
  if (stored.kind === 'failure') return stored;
  const answer = await send('GetFields', { viewId, fieldIds: { items: [{ fieldId }] } });
  if (answer.kind === 'failure') return answer;
  const [field = column.field.field] = answer.value.items;
  return makeSuccess({ ...column.field, field });
}
