/** A cell up to its end, and what ends it. In quotation marks each one that it has itself stands twice. */
const cell = /("(?:[^"]|"")*"(?=[\t\n]|$)|[^\t\n]*)([\t\n]?)/y;

/** The cells in the plain text of a spreadsheet, row by row. */
export function cellsInText(text: string): string[][] {
  const plain = text.replace(/\r\n?/g, '\n').replace(/\n$/, '');
  // Without a tab, quotation marks around lines are somebody's own.
  if (!plain.includes('\t')) return plain.split('\n').map((line) => [line]);
  const rows: string[][] = [[]];
  cell.lastIndex = 0;
  for (let sign = '\t'; sign; ) {
    const [, written = '', end = ''] = cell.exec(plain)!;
    rows.at(-1)!.push(/[\t\n]/.test(written) ? written.slice(1, -1).replaceAll('""', '"') : written);
    if (end === '\n') rows.push([]);
    sign = end;
  }
  return rows;
}
