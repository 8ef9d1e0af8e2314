import { storedDate } from '~/bridge/unsaved/stored_texts.ts';
import { FieldType } from '~proto/field_pb.ts';
import { type CellData, cellValue, ifRead } from '../core/cells/cell_data.ts';
import type { FieldInfo } from '../core/fields/field_info.ts';
import { textOfData } from './cell_contents.ts';

/** A text by which a cell's contents can be compared with those on which somebody has typed. */
export const comparableText = (data: CellData, field: FieldInfo): string =>
  data.fieldType === FieldType.DateTime
    ? storedDate(ifRead(cellValue(data, [FieldType.DateTime])))
    : textOfData(data, field);
