/*
 * Renders text cells in three ways: bare text for reading, a field for writing in place, and a
 * title for cards. The field and the card read the cell as RichText themselves, while the bare
 * value comes straight from the hook. Only the primary field is treated as the row's name, which
 * brings the row's emoji in grids and the notes icon on cards.
 */
import { classes } from '~/ui_kit/elements/classes.ts';
import { EmojiText } from '~/ui_kit/emoji/emoji_text.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ifRead, unread } from '../../core/cells/cell_data.ts';
import { useCellData, useShownCell } from '../../core/use_database.ts';
import type { CellProps, CellValueProps, EditableCellProps, WrittenText } from '../cell_kind.ts';
import { CellTextField } from '../cell_text_field.tsx';
import css from './text_cell.module.css';

export const TextValue = (props: CellValueProps) => useShownCell(props, FieldType.RichText);

export const writtenText: WrittenText = { hasLines: true };

export function EditableTextCell(props: EditableCellProps) {
  // A cell that holds nothing yet is edited as an empty text.
  const text = useCellData(props, FieldType.RichText) ?? '';
  const { style } = props;
  return (
    <CellTextField
      {...props}
      text={text}
      written={writtenText}
      lines={style === 'mobileGrid' ? 'wrapped' : 'any'}
      mark={(style === 'mobileGrid' || style === 'desktopGrid') && <RowEmoji {...props} />}
    />
  );
}

/** Stands before a row's name. */
export const RowEmoji = ({ field, row }: CellProps) =>
  field.field.isPrimary && row.rowMeta.icon && <EmojiText emoji={row.rowMeta.icon} size={16} />;

/** A card begins with its row's name, even when that is empty, and tells whether the row has notes. */
export function CardTextCell(props: CellProps) {
  // While the name is unread, a no-break space keeps its line; the placeholder appears only once
  // the name is known to be empty.
  const text = useCellData(props, FieldType.RichText);
  if (!props.field.field.isPrimary) return ifRead(text);
  return (
    <span className={css.title}>
      {!props.row.rowMeta.isDocumentEmpty && (
        <SvgIcon icon="16x/notes" color="var(--icon-2)" label={t('board.notesTooltip')} />
      )}
      <span className={classes(css.name, !text && css.untitled)}>
        {text === unread ? '\u00a0' : text || t('grid.row.titlePlaceholder')}
      </span>
    </span>
  );
}
