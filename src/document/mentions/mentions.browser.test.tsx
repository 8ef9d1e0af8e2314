/*
 * Runs page mentions through a real editor in the browser, with a workspace held in memory behind
 * it. Before each test a new workspace gets one page, `plan`. The test then calls `show` with
 * blocks that mention it, and the hook at the end closes that editor, so a test that never calls
 * `show` has nothing of its own to close. Most steps wait for the mention's link first, because
 * the name is loaded after the block is drawn.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { send } from '~/bridge/dispatch.ts';
import { convertBlockTo } from '~/editor/commands/convert_block.ts';
import { standardCommandShortcuts } from '~/editor/commands/standard_command_shortcuts.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import { caretAt, position, selectionIn } from '~/editor/core/selection.ts';
import { documentToMarkdown } from '~/editor/formats/markdown/write_markdown.ts';
import { copiedContent } from '~/editor/services/clipboard/copy_selection.ts';
import { pasteContent } from '~/editor/services/clipboard/paste_content.ts';
import { showEditor } from '~/editor/services/testing/show_editor.tsx';
import { WorkspaceInMemory } from '~/workspace/testing/workspace_in_memory.ts';
import { ViewLayoutPB, type ViewPB } from '~proto/folder_pb.ts';
import { customizeEditorStyle } from '../style/editor_style_customizer.ts';
import { insertInLine } from './insert_in_line.ts';
import { mentionAttributes } from './mention.ts';

let workspace: WorkspaceInMemory;
let plan: ViewPB;
let editor: ReturnType<typeof showEditor>;

beforeEach(async () => {
  workspace = await WorkspaceInMemory.start();
  plan = await makePage('Floor plan');
});
afterEach(() => editor.close());

/**
 * Throws when the page can't be made, so that a test stops here and not later at a link that never
 * appears.
 */
async function makePage(name: string): Promise<ViewPB> {
  const made = await send('CreateView', {
    parentViewId: workspace.id,
    name,
    layout: ViewLayoutPB.Document,
  });
  if (made.kind === 'failure') throw new Error(made.failure.msg);
  return made.value;
}

/**
 * A mention is stored as one letter with an attribute. The page's name is not in the document,
 * which is why a new name needs no edit.
 */
const mentionOf = ({ id }: Pick<ViewPB, 'id'>) => ({
  insert: '$',
  attributes: mentionAttributes({ type: 'page', pageId: id }),
});
const line = (...delta: object[]): NodeJson => ({ type: 'paragraph', data: { delta } });

function show(...blocks: NodeJson[]): void {
  editor = showEditor(blocks, {
    commandShortcuts: standardCommandShortcuts,
    editorStyle: customizeEditorStyle({ fontSize: 16, fontFamily: 'Poppins' }),
  });
}

/**
 * The match is exact, so the old name no longer finds the link once the page is renamed.
 */
const link = (name: string) => page.getByRole('link', { name, exact: true });
/**
 * Reads the first block only, as it would be stored.
 */
const text = () => editor.state.document.root.toJson().children![0]!.data!.delta;

test('a mention follows its page at once: a new name, the trash, its return, its end', async () => {
  show(line({ insert: 'Sizes are in ' }, mentionOf(plan), { insert: '.' }));
  await expect.element(link('Floor plan')).toBeVisible();
  await send('UpdateView', { viewId: plan.id, name: 'Walls' });
  await expect.element(link('Walls')).toBeVisible();
  await send('DeleteView', { items: [plan.id] });
  // The page is in the trash at this point, yet its mention keeps the name and still opens it.
  await link('Walls').click();
  expect(workspace.pages.at(-1)!.address).toContain(plan.id);
  await send('RestoreTrashItem', { id: plan.id });
  await expect.element(link('Walls')).toBeVisible();

  await send('DeleteView', { items: [plan.id] });
  await send('PermanentlyDeleteTrashItem', { items: [{ id: plan.id }] });
  await expect.element(page.getByRole('img', { name: 'This page no longer exists' })).toBeVisible();
  // The mention of a deleted page stays in the text: words, mention and full stop are still three
  // operations.
  expect(text()).toHaveLength(3);
});

test.each([
  ['left to right', 'see ', ' soon'],
  ['right to left', 'ראו ', ' בקרוב'],
])('%s, caret, Backspace, selection, copy and undo take it for one letter', async (_, before, after) => {
  const stored = [{ insert: before }, mentionOf(plan), { insert: after }];
  show(line(...stored));
  await expect.element(link('Floor plan')).toBeVisible();
  const { state, geometry } = editor;
  // Both texts before the mention have four letters, so it lies between offsets 4 and 5 in either
  // direction.
  const at = before.length;
  const left = (offset: number) => geometry.caretRect(position([0], offset))!.left;
  const { width } = link('Floor plan').element().getBoundingClientRect();
  // From right to left the caret behind the mention is further left than the one before it, hence
  // the absolute value. The two carets must be as far apart as the link is wide, to within half a
  // pixel.
  expect(Math.abs(left(at + 1) - left(at))).toBeCloseTo(width, 0);

  await state.updateSelectionWithReason(caretAt([0], at), { reason: 'uiEvent' });
  // Arrow keys go by what is seen, so the key that leads forward is taken from the caret's
  // measured places.
  const forward = left(at + 1) > left(at) ? 'ArrowRight' : 'ArrowLeft';
  await userEvent.keyboard(`{${forward}}`);
  expect(state.selection).toEqual(caretAt([0], at + 1));
  await userEvent.keyboard('{Backspace}');
  // With the mention gone, the words on both sides join into one operation.
  expect(text()).toEqual([{ insert: before + after }]);
  await userEvent.keyboard('{Control>}z{/Control}');
  expect(text()).toEqual(stored);

  state.selection = selectionIn([0], at, at + 1);
  const copied = copiedContent(state)!;
  // Other programs get the page's name as text, while the paste below brings back the mention
  // itself.
  expect(copied.text).toBe('Floor plan');
  state.selection = caretAt([0], 0);
  await pasteContent(state, copied);
  expect(text()).toEqual([mentionOf(plan), ...stored]);
  // The caret is right behind the pasted mention. The typed letter must not take over its
  // attribute, so `x` joins the plain words that follow.
  await userEvent.keyboard('x');
  expect(text()).toEqual([mentionOf(plan), { insert: `x${before}` }, ...stored.slice(1)]);
});

test('its words are said when the caret comes into its text, and each time that it passes', async () => {
  show(line({ insert: 'ab' }), line({ insert: 'ab' }, mentionOf(plan), { insert: 'cd' }));
  await expect.element(link('Floor plan')).toBeVisible();
  const said: string[] = [];
  const live = document.querySelector('[aria-live]')!;
  const hearing = new MutationObserver(() => said.push(live.textContent));
  hearing.observe(live, { childList: true });
  await editor.state.updateSelectionWithReason(caretAt([0], 2), { reason: 'uiEvent' });
  const heardAfter = async (key: string) => {
    said.length = 0;
    await userEvent.keyboard(`{${key}}`);
    // Observers are told of changes only after the running code, so the check waits for a frame
    // before it reads what was said.
    await new Promise(requestAnimationFrame);
    // Emptying the live region counts as a change too, but says nothing.
    return said.filter(Boolean);
  };
  expect(await heardAfter('ArrowDown')).toEqual(['Floor plan']);
  expect(await heardAfter('ArrowRight')).toEqual(['Floor plan']);
  expect(await heardAfter('ArrowLeft')).toEqual(['Floor plan']);
  // The caret goes from offset 2 to 1 here and passes only the letter `b`, so the mention isn't
  // said again.
  expect(await heardAfter('ArrowLeft')).toEqual([]);
  hearing.disconnect();
});

test('other programs get the words, and code holds nothing else', async () => {
  show(line({ insert: 'In ' }, mentionOf(plan)), { type: 'code', data: { delta: [] } });
  await expect.element(link('Floor plan')).toBeVisible();
  const { state } = editor;
  state.selection = caretAt([1]);
  // In a code block `insertInLine` writes the name as plain letters, without the attribute.
  insertInLine(state, mentionOf(plan).attributes);
  const { delta } = state.document.root.childAt(1)!;
  expect(delta!.operations).toEqual([{ insert: 'Floor plan' }]);
  state.selection = caretAt([0]);
  // Turning a paragraph into code does the same to a mention that is already there. The undo below
  // brings the mention back, and Markdown then writes its name.
  convertBlockTo(state, 'code');
  expect(text()).toEqual([{ insert: 'In Floor plan' }]);
  await userEvent.keyboard('{Control>}z{/Control}');
  expect(documentToMarkdown(state.document, state.blockTypes)).toContain('In Floor plan\n');
});
