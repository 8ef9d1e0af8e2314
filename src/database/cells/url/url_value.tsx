import { FieldType } from '~proto/field_pb.ts';
import { useCellData } from '../../core/use_database.ts';
import type { CellValueProps } from '../cell_kind.ts';
import css from './url_value.module.css';

export function URLValue(props: CellValueProps) {
  const content = useCellData(props, FieldType.URL)?.content;
  return content && <span className={props.style === 'card' ? undefined : css.link}>{content}</span>;
}
