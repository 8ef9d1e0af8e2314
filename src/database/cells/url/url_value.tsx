/*
 * Shows a URL cell's content for reading and gives it a link's look only where isLinkAddress
 * accepts it, but on a card it stays plain text.
 */
import { isLinkAddress } from '~/platform/links.ts';
import { FieldType } from '~proto/field_pb.ts';
import { useShownCell } from '../../core/use_database.ts';
import type { CellValueProps } from '../cell_kind.ts';
import css from './url_value.module.css';

/** Only what can be opened looks like a link. */
export function URLValue(props: CellValueProps) {
  const content = useShownCell(props, FieldType.URL)?.content;
  const isLink = props.style !== 'card' && content && isLinkAddress(content);
  return content && <span className={isLink ? css.link : undefined}>{content}</span>;
}
