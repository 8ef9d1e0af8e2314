import { useLayoutEffect, useRef, useState } from 'react';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { classes } from '~/ui_kit/elements/classes.ts';
import { emptyField } from '~/ui_kit/elements/open_text.ts';
import type { CellProps } from '../../../cells/cell_kind.ts';
import { unread } from '../../../core/cells/cell_data.ts';
import { useCellData } from '../../../core/use_database.ts';
import type { CellKeys, KeyedCell } from '../keyboard/use_grid_keys.ts';
import css from './grid_row.module.css';

interface SelectedCellProps extends KeyedCell {
  readonly keys: CellKeys;
}

/** Tells the keys what the cell around it can do. */
export function SelectedCell({ keys, ...cell }: SelectedCellProps) {
  const place = useRef<HTMLElement>(null);
  useLayoutEffect(() => keys.enter(place.current!.closest('td')!, cell));
  return <i ref={place} hidden />;
}

/**
 * Writes what the cell shows into the field that has its keys, unseen and all selected. So a screen reader says it, and
 * the first letter takes its place.
 */
export function CellReadOut({ cell }: { cell: CellProps }) {
  const place = useRef<HTMLElement>(null);
  const data = useCellData(cell, cell.field.field.fieldType);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it shows something else then
  useLayoutEffect(() => {
    const around = place.current!.closest('td')!;
    const write = (words: string) => {
      const field = emptyFieldIn(around);
      // Not by its value: the first letter is news, also where it is all that the cell holds.
      if (field && field.value !== words) field.setRangeText(words, 0, field.value.length);
      if (field === document.activeElement) field?.select();
    };
    const writeAnew = () => emptyFieldIn(around) && write(wordsOf(around));
    const selectAll = () => {
      const field = emptyFieldIn(around);
      // A browser also gives the focus to what is selected: it would leave the text that is being written.
      if (field === document.activeElement) field?.select();
    };
    // A tick says by itself that it has changed.
    const isTold = around.contains(document.activeElement) && around.querySelector('[aria-live]');
    write(isTold ? '' : wordsOf(around));
    const listening = new AbortController();
    const { signal } = listening;
    around.addEventListener('focusin', writeAnew, { signal });
    // A key may have selected less.
    around.addEventListener('keydown', selectAll, { signal });
    // Whoever ends the writing stays in the field.
    const observer = new MutationObserver(writeAnew);
    observer.observe(around, { subtree: true, attributeFilter: [emptyField] });
    return () => {
      listening.abort();
      observer.disconnect();
    };
  }, [data]);
  return <i ref={place} hidden />;
}

/** A word that is being composed is in none, and stays. */
const emptyFieldIn = (cell: Element) =>
  cell.querySelector<HTMLTextAreaElement>(`[${emptyField}]:not(.${css.composed})`);

const wordsOf = (cell: Element): string =>
  // biome-ignore lint/performance/useDomNodeTextContent: it keeps the options of a choice apart
  (cell.firstElementChild as HTMLElement).innerText.trim().replace(/\s*\n\s*/g, ', ');

interface EmptyFieldProps {
  readonly label: string;
  readonly onTyped: (text: string) => void;
  /** For what isn't in a table's cells, whose keys are the table's. */
  readonly onEnter?: () => void;
  readonly onBlur?: () => void;
}

/**
 * Has the focus for a thing that isn't a text itself, and hands on what is typed. In a field composed letters begin as
 * they do anywhere; they are seen while they are composed.
 */
export function EmptyField({ label, onTyped, onEnter, onBlur }: EmptyFieldProps) {
  const [typed, setTyped] = useState('');
  const ending = useRef<ReturnType<typeof setTimeout>>(undefined);
  const handOn = (text: string) => {
    setTyped('');
    if (text) onTyped(text);
  };
  return (
    <textarea
      {...{ [emptyField]: '' }}
      className={classes(css.emptyField, typed && css.composed)}
      aria-label={label}
      tabIndex={-1}
      enterKeyHint="next"
      value={typed}
      onBlur={onBlur}
      onKeyDown={(event) => {
        if (!onEnter || event.key !== 'Enter' || belongsToWord(event.nativeEvent)) return;
        event.preventDefault();
        onEnter();
      }}
      onChange={({ target, nativeEvent }) => {
        if ((nativeEvent as InputEvent).isComposing) setTyped(target.value);
        else handOn(target.value);
      }}
      // Some ways of writing begin the next sign with the same key that ends one.
      onCompositionStart={() => clearTimeout(ending.current)}
      onCompositionEnd={({ currentTarget }) => {
        ending.current = setTimeout(() => handOn(currentTarget.value));
      }}
    />
  );
}

/** A text has a field of its own. Until that is there, what is typed on it goes here, and what is being composed stays. */
export function UnreadText({ cell, onTyped }: { cell: CellProps; onTyped: (text: string) => void }) {
  const { name, fieldType } = cell.field.field;
  const isRead = useCellData(cell, fieldType) !== unread;
  const [isNeeded, setNeeded] = useState(!isRead);
  if (!isNeeded) return;
  return <EmptyField label={name} onTyped={onTyped} onBlur={() => setNeeded(!isRead)} />;
}
