import { plainNumber } from '~/base/writing/plain_number.ts';
import { joinPastedLines } from '~/ui_kit/elements/paste_lines.ts';
import { currentWriting } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import { useCellData, useShownCell } from '../../core/use_database.ts';
import type { CellValueProps, EditableCellProps, WrittenText } from '../cell_kind.ts';
import { CellTextField } from '../cell_text_field.tsx';

/** On a card, too, the sign stands before the digits, whichever way the page is read. */
export function NumberValue(props: CellValueProps) {
  const text = useShownCell(props, FieldType.Number);
  return props.style === 'card' && text ? <bdi dir="auto">{text}</bdi> : text;
}

/** The core reads what is typed, and shows it in the field's format. */
export const writtenNumber: WrittenText = {
  plain: (shown) => plainNumber(shown, currentWriting()),
  savesInPauses: false,
  /** An iPhone's keyboard for numbers has no minus sign. */
  get inputMode() {
    return /iPhone|iPad/.test(navigator.userAgent) ? 'text' : 'decimal';
  },
  /** Three prices don't become one. A tab between them, as between the cells of a sheet, tells that they aren't. */
  onPaste: joinPastedLines('\t'),
};

export function EditableNumberCell(props: EditableCellProps) {
  const text = useCellData(props, FieldType.Number) ?? '';
  return <CellTextField {...props} text={text} written={writtenNumber} lines={1} />;
}
