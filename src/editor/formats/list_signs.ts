/** What a line of plain text is in a list, as people and programs write one. */
export interface WrittenItem {
  /** The signs before its words, with the blanks around them. */
  readonly signs: string;
  /** How far in it stands. */
  readonly depth: number;
  /** A dash can belong to the words, as in "- 5 °C", and so can a number, as in "24. December". */
  readonly kind: 'task' | 'bullet' | 'dash' | 'number';
  readonly isDone: boolean;
  /** 0 for letters. */
  readonly number: number;
}

/** "☑ tea" or "- [x] tea", "• tea", "- tea", "3. tea" or "3) tea". Word processors have an "o" before a tab, too. */
const item =
  /^(\s*)(?:(?:[*-]\s+)?([☐☑☒]|\[[ xX]?\])|([•◦▪‣·●○■]|o(?=\t))|([*–-])|(\d{1,9}|[a-z]{1,2}|[IVXLCDM]+)[.)])\s+(?=\S)/;

export function readItem(line: string): WrittenItem | null {
  const found = item.exec(line);
  if (!found) return null;
  const [signs, blanks = '', box, bullet, dash, number] = found;
  return {
    signs,
    depth: blanks.length,
    kind: box ? 'task' : bullet ? 'bullet' : dash ? 'dash' : 'number',
    isDone: /[☑☒x]/i.test(box ?? ''),
    number: Number(number) || 0,
  };
}

/** Whether the lines are a list whose signs a tab sets apart, as word processors write one. Ticks stand in tables, too. */
export const isTabbedList = (lines: readonly string[]): boolean =>
  lines.every((line) => {
    const item = readItem(line);
    return item !== null && item.kind !== 'task' && /^\S+\t$/.test(item.signs);
  });
