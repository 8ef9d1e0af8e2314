/** Whether somebody has copied several cells, from a spreadsheet or a page, rather than words or lines. */
export function holdsCells(clipboard: DataTransfer): boolean {
  const html = clipboard.getData('text/html');
  if (!html) return /[^\s][^\S\n]*\t|\t[^\S\n]*[^\s]/.test(clipboard.getData('text/plain'));
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  for (const style of body.querySelectorAll('style')) style.remove();
  const [table, ...others] = body.querySelectorAll('table');
  const isAlone = others.length === 0 && table?.textContent?.trim() === body.textContent?.trim();
  return isAlone && table!.querySelectorAll('td, th').length > 1;
}
