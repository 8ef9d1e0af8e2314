import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { type WayInHistory, wayInHistory } from '~/platform/way_in_history.ts';

type Field = HTMLInputElement | HTMLTextAreaElement;

/** What stands in a field, and what is selected there. */
interface Moment {
  readonly text: string;
  readonly start: number | null;
  readonly end: number | null;
  /** Whether somebody has gone on typing from here, and only began to delete or a new line. */
  readonly isMidway?: boolean;
}

interface FieldHistory {
  now: Moment;
  /** Where undoing leads, the next moment last. */
  readonly past: Moment[];
  /** Where redoing leads, the next moment last. */
  readonly undone: Moment[];
  /** What the last step consists of. The next letter belongs to it if it does the same; after '' nothing does. */
  typing: string;
}

/**
 * Chrome and Safari have one history for all fields. It takes back first what was typed elsewhere, and puts older words
 * beside those that the program has written: a name then stands there twice. So each field has a history of its own here.
 */
const histories = new WeakMap<Field, FieldHistory>();

const momentOf = ({ value, selectionStart, selectionEnd }: Field): Moment => ({
  text: value,
  start: selectionStart,
  end: selectionEnd,
});

/** The field's history, which begins anew where the program has written something else. */
function historyOf(field: Field): FieldHistory {
  const now = momentOf(field);
  const known = histories.get(field);
  if (known?.now.text === now.text) {
    const isMoved = known.now.start !== now.start || known.now.end !== now.end;
    if (isMoved) Object.assign(known, { now, typing: '' });
    return known;
  }
  const history = { now, past: [], undone: [], typing: '' };
  histories.set(field, history);
  return history;
}

function stepOf(inputType: string): string {
  if (/From(Paste|Drop)|By(Cut|Drag)|Replacement/.test(inputType)) return '';
  return inputType.includes('Composition') ? 'insertText' : inputType;
}

function changed(field: Field, inputType: string): void {
  const { now, past, typing } = histories.get(field) ?? historyOf(field);
  const step = stepOf(inputType);
  if (!step || step !== typing) past.push({ ...now, isMidway: step !== '' && typing !== '' });
  histories.set(field, { now: momentOf(field), past, undone: [], typing: step });
}

/** A browser that asks for it may know only longer steps: Safari's last as long as somebody types, and then it asks no more. */
function turn(field: Field, way: WayInHistory, stopsMidway: boolean): void {
  const { past, undone, ...last } = historyOf(field);
  const [from, to] = way === 'historyUndo' ? [past, undone] : [undone, past];
  let { now } = last;
  if (from.length === 0) return;
  do {
    to.push(now);
    now = from.pop()!;
  } while (now.isMidway && !stopsMidway);
  histories.set(field, { now, past, undone, typing: '' });
  field.setRangeText(now.text, 0, field.value.length);
  field.setSelectionRange(now.start, now.end);
  field.dispatchEvent(new InputEvent('input', { inputType: way, bubbles: true }));
}

const isField = (target: EventTarget | null): target is Field =>
  target instanceof Element && target.matches(':is(input, textarea):read-write:not([data-own-undo])');

const isWay = (inputType: string): inputType is WayInHistory => /^history(Undo|Redo)$/.test(inputType);

addEventListener('focusin', ({ target }) => {
  if (isField(target)) (histories.get(target) ?? historyOf(target)).typing = '';
});

addEventListener('keydown', (event) => {
  const way = wayInHistory(event);
  if (!way || event.defaultPrevented || belongsToWord(event) || !isField(event.target)) return;
  event.preventDefault();
  turn(event.target, way, true);
});

/** From the browser's menu or a shaken phone comes a wish that may name another field than the one where somebody writes. */
function intended(event: InputEvent): void {
  const { target, inputType } = event;
  const { activeElement } = document;
  if (!isWay(inputType)) {
    if (isField(target)) historyOf(target);
  } else if (target !== activeElement || isField(target)) {
    event.preventDefault();
    event.stopPropagation();
    if (isField(activeElement)) turn(activeElement, inputType, false);
  }
}

addEventListener('beforeinput', intended, { capture: true });

// Before the program answers by writing there itself.
addEventListener(
  'input',
  (event) => {
    const { target, inputType = '' } = event as InputEvent;
    if (isField(target) && !isWay(inputType)) changed(target, inputType);
  },
  { capture: true },
);

// The answer, such as a blank for a line break, takes the place of what was typed.
addEventListener('input', ({ target }) => {
  const history = isField(target) && histories.get(target);
  if (history && history.now.text !== target.value) history.now = momentOf(target);
});
