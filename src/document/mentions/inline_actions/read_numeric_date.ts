/** Reads a day written in numbers, in the order of the language: "3/12/2087" in English, "2087. 3. 12." in Korean. */
export function readNumericDate(text: string, format: Intl.DateTimeFormat): Date | undefined {
  const written = /^\s*(\d{1,4})[^\d\s]{1,2}\s?(\d{1,2})[^\d\s]{1,2}\s?(\d{1,4})\.?\s*$/.exec(text);
  const numbers = written?.slice(1).map(Number);
  if (!numbers) return undefined;
  const parts = format.formatToParts().map(({ type }) => type);
  const order = parts.filter((type) => type === 'year' || type === 'month' || type === 'day');
  const read = (type: (typeof order)[number]) => numbers[order.indexOf(type)] ?? 0;
  const [year, month, day] = [read('year'), read('month'), read('day')];
  const date = new Date();
  date.setFullYear(year, month - 1, day);
  // "2/31/2087" names no day.
  return year > 99 && date.getMonth() === month - 1 && date.getDate() === day ? date : undefined;
}
