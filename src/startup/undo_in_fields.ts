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

/**
 * Chrome and Safari go on to undo in a field what came before a text that the program has written there, and put older
 * words beside it: a name then stands there twice. As in Firefox, undoing ends at such a text.
 */
function begin(event: InputEvent): void {
  const field = event.target as Field;
  const before = fields.get(field);
  if (!before) return;
  const isRewritten = field.value !== before.text;
  const now = isRewritten
    ? { text: field.value, start: field.value, canUndo: false, canRedo: false }
    : before;
  fields.set(field, now);
  const isOver =
    (event.inputType === 'historyUndo' && !now.canUndo) ||
    (event.inputType === 'historyRedo' && !now.canRedo);
  if (isOver) event.preventDefault();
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
addEventListener('input', (event) => isField(event) && end(event as InputEvent), { capture: true });

export {};
