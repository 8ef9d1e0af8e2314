import type { HTMLAttributes, Ref } from 'react';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import css from './row_handle.module.css';

/** What a mouse holds a row by. A click opens what can be done with the row, which keys reach without it. */
export const RowHandle = ({ ref, ...mouse }: HTMLAttributes<HTMLElement> & { ref: Ref<HTMLElement> }) => (
  <td className={css.place} aria-hidden>
    <span ref={ref} className={css.handle} {...mouse}>
      <SvgIcon icon="16x/drag_element" size={16} color="var(--icon-2)" />
    </span>
  </td>
);
