/*
 * Lets a URL cell be opened and edited, depending on its style and on whether isLinkAddress
 * accepts its text. On a mobile row's page it is a SheetCell that opens the link or the edit
 * sheet. Elsewhere it is a text field, joined in a desktop grid by buttons that are loaded
 * separately. The same sheet is also offered as an action for links.
 */
import { useImperativeHandle, useRef } from 'react';
import { isLinkAddress, openLink } from '~/platform/links.ts';
import { useHold } from '~/ui_kit/elements/use_hold.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { hasMouse } from '~/ui_kit/wide/is_wide.ts';
import { useWidePart, WidePart } from '~/ui_kit/wide/use_wide_part.ts';
import { FieldType } from '~proto/field_pb.ts';
import { cellValue, ifRead, type Unread, unread } from '../../core/cells/cell_data.ts';
import { useCellData } from '../../core/use_database.ts';
import type { CellAction, CellHandle, CellProps, EditableCellProps, WrittenText } from '../cell_kind.ts';
import { CellTextField } from '../cell_text_field.tsx';
import { SheetCell } from '../sheet_cell.tsx';
import { pasteAddress } from './paste_address.ts';
import { openURLEditSheet } from './url_edit_sheet.tsx';
import css from './url_value.module.css';
import { URLValue } from './url_value.tsx';

/** A tap opens a link, and edits what isn't one. Under a mouse it always edits, and a button opens the link. */
export function EditableURLCell(props: EditableCellProps) {
  const link = useCellData(props, FieldType.URL);
  const text = link === unread ? unread : (link?.content ?? '');
  if (props.style === 'mobileRowDetail') return <RowDetailURL {...props} text={text} />;
  return (
    <>
      <URLField {...props} text={text} />
      {props.style === 'desktopGrid' && <Accessories {...props} />}
    </>
  );
}

const accessories = new WidePart(
  async () => (await import('./wide/grid_url_accessories.tsx')).GridURLAccessories,
  hasMouse,
);

/**
 * Renders nothing until the import has delivered the component, so the field beside it never
 * waits.
 */
function Accessories(cell: CellProps) {
  const { part: GridURLAccessories } = useWidePart(accessories);
  return GridURLAccessories && <GridURLAccessories {...cell} />;
}

/** As a tap opens it. */
export function editLinkAction(cell: CellProps): CellAction | undefined {
  // Reads the store once instead of using a hook, so it can be called outside rendering. An empty
  // or unread cell, or one without a link, gets no action.
  const ids = { rowId: cell.row.rowId, fieldId: cell.field.field.id };
  const link = ifRead(cellValue(cell.database.cells.get(ids), [FieldType.URL]))?.content;
  if (!link || !isLinkAddress(link)) return undefined;
  return { icon: '16x/edit', label: t('board.mobile.editURL'), onTap: () => void openURLEditSheet(cell) };
}

export const writtenURL: WrittenText = { inputMode: 'url', onPaste: pasteAddress };

type URLProps = EditableCellProps & { readonly text: string | Unread };

function URLField({ ref, text, ...cell }: URLProps) {
  // The outer ref gets a handle of its own, because in a mobile grid focusing a link means opening
  // it. In other cases the request is passed on to the field.
  const field = useRef<CellHandle>(null);
  const isLink = text !== unread && isLinkAddress(text);
  const opens = isLink && cell.style === 'mobileGrid';
  useImperativeHandle(ref, () => ({
    requestFocus: () => (opens ? void openLink(text) : field.current?.requestFocus()),
  }));
  return (
    <CellTextField
      {...cell}
      ref={field}
      text={text}
      written={writtenURL}
      lines={1}
      look={isLink ? css.link : undefined}
    />
  );
}

/** There a link is edited when it is held, and by Enter. */
function RowDetailURL({ text, ...cell }: URLProps) {
  const edit = () => void openURLEditSheet(cell);
  const isLink = text !== unread && isLinkAddress(text);
  // The holding props override those of SheetCell: a link's tap opens no dialog, so aria-haspopup
  // is taken away.
  return (
    <SheetCell
      {...cell}
      onOpen={isLink ? () => void openLink(text) : edit}
      holding={{
        ...useHold(edit),
        'aria-haspopup': isLink ? undefined : 'dialog',
        // The space bar is the tap.
        onKeyDown: (event) => {
          // Without preventDefault a native button would turn Enter into a click, and a link would
          // be opened besides being edited.
          if (event.key !== 'Enter') return;
          event.preventDefault();
          edit();
        },
      }}
    >
      <URLValue {...cell} />
    </SheetCell>
  );
}
