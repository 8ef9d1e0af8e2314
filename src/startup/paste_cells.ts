import { plainTextIn } from '~/platform/copied_cell.ts';

/** Leaves out the quotation marks that a spreadsheet puts around a cell, also where a field lets the browser paste. */
addEventListener('paste', (event) => {
  const { clipboardData, target } = event;
  if (event.defaultPrevented || !clipboardData) return;
  const text = plainTextIn(clipboardData);
  if (text === clipboardData.getData('text/plain')) return;
  event.preventDefault();
  const hasLines = target instanceof HTMLTextAreaElement;
  document.execCommand('insertText', false, hasLines ? text : text.replace(/\n+/g, ' '));
});
