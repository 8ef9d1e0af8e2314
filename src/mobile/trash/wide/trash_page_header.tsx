/*
 * Draws the head of the table from a short list of labels and widths, and ends it with an empty
 * cell over the column of buttons.
 */
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './trash_page.module.css';

/** Names the columns, and gives them their widths. */
export function TrashPageHeader() {
  // Built on each render, so that `t` is asked then and not once when the module loads. The order
  // has to match the cells of `TrashRow`, and the labels have to differ, as they serve as keys.
  const items = [
    { label: t('trash.pageHeader.fileName'), width: 256 },
    { label: t('trash.pageHeader.lastModified'), width: 184 },
    { label: t('trash.pageHeader.created'), width: 184 },
  ];
  return (
    <thead>
      <tr>
        {items.map(({ label, width }) => (
          <th key={label} scope="col" className={css.label} style={{ inlineSize: width }}>
            <StyledText fontSize={13} fontWeight={500}>
              {label}
            </StyledText>
          </th>
        ))}
        <td className={css.label} />
      </tr>
    </thead>
  );
}
