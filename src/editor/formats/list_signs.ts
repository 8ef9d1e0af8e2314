/** What a line of plain text is in a list, as people and programs write one. */
export interface WrittenItem {
  /** The signs before its words, with the blanks around them. */
  readonly signs: string;
  /** How far in it stands. */
  readonly depth: number;
  /** A dash can belong to the words, as in "- 5 °C", and so can a number, as in "24. December". */
  readonly kind: 'task' | 'bullet' | 'dash' | 'number';
  readonly isDone: boolean;
  /**
   * Its number behind an item with this one, or at a list's start. Null when it doesn't count on: "24. December" and
   * "M. Dupont" are words.
   */
  readonly numberAfter: (last?: number) => number | null;
}

/** "☑ tea" or "- [x] tea", "• tea", "- tea", "3. tea" or "3) tea". Word processors have an "o" before a tab, too. */
const item =
  /^(\s*)(?:(?:[*-]\s+)?([☐☑☒]|\[[ xX]?\])|([•◦▪‣·●○■]|o(?=\t))|([*–-])|(\d{1,9}|[a-z]|[ivxlcdm]+|[IVXLCDM]+)[.)])\s+(?=\S)/;

export function readItem(line: string): WrittenItem | null {
  const found = item.exec(line);
  if (!found) return null;
  const [signs, blanks = '', box, bullet, dash, number] = found;
  return {
    signs,
    depth: blanks.length,
    kind: box ? 'task' : bullet ? 'bullet' : dash ? 'dash' : 'number',
    isDone: /[☑☒x]/i.test(box ?? ''),
    numberAfter: (last = 0) => {
      const next = last + 1;
      if (!number) return next;
      if (!/\d/.test(number))
        return [placeOfLetter(number), romanNumber(number)].includes(next) ? next : null;
      if (last === 0) return Number(number) || 1;
      // Markdown may have the same number before all of them.
      return Number(number) <= 1 || Number(number) === next ? next : null;
    },
  };
}

const placeOfLetter = (letter: string): number => (letter.length === 1 ? letter.charCodeAt(0) - 96 : 0);

const worth: Readonly<Record<string, number>> = { i: 1, v: 5, x: 10, l: 50, c: 100, d: 500, m: 1000 };
function romanNumber(letters: string): number {
  const digits = [...letters.toLowerCase()].map((letter) => worth[letter] ?? Number.NaN);
  return digits.reduce((sum, digit, index) => sum + (digit < digits[index + 1]! ? -digit : digit), 0);
}

/** Whether the lines are a list whose signs a tab sets apart, as word processors write one. Ticks stand in tables, too. */
export function isTabbedList(lines: readonly string[]): boolean {
  let lastLetter = 0;
  return lines.every((line) => {
    const item = readItem(line);
    if (item === null || item.kind === 'task' || !/^\S+\t$/.test(item.signs)) return false;
    const isLetter = item.kind === 'number' && !/\d/.test(item.signs);
    const number = isLetter ? (item.numberAfter(lastLetter) ?? item.numberAfter()) : 0;
    lastLetter = number ?? 0;
    return number !== null;
  });
}
