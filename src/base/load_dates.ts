/** Has `Intl` ready to write the dates of a language, also in a browser that doesn't know them. */
export async function loadDates(language: string): Promise<void> {
  if (/^eu\b/.test(language)) await import('./basque_dates.ts');
}
