import { type KeyboardEvent, useRef } from 'react';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { isKeyWalk } from '~/ui_kit/stack/key_walk.ts';
import { useClosingWork } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { WideCellEditor, WideCellEditorProps } from '../../cell_editor.ts';
import { useOptionChoice } from '../use_option_choice.ts';
import css from './select_option_cell_editor.module.css';
import { SelectOptionRow } from './select_option_row.tsx';
import { SelectOptionTextField } from './select_option_text_field.tsx';

/** Chooses a cell's options, finds them by name, makes new ones and changes those that are there. */
function SelectOptionCellEditor({ onLeft, isWritten, ...cell }: WideCellEditorProps) {
  const choice = useOptionChoice(cell);
  const { search, submit, found, newName } = choice;
  const field = useRef<HTMLInputElement>(null);
  /** A key has closed the editor: it has taken the name, or given it up. */
  const isLeftByKey = useRef(false);
  /** The words that have found an option to be changed. Whatever it is called then, they name no other. */
  const finding = useRef('');
  // Whoever has written a whole name and goes on elsewhere means it. A part of one has only searched.
  useClosingWork(async () => {
    const isName = search.trim() !== '' && (!newName || found.length === 0);
    if (isName && search !== finding.current && !isLeftByKey.current) submit();
  });
  const leave = (to: 'next' | 'below') => {
    isLeftByKey.current = true;
    onLeft?.(to);
  };
  /** What is typed after a click in the list is meant for the field. Those who walk with keys stay where they are. */
  const goOnWriting = () => {
    if (!isKeyWalk()) field.current?.focus();
  };
  /** Where only one fits, Enter leads on from the list, too. */
  const chooseAndLeave = (event: KeyboardEvent) => {
    const { key, shiftKey, target } = event;
    const step = target as HTMLElement;
    const holdsOne = cell.field.field.fieldType === FieldType.SingleSelect;
    if (key !== 'Enter' || shiftKey || !holdsOne || !onLeft || !step.matches('button[data-step]')) return;
    event.preventDefault();
    // Another tap would take the choice back.
    if (step.ariaChecked !== 'true') step.click();
    leave('below');
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys pressed in the field and on the rows come up to it
    <div
      className={css.editor}
      onKeyDown={(event) => {
        if (event.key === 'Escape' && !event.defaultPrevented && !belongsToWord(event.nativeEvent)) {
          isLeftByKey.current = true;
        }
        chooseAndLeave(event);
        walk(event);
      }}
    >
      <SelectOptionTextField {...choice} ref={field} cell={cell} onLeft={onLeft && leave} />
      <div className={css.options}>
        <div className={css.title}>
          <span>{t('grid.selectOption.panelTitle')}</span>
          <TapArea
            className={css.button}
            label={t('grid.selectOption.create')}
            onTap={() => {
              if (search.trim()) submit();
              goOnWriting();
            }}
          >
            <SvgIcon icon="16x/add" />
          </TapArea>
        </div>
        {found.map((option) => (
          <SelectOptionRow
            key={option.id}
            cell={cell}
            option={option}
            isChosen={choice.isChosen(option)}
            onTap={() => {
              choice.toggle(option);
              goOnWriting();
            }}
            onOpened={() => {
              finding.current = search;
              // The keys are back there when the panel has closed.
              goOnWriting();
            }}
          />
        ))}
        {newName && (
          <TapArea
            className={css.create}
            data-step
            onTap={() => {
              submit();
              field.current?.focus();
            }}
          >
            {t('grid.selectOption.create')}
            <span className={css.newName}>{newName}</span>
          </TapArea>
        )}
      </div>
    </div>
  );
}

/** The arrow keys lead from the field into the list and back. */
function walk(event: KeyboardEvent<HTMLElement>): void {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
  if (!step || belongsToWord(event.nativeEvent)) return;
  const steps = [...event.currentTarget.querySelectorAll<HTMLElement>('[data-step]')];
  const at = (event.target as Element).closest('[data-row]')?.querySelector('[data-step]') ?? event.target;
  const next = steps[steps.indexOf(at as HTMLElement) + step];
  event.preventDefault();
  next?.focus();
}

export const selectOptionCellEditor: WideCellEditor = {
  Editor: SelectOptionCellEditor,
  width: 300,
  maxHeight: 300,
};
