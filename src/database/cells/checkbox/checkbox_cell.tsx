import { useImperativeHandle } from 'react';
import { classes } from '~/ui_kit/elements/classes.ts';
import { Told } from '~/ui_kit/elements/told.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import { useShownCell } from '../../core/use_database.ts';
import { CellFrame, isInRowDetail } from '../cell_frame.tsx';
import type { CellProps, CellValueProps, EditableCellProps, WrittenText } from '../cell_kind.ts';
import { TypedWords } from '../typed_words.tsx';
import css from './checkbox_cell.module.css';
import { toggleTick } from './toggle_tick.ts';

export const CheckboxValue = (props: CellValueProps) => <Checkbox {...useTick(props)} {...props} isPassive />;

/** "Yes" and "no" can be typed, too. A finger that ticks brings up no keyboard. */
export const writtenTick: WrittenText = { savesInPauses: false, inputMode: 'none' };

/** In a grid the place around the tick takes the keys, and a finger's tap. */
export function EditableCheckboxCell(props: EditableCellProps) {
  const tick = useTick(props);
  const { ref, style } = props;
  useImperativeHandle(ref, () => ({ requestFocus: tick.toggle }));
  return (
    <CellFrame style={style}>
      <TypedWords cell={props}>
        <Checkbox {...tick} {...props} isPassive={!isInRowDetail(style)} />
      </TypedWords>
    </CellFrame>
  );
}

export const CardCheckboxCell = (props: CellProps) => (
  <span className={css.card}>
    <Checkbox {...useTick(props)} {...props} />
    {props.field.field.name}
  </span>
);

const useTick = (props: CellProps) => ({
  isSelected: useShownCell(props, FieldType.Checkbox) === 'Yes',
  toggle: () => void toggleTick(props),
});

interface CheckboxProps extends Pick<CellProps, 'field'> {
  readonly isSelected: boolean;
  readonly toggle: () => void;
  readonly style?: CellValueProps['style'];
  /** Shows the tick and leaves taps to the place around it. */
  readonly isPassive?: boolean;
}

const Checkbox = ({ field, isSelected, toggle, style, isPassive = false }: CheckboxProps) => {
  const isSmall = style === 'desktopGrid' || style === 'desktopRowDetail';
  return (
    <span data-box="" className={classes(css.box, isSmall && css.small, isPassive && css.passive)}>
      <input
        type="checkbox"
        aria-label={field.field.name}
        checked={isSelected}
        tabIndex={isPassive ? -1 : undefined}
        onChange={isPassive ? () => {} : toggle}
      />
      {/* In a table the focus is on the whole cell, which says only what it is called. */}
      {(isPassive || style === 'desktopGrid') && (
        <Told>{t(isSelected ? 'board.column.ticked' : 'board.column.unticked')}</Told>
      )}
      <SvgIcon
        icon={isSelected ? '16x/check_filled' : '16x/uncheck'}
        size={isSmall ? 20 : 24}
        color={isSelected ? undefined : 'var(--icon-2)'}
      />
    </span>
  );
};
