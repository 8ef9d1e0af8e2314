import { addDays } from '~/base/calendar_day.ts';
import { dateFormat, t } from '~/ui_kit/translations/index.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import { viewName } from '~/workspace/views/view_icon.tsx';
import { dateOf, type Mention } from '../mention.ts';
import { readNumericDate } from './read_numeric_date.ts';

/** One thing that can be mentioned. */
export interface InlineActionsMenuItem {
  readonly label: string;
  readonly mention: Mention;
  /** For a page. */
  readonly view?: View;
}

export interface InlineActionsResult {
  readonly title: string;
  readonly results: readonly InlineActionsMenuItem[];
  /** Whoever begins with one of these words wants this group first. */
  readonly startsWithKeywords?: readonly string[];
}

interface Search {
  readonly query: string;
  /** Without the page in which one writes. */
  readonly views: readonly View[];
  readonly now: Date;
  /** The day that the core has read in the query. */
  readonly namedDate?: Date;
}

const mostPages = 5;

/** What fits the letters that somebody has typed, in groups. None is empty. */
export function findInlineActions(search: Search): readonly InlineActionsResult[] {
  const query = search.query.toLowerCase();
  const startsAsWanted = ({ startsWithKeywords = [] }: InlineActionsResult) =>
    startsWithKeywords.filter((keyword) => query.startsWith(keyword)).length;
  return [pagesFor(query, search.views), datesFor(query, search), remindersFor(query, search)]
    .filter(({ results }) => results.length > 0)
    .sort((a, b) => startsAsWanted(b) - startsAsWanted(a));
}

const pagesFor = (query: string, views: readonly View[]): InlineActionsResult => ({
  title: t('inlineActions.pageReference'),
  results: views
    .filter((view) => viewName(view).toLowerCase().includes(query))
    .slice(0, mostPages)
    .map((view) => ({ label: viewName(view), view, mention: { type: 'page', pageId: view.id } })),
});

function datesFor(query: string, search: Search): InlineActionsResult {
  const title = t('inlineActions.date');
  const { now } = search;
  const fixed = [
    dayItem(now, t('relativeDates.today')),
    dayItem(addDays(now, 1), t('relativeDates.tomorrow')),
    dayItem(addDays(now, -1), t('relativeDates.yesterday')),
  ];
  const { namedDate } = search;
  return { title, results: daysFor(query, fixed, [title.toLowerCase()], namedDate) };
}

function remindersFor(query: string, { now, namedDate }: Search): InlineActionsResult {
  const title = t('inlineActions.reminder.groupTitle');
  const startsWithKeywords = [title, t('inlineActions.reminder.shortKeyword')].map((word) =>
    word.toLowerCase(),
  );
  const fixed = [
    dayItem(addDays(now, 1), t('relativeDates.tomorrow')),
    dayItem(addDays(now, 7), t('relativeDates.oneWeek')),
  ];
  const coming = namedDate && namedDate > now ? namedDate : undefined;
  const results = daysFor(query, fixed, startsWithKeywords, coming).map((item) => ({
    ...item,
    mention: { ...item.mention, reminderOption: 'atTimeOfEvent' } as Mention,
  }));
  return { title, startsWithKeywords, results };
}

/** The days that the query names come first, and each day once. A word for the whole group brings all of it. */
function daysFor(
  query: string,
  fixed: readonly DayItem[],
  groupWords: readonly string[],
  namedDate: Date | undefined,
): InlineActionsMenuItem[] {
  const matching = fixed.filter(({ label, day }) => `${label}\n${day}`.toLowerCase().includes(query));
  const isForAll =
    matching.length === 0 && groupWords.some((word) => word.startsWith(query) || query.startsWith(word));
  const days = isForAll ? fixed : matching;
  const named = new Map<string, DayItem>();
  for (const date of [namedDate, readNumericDate(query, dateFormat({}))]) {
    const item = date && dayItem(date, dayText(date));
    if (item && !days.some(({ day }) => day === item.day)) named.set(item.day, item);
  }
  return [...named.values(), ...days];
}

interface DayItem extends InlineActionsMenuItem {
  /** In the short form of the person's language. */
  readonly day: string;
}

const dayText = (date: Date): string => dateFormat({}).format(date);

const dayItem = (date: Date, label: string): DayItem => ({
  label: label.charAt(0).toUpperCase() + label.slice(1),
  day: dayText(date),
  mention: dateOf(date),
});
