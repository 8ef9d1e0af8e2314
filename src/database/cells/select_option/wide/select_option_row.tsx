/*
 * Draws an option in the wide editor's list, with one button that chooses it and another that
 * opens a popover for changing it. The row knows whether its popover is open and shows this in its
 * markup. The popover's content doesn't rely on the row's props for the option's present state; it
 * follows the field's options itself and sends changes and deletion to the database.
 */
import { useRef, useState } from 'react';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { openPopover } from '~/ui_kit/popover/open_popover.tsx';
import { useCloseOnce } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';
import type { CellProps } from '../../cell_kind.ts';
import { deleteOption, updateOption } from '../change_options.ts';
import { SelectOptionTag } from '../select_option_tag.tsx';
import { useOptions } from '../use_options.ts';
import css from './select_option_cell_editor.module.css';
import { SelectOptionPanel } from './select_option_panel.tsx';

interface SelectOptionRowProps {
  readonly cell: CellProps;
  readonly option: SelectOptionPB;
  readonly isChosen: boolean;
  readonly onTap: () => void;
  /** Called when its panel opens, in which it is renamed or deleted. */
  readonly onOpened: () => void;
}

export function SelectOptionRow({ cell, option, isChosen, onTap, onOpened }: SelectOptionRowProps) {
  const row = useRef<HTMLDivElement>(null);
  const [isOpen, setOpen] = useState(false);
  const open = async () => {
    setOpen(true);
    // Called before the popover is opened, so the editor can note the current search and put the
    // focus in its field, where it belongs once the panel has closed.
    onOpened();
    await openPopover({
      target: row.current!,
      direction: 'rightWithTopAligned',
      // Beside the list, not over its edge.
      offset: { x: 16, y: 0 },
      surface: { inlineSize: 196, maxBlockSize: 470 },
      label: option.name,
      asBarrier: true,
      // Drawn through a component with its own subscription, so the panel follows changes to the
      // option while it is open.
      draw: () => <OptionOfCell cell={cell} option={option} />,
    }).result;
    // Reached only when the popover has given its result; until then the row stays marked as open.
    setOpen(false);
  };
  // The editor's arrow keys rely on data-row and data-step. From the details button they go up to
  // the row and count from its choice button, so ArrowDown leads to the next row. Enter reads
  // aria-checked there, to avoid taking a choice back.
  return (
    <div ref={row} className={css.row} data-row data-open={isOpen || undefined}>
      <TapArea className={css.choice} data-step role="checkbox" aria-checked={isChosen} onTap={onTap}>
        <SelectOptionTag option={option} />
        {isChosen && <SvgIcon icon="16x/check" className={css.check} />}
      </TapArea>
      <TapArea
        className={css.button}
        label={`${t('button.edit')}: ${option.name}`}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onTap={() => void open()}
      >
        <SvgIcon icon="16x/details" />
      </TapArea>
    </div>
  );
}

/** Closes when somebody else deletes the option. */
function OptionOfCell({ cell, option: opened }: Pick<SelectOptionRowProps, 'cell' | 'option'>) {
  // Looked up by id, since a rename or a new colour changes the rest. Once the option is gone, the
  // panel closes, draws the opened version for as long as it is still there, and sends no more
  // updates, which could bring the option back.
  const stored = useOptions(cell).find(({ id }) => id === opened.id);
  useCloseOnce(!stored);
  const { viewId } = cell.database;
  return (
    <SelectOptionPanel
      option={stored ?? opened}
      place={{ kind: 'optionName', viewId, fieldId: cell.field.field.id, optionId: opened.id }}
      onUpdated={(option) => (stored ? updateOption(cell, option) : undefined)}
      onDeleted={() => void deleteOption(cell, opened)}
    />
  );
}
