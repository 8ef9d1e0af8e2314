/*
 * Tries the menu without drawing it: a real editor state and command dispatcher, a workspace in
 * memory, and stubs for geometry and selection. The variables below are shared by the helpers and
 * made anew before each test. Letters go through `applyTyping`, which lets the shortcuts open the
 * menu, while `press` speaks to the menu alone. Where it returns false, a test that wants the
 * usual Enter must call `dispatcher.enter()` itself. Searches end later than the typing, so most
 * outcomes are polled.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { services } from '~/base/services.ts';
import { SettableState } from '~/base/store.ts';
import { send } from '~/bridge/dispatch.ts';
import { answerOf } from '~/database/testing/database_in_memory.ts';
import { enterShortcut } from '~/editor/commands/enter_shortcut.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { caretAt, type Selection, selectionIn } from '~/editor/core/selection.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import type { EditorGeometry } from '~/editor/services/geometry/editor_geometry.ts';
import { applyTyping } from '~/editor/services/input/typing.ts';
import { CommandDispatcher } from '~/editor/services/keyboard/command_dispatcher.ts';
import type { SelectionService } from '~/editor/services/selection/selection_service.ts';
import { editorWith } from '~/editor/services/testing/check_edit.ts';
import { block } from '~/editor/services/testing/stored_blocks.ts';
import { AppearanceSettings, appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';
import { PageTypeRegistry, pageTypesKey } from '~/workspace/pages/page_types.tsx';
import { WorkspaceInMemory } from '~/workspace/testing/workspace_in_memory.ts';
import { readAllViews } from '~/workspace/views/use_all_views.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { mentionsIn } from '../mentions_in.ts';
import { inlineActionShortcuts } from './inline_action_shortcuts.ts';
import { InlineActionsMenu } from './inline_actions_menu.ts';
import { itemsOf } from './menu_search.ts';

// Vitest lifts this above the imports, so modules that load the soft keyboard get this stub, whose
// height stays 0.
vi.mock('~/platform/soft_keyboard.ts', () => ({ softKeyboard: () => ({ height: 0 }) }));

let workspace: WorkspaceInMemory;
let state: EditorState;
let menu: InlineActionsMenu;
let dispatcher: CommandDispatcher;
/**
 * Stands in the stubbed selection service. A test sets it to say that a word is being composed,
 * and to null when the word is done.
 */
let composedWord: SettableState<Selection | null>;

beforeEach(async () => {
  // Just `Date` is faked, so real timers still drive the polling. The day is a Wednesday, from
  // which the expected dates follow: "friday" is March 14, "last friday" March 7 and "next friday"
  // March 21.
  vi.useFakeTimers({ now: new Date('2087-03-12T10:00'), toFake: ['Date'] });
  workspace = await WorkspaceInMemory.start();
  for (const [minutes, name] of ['Floor plan', 'Flowers'].entries()) {
    // The pages are made a minute apart, at 10:01 and 10:02, so that their order is certain: the
    // tests expect the newer "Flowers" first.
    vi.setSystemTime(new Date(`2087-03-12T10:0${minutes + 1}`));
    await send('CreateView', { parentViewId: workspace.id, name, layout: ViewLayoutPB.Document });
  }
  const looks = answerOf(await send('GetAppearanceSetting'));
  const formats = answerOf(await send('GetDateTimeSettings'));
  services.register(appearanceSettingsKey, () => new AppearanceSettings(looks, formats, defaultTheme));
  services.register(pageTypesKey, () => new PageTypeRegistry(new Map([[ViewLayoutPB.Grid, () => null]])));
  openBlock('paragraph');
});
afterEach(() => {
  vi.useRealTimers();
});

/**
 * Starts over with one empty block and the caret in it. State, menu and dispatcher are all
 * replaced, so a test may call this again halfway.
 */
function openBlock(type: string): void {
  state = editorWith([block(type, '')], caretAt([0]));
  // The menu stays hidden without a rectangle for the caret. An empty object is enough to open it,
  // as nothing here looks at the place.
  const geometry = { caretRect: () => ({}), textDirection: () => 'ltr' } as unknown as EditorGeometry;
  state.services.put(EditorServiceKeys.geometry, geometry);
  composedWord = new SettableState<Selection | null>(null);
  // Has to be there before `attach`, which looks the service up once to subscribe to the composed
  // word.
  state.services.put(EditorServiceKeys.selectionService, { composedWord } as unknown as SelectionService);
  menu = new InlineActionsMenu(state);
  menu.attach();
  dispatcher = new CommandDispatcher(state);
  dispatcher.shortcuts = { commands: [], characters: [...inlineActionShortcuts, enterShortcut] };
}

/**
 * Goes letter by letter, since a shortcut reacts to the single character that completes a sign.
 * Nothing is awaited in between, which is how tests get ahead of a search. The caret is read anew
 * each time because a letter moves it.
 */
function type(text: string): void {
  for (const letter of text) {
    const at = state.selection!.end.offset;
    applyTyping(state, dispatcher, { start: at, end: at, text: letter });
  }
}

/** Writes each in the place of the one before, as an input method does until the word is there. */
async function compose(...words: string[]): Promise<void> {
  // A second call goes on with the word still being composed. After "/" the word starts at 1, so
  // "quote" replaces everything from 1 to the caret, whatever was composed there before.
  const start = composedWord.state?.start.offset ?? state.selection!.end.offset;
  for (const text of words) {
    applyTyping(state, dispatcher, { start, end: state.selection!.end.offset, text });
    composedWord.state = selectionIn([0], start, start + text.length);
    // The answer is not used. Waiting for it gives the search for these letters time to run.
    await send('GetUserProfile');
  }
}

/**
 * Null means that the menu is closed, an empty array that it is open and has found nothing.
 */
const labels = () => menu.shown.state && itemsOf(menu.shown.state.groups).map(({ label }) => label);
const press = (key: string) => menu.press(key, false);
/**
 * A mention takes up one character of the text and reads as "$" here.
 */
const words = () => state.document.root.children.map(({ delta }) => delta!.toPlainText());
const mentioned = () => mentionsIn(state.document.root).map(({ mention }) => mention);

test.each([
  [
    '@',
    [
      'Flowers',
      'Floor plan',
      'Getting started',
      'Packing list',
      'Today',
      'Tomorrow',
      'Yesterday',
      'Tomorrow',
      'In one week',
    ],
  ],
  ['@flo', ['Flowers', 'Floor plan']],
  ['and (@floor', ['Floor plan']],
  ['+flow', ['Flowers']],
  ['[[PLAN', ['Floor plan']],
  ['@remind', ['Tomorrow', 'In one week']],
  ['@next friday', ['Mar 21, 2087', 'Mar 21, 2087']],
  ['@last friday', ['Mar 7, 2087']],
  ['@4/30/2087', ['Apr 30, 2087', 'Apr 30, 2087']],
  ['@day after tomorrow', ['Mar 14, 2087', 'Mar 14, 2087']],
  ['@first friday of may', []],
  ['@tomorrow', ['Tomorrow', 'Tomorrow']],
  ['@tomorrow at 15:00', ['Mar 13, 2087 03:00 PM', 'Mar 13, 2087 03:00 PM']],
  ['@15:00', []],
  ['@zzz', []],
])('"%s" finds %j', async (typed, found) => {
  type(typed);
  await expect.poll(labels).toEqual(found);
});

test.each(['a@b.c', '1 + 1', '+ ', '[]', '[words](address)', '@ home'])(
  '"%s" stays what it is',
  async (typed) => {
    type(typed);
    // Gives a search that should not have been started the time to show itself before the check.
    await send('GetUserProfile');
    expect([press('Enter'), labels()]).toEqual([false, null]);
    expect(words()).toEqual([typed]);
  },
);

test.each([
  '+1',
  '+2 points, see you tomorrow',
  '+Date night',
  '+Reminder: buy milk',
  'Meet @Ben on Tuesday',
])('"%s" stays as typed when Enter follows at once', async (typed) => {
  type(typed);
  // While a search is running the menu takes Enter and makes the new line itself once nothing has
  // fitted. Otherwise the key is passed on as the editor would get it. Both ways have to end
  // alike.
  if (!press('Enter')) dispatcher.enter();
  // If the menu is still waiting, this letter lands behind the typed text at first, as in "+1x".
  // The line is then split at 2, where Enter was pressed, and the letter moves down with the
  // caret.
  type('x');
  await expect.poll(words).toEqual([typed, 'x']);
});

/** While a test waits, its clock goes on. */
const isTomorrow = (date: Date) => date.toDateString() === 'Thu Mar 13 2087';

// `toMatchObject` compares just the fields given here, so the id of the page and the option for
// reminders are left open.
test.each([
  ['@floor', { type: 'page' }],
  ['[[plan', { type: 'page' }],
  ['@Tomorrow', { type: 'date', includeTime: false, date: expect.toSatisfy(isTomorrow) }],
  ['@sunday', { type: 'date', includeTime: false }],
  ['@friday at 15:00', { type: 'date', includeTime: true, date: new Date('2087-03-14T15:00') }],
  ['@4/30/2087', { type: 'date' }],
])('Enter takes what "%s" names', async (typed, mention) => {
  type(typed);
  press('Enter');
  await expect.poll(mentioned).toMatchObject([mention]);
});

test.each(['@', '@plan', '@row', '@sun', '@15:00', '@remind', '@unti'])(
  'Enter ends a line with "%s", unless an arrow key has chosen',
  async (typed) => {
    await send('CreateView', { parentViewId: workspace.id, layout: ViewLayoutPB.Document });
    type(typed);
    // Enter has to meet an open list here; otherwise the test would show nothing about what is
    // selected in it.
    await expect.poll(() => menu.shown.state !== null).toBe(true);
    if (!press('Enter')) dispatcher.enter();
    await expect.poll(words).toEqual([typed, '']);
  },
);

test('a whole name comes before longer ones, and the page around it tells which of many is meant', async () => {
  // Returns the id, so that a page can be made inside another: the second "Rome" lies in "School".
  const create = async (parentViewId: string, name: string) =>
    answerOf(await send('CreateView', { parentViewId, name, layout: ViewLayoutPB.Document })).id;
  for (const name of ['Rome trip', 'Rome', 'Rome (copy)']) await create(workspace.id, name);
  await create(await create(workspace.id, 'School'), 'Rome');
  await create(workspace.id, '');
  type('@');
  await expect.poll(labels).toContain('Rome (copy)');
  expect(labels()!.indexOf('Untitled')).not.toBe(0);
  type('rome');
  await expect.poll(labels).toEqual(['Rome', 'Rome', 'Rome trip', 'Rome (copy)']);
  // The query is now "rome scho". The second word fits no page called Rome by its name, but it
  // does fit the page around one of them.
  type(' scho');
  await expect.poll(labels).toEqual(['Rome']);
});

test('Enter takes a page that nobody has named by all of its first words', async () => {
  const documentId = answerOf(
    await send('CreateView', { parentViewId: workspace.id, layout: ViewLayoutPB.Document }),
  ).id;
  // `pageId` is the block at the root of the document, under which the paragraph is put. Its text
  // then serves as the label of the nameless page.
  const { pageId: parentId } = answerOf(await send('OpenDocument', { documentId }));
  const block = { id: 'a', ty: 'paragraph', data: JSON.stringify({ delta: [{ insert: 'Pay rise' }] }) };
  await send('ApplyAction', { documentId, actions: [{ payload: { block, parentId } }] });
  for (const [typed, line] of [
    ['@pay', ['@pay', '']],
    ['@pay rise', ['@pay', '$']],
  ] as const) {
    type(typed);
    await expect.poll(labels).toContain('Pay rise');
    if (!press('Enter')) dispatcher.enter();
    // The search may not be over yet.
    await expect.poll(words).toEqual(line);
  }
  expect(mentioned()).toMatchObject([{ type: 'page', pageId: documentId }]);
});

// The first mention covers 0 to 11 and the second starts at 11. When the first turns out to be
// none, the line is split there, and a second one that still waits has to follow into the new
// line, where its start becomes 0.
test('a mention that is typed while Enter waits for the line before it has its own line', async () => {
  type('+Date night');
  press('Enter');
  type('[[plan');
  press('Enter');
  type(' x');
  await expect.poll(words).toEqual(['+Date night', '$ x']);
});

test('behind words that are no mention, Enter begins the next task of a list', async () => {
  openBlock('todo_list');
  type('+Date night');
  // True shows that the menu has kept the key for itself, so the new task comes from the menu and
  // not from the dispatcher.
  expect(press('Enter')).toBe(true);
  const types = () => state.document.root.children.map(({ type }) => type);
  await expect.poll(types).toEqual(['todo_list', 'todo_list']);
});

// Null stands for a closed menu: in code, directly behind a letter, or once the text reads like a
// path. Blocks are found by other words than their label too, as "Formula" by "latex".
test.each([
  ['/latex', 'paragraph', ['Formula']],
  ['/tab', 'paragraph', [expect.stringMatching(/table$/i), 'New grid', 'Outline']],
  ['/table', 'paragraph', [expect.stringMatching(/table$/i), 'New grid', 'Outline']],
  ['/task', 'paragraph', ['Checkbox']],
  ['/reminder', 'paragraph', ['Date']],
  ['/LIST', 'paragraph', ['Checkbox', 'Bulleted', 'Numbered', 'Toggle']],
  ['a/', 'paragraph', null],
  ['/', 'code', null],
  ['and / or', 'paragraph', null],
  ['/etc/ha', 'paragraph', null],
])('"%s" in a %s offers the blocks %j', async (typed, kind, found) => {
  openBlock(kind);
  type(typed);
  await expect.poll(labels).toEqual(found);
});

// With "zzzz" 4 letters in a row have found nothing, and for blocks 3 are enough to close the
// menu.
test.each([
  ['quote', ['Quote']],
  ['zzzz', null],
])('the list stays whole until a word is composed to its end, as "%s"', async (word, found) => {
  type('/');
  await expect.poll(() => labels()?.length).toBeGreaterThan(9);
  const all = labels();
  await compose('ㄅ', 'ㄅㄧ', 'ㄅㄧㄠ', '標ㄊㄧ');
  // What is half composed finds nothing, so the menu falls back on the last search made without
  // composing, the one for "/" alone.
  expect(labels()).toEqual(all);
  await compose(word);
  // The end of the composition makes the menu judge again. While a word is composed, fruitless
  // letters don't close it.
  composedWord.state = null;
  await expect.poll(labels).toEqual(found);
});

test('a block takes the place of the letters by which it was found', async () => {
  type('/h2');
  await expect.poll(labels).toHaveLength(1);
  expect(press('Enter')).toBe(true);
  // The whole document is compared, to show that neither the letters "/h2" nor an empty paragraph
  // is left behind.
  expect(state.document.root.toJson().children).toEqual([{ type: 'heading', data: { level: 2, delta: [] } }]);
});

// If the search is still running, "Tea" first stands at 3 to 6 behind "/h2". The menu cuts out 0
// to 6, adds the heading and puts "Tea" back at its caret, which ends at 3.
test('whoever types faster than the list comes writes on in the new block', async () => {
  type('/h2');
  expect(press('Enter')).toBe(true);
  type('Tea');
  await expect.poll(words).toEqual(['Tea']);
  expect(state.document.root.childAt(0)!.type).toBe('heading');
  expect(state.selection).toEqual(caretAt([0], 3));
});

// In a line with other words a block must be named clearly, and "/dat" doesn't do that for "Date".
// "5 € " ends with a number and its unit, so the slash behind it counts as part of a price, even
// before the whole name.
test('in a line with words Enter adds a date only by its whole name, and none to a price', async () => {
  for (const [typed, line] of [
    ['Hand in /dat', 'Hand in /dat'],
    ['5 € /date', '5 € /date'],
    ['Hand in /date', 'Hand in $'],
  ]) {
    openBlock('paragraph');
    type(typed!);
    await expect.poll(labels).toContain('Date');
    press('Enter');
    expect(words()).toEqual([line]);
  }
});

test('an arrow key chooses a block in a line with words, too', async () => {
  type('25 km /h');
  await expect.poll(labels).not.toBeNull();
  // The list is open, yet "25 km " in front makes this a rate. Nothing is selected, so the menu
  // closes and leaves Enter to the text.
  expect([press('Enter'), words()]).toEqual([false, ['25 km /h']]);
  openBlock('paragraph');
  type('Look: /quo');
  await expect.poll(labels).toHaveLength(1);
  // The arrow key selects the single item, after which Enter no longer asks how well it was named.
  // As "Look: " stays in its line, the quote gets a line of its own.
  expect([press('ArrowDown'), press('Enter'), words()]).toEqual([true, true, ['Look: ', '']]);
  expect(state.document.root.childAt(1)!.type).toBe('quote');
});

test('keys go through the list, and the choice takes the place of all that was typed for it', async () => {
  type('see @flo');
  await expect.poll(labels).toHaveLength(2);
  // None of the five keys may reach the text. The last one chooses, and with that the menu is
  // closed, so the Enter at the end of the test is refused.
  expect(['ArrowDown', 'ArrowDown', 'ArrowUp', 'Tab', 'Enter'].map(press)).not.toContain(false);
  expect(words()).toEqual(['see $']);
  expect(mentioned()).toMatchObject([{ type: 'page' }]);
  expect(state.selection).toEqual(caretAt([0], 5));
  expect(press('Enter')).toBe(false);
});

test('whoever types faster than the search still gets what fits all letters, and nothing typed is lost', async () => {
  type('@flo');
  await expect.poll(labels).toHaveLength(2);
  type('or');
  press('Enter');
  type(' x ');
  await expect.poll(words).toEqual(['$ x ']);
  const plan = (await readAllViews()).find(({ name }) => name === 'Floor plan');
  expect(mentioned()).toEqual([{ type: 'page', pageId: plan!.id }]);
  expect(state.selection).toEqual(caretAt([0], 4));

  for (const typed of ['@flow', ' and @floor']) {
    type(typed);
    press('Enter');
  }
  await expect.poll(words).toEqual(['$ x $ and $']);

  type(' @zzz');
  press('Enter');
  type('y');
  await expect.poll(words).toEqual(['$ x $ and $ @zzz', 'y']);
});

// The menu acts on Enter when the search is over, so a search that throws has to come to an end as
// well, with nothing selected. Otherwise the line break would be lost.
test('when the search fails, Enter does what it always does', async () => {
  services.register(appearanceSettingsKey, () => {
    throw new Error('Some file is missing');
  });
  type('@flow');
  if (!press('Enter')) dispatcher.enter();
  type('x');
  await expect.poll(words).toEqual(['@flow', 'x']);
});

test('it goes by Escape, with its sign, when the caret leaves, and when nobody seems to want it', async () => {
  for (const leave of [
    () => press('Escape'),
    () => (state.selection = caretAt([0], 0)),
    () => (state.selection = null),
    () => type('z'.repeat(25)),
  ]) {
    // Two of the ways to leave move or remove the caret, so each round first puts it back at the
    // end of the line.
    state.selection = caretAt([0], words()[0]!.length);
    type(' @');
    await expect.poll(labels).toHaveLength(9);
    leave();
    await expect.poll(labels).toBeNull();
  }
});
