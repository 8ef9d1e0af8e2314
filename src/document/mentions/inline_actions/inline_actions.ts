import { addDays, onDay } from '~/base/calendar_day.ts';
import { findWords, plainLetters } from '~/base/find_words.ts';
import { readDay } from '~/base/writing/read_day.ts';
import { givenName } from '~/bridge/protocol/given_name.ts';
import { type DateFormats, formatDateWithTime } from '~/settings/format_date.ts';
import { currentWriting, t } from '~/ui_kit/translations/index.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import { ownName, viewName } from '~/workspace/views/view_icon.tsx';
import type { BlockTile } from '../../toolbar/block_tiles.ts';
import { dateOf, type Mention } from '../mention.ts';

/** One thing that can be mentioned. */
interface MentionItem {
  readonly label: string;
  /** Whether the letters name it so clearly that Enter takes it, though no key has chosen it. */
  readonly isNamed: boolean;
  readonly mention: Mention;
  /** For a page. */
  readonly view?: View;
}

/** One that can be added, such as a table. */
interface BlockItem {
  readonly label: string;
  /** Whether the letters are all of its name, or of another word for it. */
  readonly isNamed: boolean;
  readonly tile: BlockTile;
}

export type InlineActionsMenuItem = MentionItem | BlockItem;

export interface InlineActionsResult {
  readonly title: string;
  readonly results: readonly InlineActionsMenuItem[];
  /** This group comes first when the query begins with one of these words. */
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
  readonly named?: NamedDate;
}

interface NamedDate {
  readonly date: Date;
  /** Whether a time was named, too. */
  readonly includeTime: boolean;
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

function pagesFor(query: string, views: readonly View[]): InlineActionsResult {
  const wanted = plainLetters(query);
  const isWhole = (view: View) => query !== '' && plainLetters(ownName(view)) === wanted;
  // A page is named by the beginning of its own name, but not of its first words or of a placeholder.
  const isNamed = (view: View) =>
    query !== '' && (isWhole(view) || plainLetters(givenName(view)).startsWith(wanted));
  const isFound = findWords(query);
  const named = views.filter((view) => isFound(viewName(view)));
  const found =
    named.length > 0
      ? named
      : withPlaces(views)
          .filter(({ name }) => isFound(name))
          .map(({ view }) => view);
  return {
    title: t('inlineActions.pageReference'),
    // Each is there once, where it comes first.
    results: [...new Set([...found.filter(isWhole), ...found.filter(isNamed), ...found])]
      .slice(0, mostPages)
      .map((view) => ({
        label: viewName(view),
        isNamed: isNamed(view),
        view,
        mention: { type: 'page', pageId: view.id },
      })),
  };
}

/** Each page with its own name and that of the page around it, to search in both: several pages may have one name. */
function withPlaces(views: readonly View[]): { readonly view: View; readonly name: string }[] {
  const names = new Map(views.map((view) => [view.id, viewName(view)]));
  return views.map((view) => ({ view, name: `${names.get(view.id)} ${names.get(view.parentViewId) ?? ''}` }));
}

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
  const { named, ...others } = search;
  const coming = named && named.date > search.now ? { ...others, named } : others;
  const results = daysFor(query, coming, fixed, words).map((item) => ({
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
  { now, formats, named }: Search,
  always: Readonly<Record<string, number>>,
  groupWords: readonly string[],
): MentionItem[] {
  const write = ({ date, includeTime }: NamedDate) => formatDateWithTime(date, includeTime, formats);
  const item = (day: NamedDate, label: string, isNamed: boolean): MentionItem => ({
    label: capitalize(label),
    isNamed,
    mention: { ...dateOf(day.date), includeTime: day.includeTime } as Mention,
  });
  const wanted = plainLetters(query);
  const entries = Object.entries(always);
  const matching = entries.filter(([name]) => plainLetters(name).includes(wanted));
  const isForAll = matching.length === 0 && groupWords.some((word) => plainLetters(word).startsWith(wanted));
  const shown = (isForAll ? entries : matching).map(([name, days]) => ({
    name,
    day: { date: addDays(now, days), includeTime: false },
  }));
  const known = new Set(shown.map(({ day }) => write(day)));
  const written = readDay(query, { dateFormat: formats.dateFormat as number, locale: currentWriting() });
  const read = new Map(
    [named, written && { date: onDay(now, written), includeTime: false }].flatMap((day) =>
      day ? [[write(day), day]] : [],
    ),
  );
  return [
    ...[...read]
      .filter(([label]) => !known.has(label))
      .map(([label, day]) => item(day, label, isWholeName(query))),
    ...shown.map(({ name, day }) => item(day, name, plainLetters(name) === wanted)),
  ];
}

/** "Sun", "Mar" and "Mai" may be people: of a single word, only a whole name means a day. */
const isWholeName = (query: string): boolean =>
  /[\s\p{N}]/u.test(query) || dayNames(currentWriting()).some((name) => query.includes(name));

const dayNames = (locale: string): string[] =>
  [locale, 'en'].flatMap((each) => {
    const near = new Intl.RelativeTimeFormat(each, { numeric: 'auto' });
    const weekday = new Intl.DateTimeFormat(each, { weekday: 'long' });
    return [
      ...[-2, -1, 0, 1, 2].map((days) => near.format(days, 'day')),
      ...[1, 2, 3, 4, 5, 6, 7].map((day) => weekday.format(new Date(2001, 0, day))),
    ].map((name) => name.toLowerCase());
  });

const capitalize = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);
