/** Browsers that don't know it yet have neither; the first one is older. */
interface WithWeeks extends Intl.Locale {
  readonly weekInfo?: { firstDay: number };
  getWeekInfo?(): { firstDay: number };
}

/** The day that begins a week where the language is spoken, as people can choose it: 0 is Sunday, 1 Monday. */
export function weekStart(language = new Intl.DateTimeFormat().resolvedOptions().locale): 0 | 1 {
  const locale: WithWeeks = new Intl.Locale(language);
  const { firstDay } = locale.getWeekInfo?.() ?? locale.weekInfo ?? {};
  return firstDay === 1 ? 1 : 0;
}
