type Field = HTMLInputElement | HTMLTextAreaElement;

interface Written {
  /** What the field held after the last letter. */
  readonly text: string;
  /** What the program has written there since, if it did. */
  readonly start?: string | undefined;
  /** Whether undoing and redoing move among the person's own changes since then. */
  readonly canUndo: boolean;
  readonly canRedo: boolean;
}

const fields = new WeakMap<Field, Written>();

/** Finds what the program has written in the field. */
function look(field: Field): void {
  const { value } = field;
  const before = fields.get(field);
  if (before && value !== before.text) {
    fields.set(field, { text: value, start: value, canUndo: false, canRedo: false });
  }
}

/**
 * Chrome and Safari go on to undo in a field what came before a text that the program has written there, and put older
 * words beside it: a name then stands there twice. Then they go on in other fields, also under a sheet. As in Firefox,
 * undoing ends at such a text, and stays where one writes.
 */
function begin(event: InputEvent): void {
  const field = event.target as Field;
  const { inputType } = event;
  look(field);
  const known = fields.get(field);
  const isOver =
    (inputType === 'historyUndo' && known?.canUndo === false) ||
    (inputType === 'historyRedo' && known?.canRedo === false);
  const isElsewhere = inputType.startsWith('history') && field !== document.activeElement;
  if (isOver || isElsewhere) event.preventDefault();
}

function end({ target, inputType }: InputEvent): void {
  const field = target as Field;
  const { value } = field;
  const start = fields.get(field)?.start;
  const isUndone = inputType === 'historyUndo';
  const canRedo = isUndone || inputType === 'historyRedo';
  fields.set(field, { text: value, start, canUndo: !isUndone || value !== start, canRedo });
}

const isField = ({ target }: Event) => target instanceof Element && target.matches('input, textarea');

addEventListener('beforeinput', (event) => {
  if (!event.defaultPrevented && isField(event)) begin(event);
});
// A number may be a price only as long as nobody writes there.
addEventListener('focusin', (event) => isField(event) && look(event.target as Field), { capture: true });
addEventListener('input', (event) => isField(event) && end(event as InputEvent), { capture: true });

export {};
