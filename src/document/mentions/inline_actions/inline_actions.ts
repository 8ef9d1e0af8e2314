import { addDays, onDay } from '~/base/calendar_day.ts';
import { readDay } from '~/base/writing/read_day.ts';
import { type DateFormats, formatDateWithTime } from '~/settings/format_date.ts';
import { currentWriting, t } from '~/ui_kit/translations/index.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import { viewName } from '~/workspace/views/view_icon.tsx';
import type { BlockTile } from '../../toolbar/block_tiles.ts';
import { dateOf, type Mention } from '../mention.ts';

/** One thing that can be mentioned. */
interface MentionItem {
  readonly label: string;
  readonly mention: Mention;
  /** For a page. */
  readonly view?: View;
}

/** One that can be added, such as a table. */
interface BlockItem {
  readonly label: string;
  readonly tile: BlockTile;
}

export type InlineActionsMenuItem = MentionItem | BlockItem;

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
  /** How the person has dates written. */
  readonly formats: DateFormats;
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
  const fixed = {
    [t('relativeDates.today')]: 0,
    [t('relativeDates.tomorrow')]: 1,
    [t('relativeDates.yesterday')]: -1,
  };
  return { title, results: daysFor(query, search, fixed, [title]) };
}

function remindersFor(query: string, search: Search): InlineActionsResult {
  const title = t('inlineActions.reminder.groupTitle');
  const words = [title, t('inlineActions.reminder.shortKeyword')];
  const fixed = { [t('relativeDates.tomorrow')]: 1, [t('relativeDates.oneWeek')]: 7 };
  const { now, namedDate } = search;
  const coming = namedDate && namedDate > now ? namedDate : undefined;
  const results = daysFor(query, { ...search, namedDate: coming }, fixed, words).map((item) => ({
    ...item,
    mention: { ...item.mention, reminderOption: 'atTimeOfEvent' } as Mention,
  }));
  return { title, startsWithKeywords: words.map((word) => word.toLowerCase()), results };
}

/**
 * The days that the query names come first, and each day once. Behind them come those that always are to be had, so
 * many days from now. A word for the whole group brings all of these, but only alone: who writes "Date night" wants no
 * date.
 */
function daysFor(
  query: string,
  { now, formats, namedDate }: Search,
  always: Readonly<Record<string, number>>,
  groupWords: readonly string[],
): MentionItem[] {
  const write = (date: Date) => formatDateWithTime(date, false, formats);
  const item = (date: Date, label: string) => ({ label: capitalize(label), mention: dateOf(date) });
  const entries = Object.entries(always);
  const matching = entries.filter(([name]) => name.toLowerCase().includes(query));
  const isForAll = matching.length === 0 && groupWords.some((word) => word.toLowerCase().startsWith(query));
  const shown = (isForAll ? entries : matching).map(([name, days]) => ({ name, date: addDays(now, days) }));
  const known = new Set(shown.map(({ date }) => write(date)));
  const written = readDay(query, { dateFormat: formats.dateFormat as number, locale: currentWriting() });
  const named = new Map(
    [namedDate, written && onDay(now, written)].flatMap((date) => (date ? [[write(date), date]] : [])),
  );
  return [
    ...[...named].filter(([day]) => !known.has(day)).map(([day, date]) => item(date, day)),
    ...shown.map(({ name, date }) => item(date, name)),
  ];
}

const capitalize = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);
