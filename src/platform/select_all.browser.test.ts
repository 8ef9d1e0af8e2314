import { expect, onTestFinished, test } from 'vitest';
import { selectAll } from './select_all.ts';

/** Presses the field as Safari does: the focus comes first, and the caret goes where the press is. */
function press(field: HTMLInputElement, start: number, end = start): void {
  field.dispatchEvent(new MouseEvent('mousedown'));
  field.focus();
  field.setSelectionRange(start, end);
  field.dispatchEvent(new MouseEvent('mouseup'));
}

test('a press selects all of a field, the next one sets the caret, and what is drawn over stays selected', () => {
  const field = document.createElement('input');
  onTestFinished(() => field.remove());
  field.value = 'Numbers';
  field.onfocus = () => selectAll(field);
  document.body.append(field);
  const selection = () => [field.selectionStart, field.selectionEnd];
  press(field, 3);
  expect(selection()).toEqual([0, 7]);
  press(field, 3);
  expect(selection()).toEqual([3, 3]);
  field.blur();
  press(field, 2, 5);
  expect(selection()).toEqual([2, 5]);
  field.blur();
  // The focus comes by a key.
  field.focus();
  press(field, 4);
  expect(selection()).toEqual([4, 4]);
});
