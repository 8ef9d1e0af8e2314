/*
 * Runs the AI writer's panel in a browser, over an editor with three paragraphs whose empty middle
 * one has the caret. Each call of `fetch` ends up in `requests` as an open stream, and the test
 * decides when text comes, ends or breaks off. The tests then compare what the panel shows with
 * what the document holds, since an answer is first only a preview. `ask` sends the first prompt
 * of a test; later requests are started with the panel's buttons.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { services } from '~/base/services.ts';
import { createTransaction } from '~/editor/core/editor_state.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { nextFrame, showEditor } from '~/editor/services/testing/show_editor.tsx';
import { type UserProfile, userProfileKey } from '~/user/user_profile.ts';
import { AIPanels, aiWriterTile } from './ai_panels.tsx';

// Vitest lifts this call above the imports, so the panels already load with these servers.
vi.mock('./ai_servers.ts', () => ({
  openAIServer: 'https://ai.example/',
  openAIModel: 'm',
  hasWritingAI: true,
  stabilityAIServer: undefined,
}));

/** Answers as long as the test says. */
class Request {
  readonly prompt: string;
  readonly signal: AbortSignal;
  #control!: ReadableStreamDefaultController<Uint8Array>;
  /**
   * `start` runs while the stream is being constructed, so `#control` is set before anyone can
   * call `say`. It has to be declared above this field: a private field can't be written before it
   * exists.
   */
  readonly answer = new Response(new ReadableStream({ start: (control) => void (this.#control = control) }));

  constructor({ body, signal }: RequestInit) {
    this.prompt = JSON.parse(body as string).prompt;
    this.signal = signal!;
    // The mocked `fetch` doesn't heed the signal, so an abort has to break the stream here, as it
    // would break a real response. After `end` this does nothing, as a closed stream ignores
    // errors.
    this.signal.addEventListener('abort', () => this.fail());
  }

  say(text: string): void {
    // One server-sent event for each call: `say('Dear')` sends `data:
    // {"choices":[{"text":"Dear"}]}` and a blank line, which ends the event.
    this.#control.enqueue(new TextEncoder().encode(`data: ${JSON.stringify({ choices: [{ text }] })}\n\n`));
  }

  end = (): void => this.#control.close();
  fail = (): void => this.#control.error(new Error('The line is gone'));
}

let editor: ReturnType<typeof showEditor>;
let requests: Request[];
beforeEach(async () => {
  requests = [];
  // It has a state from the start, so that no client needs to call `load`, which this object
  // lacks.
  services.register(userProfileKey, () => ({ state: { openaiKey: '' } }) as UserProfile);
  vi.spyOn(window, 'fetch').mockImplementation(async (_, options) => {
    requests.push(new Request(options!));
    return requests.at(-1)!.answer;
  });
  editor = showEditor([paragraph('above'), paragraph(''), paragraph('below')], { overlay: <AIPanels /> });
  editor.state.selection = caretAt([1]);
  // The caret must be set before, as the tile reads the selection at once. The panel itself is
  // imported on demand and comes later, which is why `ask` waits for its field.
  aiWriterTile.insert!(editor.state);
});
afterEach(async () => {
  editor.close();
  vi.restoreAllMocks();
  await services.reset();
});

const texts = () => editor.state.document.root.children.map(({ delta }) => delta!.toPlainText());
const button = (name: string) => page.getByRole('button', { name, exact: true });
const field = () => page.getByRole('textbox', { name: 'Ask AI to write something' });

async function ask(prompt: string): Promise<Request> {
  await expect.element(field()).toHaveFocus();
  await userEvent.keyboard(`${prompt}{Enter}`);
  // Holds only for the first request of a test, as the list keeps the earlier ones.
  await expect.poll(() => requests).toHaveLength(1);
  return requests[0]!;
}

test('what one has written stays in sight while the answer comes below it', async () => {
  // This paragraph has text, unlike the one the panel was opened for at first, so the answer must
  // not cover it.
  editor.state.selection = caretAt([0]);
  aiWriterTile.insert!(editor.state);
  (await ask('More')).say('Dear all');
  await expect.element(page.getByText('Dear all')).toBeVisible();
  const own = page.getByText('above').element().getBoundingClientRect();
  expect(page.getByText('Dear all').element().getBoundingClientRect().top).toBeGreaterThanOrEqual(own.bottom);
});

test.each([
  ['line by line', 1],
  ['at once', 30],
])('the buttons stay in sight when a long answer comes %s and becomes blocks', async (_, atOnce) => {
  const request = await ask('A list');
  const lines = Array.from({ length: 30 }, (_, item) => `# ${item + 1}\n`);
  // With 1 this runs 30 times, a line each; with 30 it runs once and sends all lines together.
  for (let said = atOnce; said <= 30; said += atOnce) {
    request.say(lines.slice(said - atOnce, said).join(''));
    await expect.element(page.getByText(`# ${said}`, { exact: true })).toBeInTheDocument();
  }
  await expect.element(button('Cancel')).toBeInViewport();
  request.end();
  // 30 lines become 30 blocks in place of the empty paragraph, and with "above" and "below" that
  // makes 32.
  await expect.poll(() => texts().length).toBe(32);
  await expect.element(button('Keep')).toBeInViewport();

  // Whoever reads the beginning stays there while the text moves.
  editor.place.dispatchEvent(new WheelEvent('wheel', { bubbles: true }));
  // The wheel event before this has ended the following; otherwise the card could pull the page
  // back down to itself.
  editor.scroll.jumpTo(0);
  const transaction = createTransaction(editor.state);
  // Blocks put in above the card push it further down, which must not move the page.
  for (let line = 0; line < 10; line++) transaction.insertNode([2], paragraphNode({ text: 'more' }));
  editor.state.apply(transaction);
  await nextFrame();
  await nextFrame();
  expect(editor.scroll.dy).toBe(0);
});

test('an answer comes into the text when it is whole, can be had anew, and goes alone', async () => {
  const first = await ask('A note');
  expect(first.prompt).toBe('A note');
  first.say('\n\nDear ');
  first.say('all\nBye');
  await expect.element(page.getByText('Dear all')).toBeVisible();
  // Until the answer is whole, it is only a preview and the document stays as it was.
  expect(texts()).toEqual(['above', '', 'below']);
  first.end();
  await expect.element(button('Keep')).toBeVisible();
  // The line breaks at the beginning are dropped, while the one within the text stays in the same
  // block.
  expect(texts()).toEqual(['above', 'Dear all\nBye', 'below']);

  // Somebody writes around it meanwhile.
  const transaction = createTransaction(editor.state);
  // Moves the answer from [1] to [2], so a rewrite that relied on the old path would hit the wrong
  // block.
  transaction.insertNode([1], editor.state.getNodeAtPath([0])!.copyWith());
  editor.state.apply(transaction);

  await userEvent.click(button('Rewrite'));
  await expect.poll(() => requests).toHaveLength(2);
  expect(requests[1]!.prompt).toContain('(Dear all\nBye) to the query (A note)');
  requests[1]!.fail();
  await expect.element(page.getByRole('alert')).toHaveTextContent('gave no answer');
  // A failed rewrite leaves the former answer in place.
  expect(texts()).toEqual(['above', 'above', 'Dear all\nBye', 'below']);

  await userEvent.click(button('Rewrite'));
  await expect.poll(() => requests).toHaveLength(3);
  requests[2]!.say('Hello');
  requests[2]!.end();
  await expect.poll(texts).toContain('Hello');
  expect(texts()).toEqual(['above', 'above', 'Hello', 'below']);
  await userEvent.click(button('Discard'));
  expect(texts()).toEqual(['above', 'above', '', 'below']);
  // Discarding empties the block but keeps it, with the caret where it now stands.
  expect(editor.state.selection).toEqual(caretAt([2]));
  await expect.element(button('Keep')).not.toBeInTheDocument();
});

test('what has come before a cancel stays, and an undo takes it back with the panel', async () => {
  const request = await ask('A note');
  request.say('Dear');
  await expect.element(page.getByText('Dear')).toBeVisible();
  await userEvent.click(button('Cancel'));
  await expect.element(button('Keep')).toBeVisible();
  expect(request.signal.aborted).toBe(true);
  expect(texts()).toEqual(['above', 'Dear', 'below']);
  // A single undo must take back the text that was kept.
  editor.state.undoManager.undo();
  expect(texts()).toEqual(['above', '', 'below']);
  await expect.element(button('Keep')).not.toBeInTheDocument();
});

test('after a failure the prompt is still there; a page that closes ends its request', async () => {
  const request = await ask('A note');
  request.fail();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await expect.element(field()).toHaveValue('A note');
  await userEvent.click(button('Write'));
  await expect.poll(() => requests).toHaveLength(2);
  // `afterEach` closes the editor once more, so closing has to bear being called twice.
  editor.close();
  expect(requests[1]!.signal.aborted).toBe(true);
  expect(texts()).toEqual(['above', '', 'below']);
});

test('an empty card goes when somebody writes elsewhere, and one with a prompt stays', async () => {
  await expect.element(field()).toHaveFocus();
  await userEvent.keyboard('A');
  editor.state.selection = caretAt([2]);
  await expect.element(field()).toHaveValue('A');
  await userEvent.fill(field(), '');
  // The same move of the caret as before, but now without a prompt, so the card goes and must
  // leave the selection alone.
  editor.state.selection = caretAt([0]);
  await expect.element(field()).not.toBeInTheDocument();
  expect(editor.state.selection).toEqual(caretAt([0]));
});
