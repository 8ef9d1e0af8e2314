/*
 * Drives the real field in a browser against a small in-memory store, checking when `save` is
 * called and what the field shows meanwhile. `Name` subscribes to `stored`; `save` normally calls
 * `arrive`, so a saved text returns to the field as a new `text`, like one renamed elsewhere. The
 * setup draws `Name` and then fakes the timeouts, so the pause before a save ends only through
 * `pass`. Tests that need other markup around the field call `hide` first and set it anew, and the
 * teardown removes whatever was drawn last.
 */
import { useState, useSyncExternalStore } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { leaveUnsaved, putUnsavedAside } from '~/bridge/unsaved/unsaved.ts';
import { pop, pushForResult } from '../stack/navigation.ts';
import { showInTest } from '../stack/show_in_test.tsx';
import type { SaveDraft } from './draft.ts';
import { DraftTextField } from './draft_text_field.tsx';

/** A store far away: what is saved comes back as a notification. */
let stored = '';
let listeners: (() => void)[] = [];
/**
 * `stored` changes before anybody is told, because React reads the snapshot again as soon as a
 * listener runs.
 */
const arrive = (text: string) => {
  stored = text;
  for (const listener of listeners) listener();
};
const place = { kind: 'pageName', viewId: 'plan' } as const;
const save = vi.fn<SaveDraft>();

function Name() {
  const text = useSyncExternalStore(
    (listener) => {
      listeners.push(listener);
      return () => {
        // Makes a new array, so a listener that unsubscribes while `arrive` goes through the old
        // one makes it skip nobody.
        listeners = listeners.filter((other) => other !== listener);
      };
    },
    () => stored,
  );
  return <DraftTextField aria-label="Name" place={place} text={text} onSave={save} />;
}

/** Draws the field now in one element, now in another. */
let move = () => {};
function Moving() {
  const [isAside, setAside] = useState(false);
  move = () => setAside((was) => !was);
  // Another element type makes React take the whole subtree away and mount a new input, where a
  // changed attribute would keep the old one.
  const Place = isAside ? 'aside' : 'p';
  return (
    <Place>
      <Name />
    </Place>
  );
}

let hide = () => {};
beforeEach(async () => {
  stored = 'Plan';
  save.mockReset().mockImplementation((text) => arrive(text));
  hide = showInTest(<Name />);
  await expect.element(field()).toBeVisible();
  // Only these two are faked: microtasks still run by themselves, and `useGoingOn` needs one to
  // forget a field that nothing replaced.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
});
afterEach(() => {
  hide();
  vi.useRealTimers();
});

/** Time goes by only here: on a busy machine typing itself has pauses. */
const pass = (time: number) => vi.advanceTimersByTimeAsync(time);
const field = () => page.getByLabelText('Name');
const saved = () => save.mock.calls.map(([text]) => text);

test('what is typed is saved once, after a pause', async () => {
  await userEvent.type(field(), ' of');
  await pass(299);
  await userEvent.type(field(), ' all');
  // 598 ms have gone by in all, but only 299 since the last letter: each letter starts the pause
  // anew.
  await pass(299);
  expect(saved()).toEqual([]);
  await pass(1);
  expect(saved()).toEqual(['Plan of all']);
});

test('a text that arrives never replaces what is being typed, and shows once the field is left', async () => {
  await userEvent.type(field(), ' B');
  arrive('Renamed elsewhere');
  await expect.element(field()).toHaveValue('Plan B');
  await pass(300);
  expect(saved()).toEqual(['Plan B']);
  arrive('Renamed again');
  await expect.element(field()).toHaveValue('Plan B');
  // A click outside the field takes the focus from it, and the blur lets the stored text show
  // again.
  await userEvent.click(document.body, { position: { x: 200, y: 600 } });
  await expect.element(field()).toHaveValue('Renamed again');
});

test('a text that arrives in a blank field shows at once, and is written on', async () => {
  arrive('');
  await userEvent.click(field());
  arrive('Plan');
  await expect.element(field()).toHaveValue('Plan');
  await userEvent.keyboard(' B');
  await pass(300);
  expect(saved()).toEqual(['Plan B']);
});

test('leaving the page saves at once, before its opener goes on', async () => {
  const closed = pushForResult(() => (
    <DraftTextField aria-label="Title" place={null} text="" onSave={save} />
  ));
  await userEvent.type(page.getByLabelText('Title'), 'x');
  // Waits for `closed`, not for `pop`, so the check runs when the opener would go on. No faked
  // time passes, so the pause can't be what saved.
  void pop();
  await closed;
  expect(saved()).toEqual(['x']);
});

test('a failed save keeps the words and tries again', async () => {
  // Only the first call fails; the next falls back to `arrive` and succeeds.
  save.mockReturnValueOnce({ kind: 'failure' });
  await userEvent.type(field(), '!');
  await pass(300);
  expect(saved()).toEqual(['Plan!']);
  await userEvent.click(document.body, { position: { x: 200, y: 600 } });
  await expect.poll(saved).toEqual(['Plan!', 'Plan!']);
  await expect.element(field()).toHaveValue('Plan!');
});

test('words that were refused are only complained of when somebody leaves their field', async () => {
  save.mockReturnValue({ kind: 'failure' });
  const leaveField = () => userEvent.click(document.body, { position: { x: 200, y: 600 } });
  const wereTold = () => save.mock.calls.map(([, saving]) => saving?.wasTold);
  await userEvent.type(field(), '!');
  await leaveField();
  await expect.poll(wereTold).toEqual([false]);
  // The app goes into the background, or the page closes.
  window.dispatchEvent(new Event('pagehide'));
  await expect.poll(wereTold).toEqual([false, true]);
  // The store accepts from here on. The words are still unsaved, so entering and leaving the field
  // without typing sends them a third time.
  save.mockImplementation((text) => arrive(text));
  await userEvent.click(field());
  await leaveField();
  await expect.poll(wereTold).toEqual([false, true, false]);
});

test('words whose save failed never replace newer ones that were saved', async () => {
  let fail: (outcome: { kind: 'failure' }) => void = () => {};
  // Keeps the first save open until `fail` is called, by which time the pause after the newer text
  // is over too.
  save.mockReturnValueOnce(new Promise((resolve) => (fail = resolve)));
  await userEvent.type(field(), ' B');
  await pass(300);
  await userEvent.type(field(), '!');
  await pass(300);
  fail({ kind: 'failure' });
  await userEvent.click(document.body, { position: { x: 200, y: 600 } });
  // Leaves time for a mistaken second try of 'Plan B', which would show as a further call.
  await pass(1000);
  expect(saved()).toEqual(['Plan B', 'Plan B!']);
  await expect.element(field()).toHaveValue('Plan B!');
});

test('a word is saved when it is composed, not before', async () => {
  await userEvent.click(field());
  const session = cdp() as unknown as { send: (method: string, parameters: object) => Promise<void> };
  // Begins a composition and leaves it open; the 400 ms that follow are longer than the pause, yet
  // nothing may be saved.
  await session.send('Input.imeSetComposition', { text: 'に', selectionStart: 1, selectionEnd: 1 });
  await pass(400);
  expect(saved()).toEqual([]);
  arrive('Renamed elsewhere');
  await session.send('Input.insertText', { text: '日' });
  await expect.element(field()).toHaveValue('Plan日');
  await pass(300);
  expect(saved()).toEqual(['Plan日']);
});

test('what isn’t stored yet is put aside when the app ends, a secret never', async () => {
  const left = () => Object.values(localStorage).filter((text) => text.includes('"kind":"text"'));
  let finish = () => {};
  // Every save hangs, and `finish` answers only the latest one.
  save.mockImplementation(() => new Promise((resolve) => (finish = resolve)));
  void pushForResult(() => <DraftTextField aria-label="Key" place={null} text="" onSave={save} />);
  await userEvent.type(page.getByLabelText('Key'), 'sk-1');
  putUnsavedAside();
  expect(left()).toEqual([]);
  await pop();

  await userEvent.type(field(), ' B');
  await pass(300);
  await userEvent.type(field(), '!');
  putUnsavedAside();
  // `from` names both texts that the store may hold by then: 'Plan', and 'Plan B', whose save has
  // no answer yet.
  expect(left().map((text) => JSON.parse(text))).toEqual([
    { kind: 'text', place, from: ['Plan', 'Plan B'], text: 'Plan B!' },
  ]);
  finish();
  await pass(300);
  // The first answer was for 'Plan B'. This one is for 'Plan B!', sent since then, and only after
  // it does the entry go.
  finish();
  await expect.poll(left).toEqual([]);
  leaveUnsaved();
});

test('whoever writes goes on in the middle of a word when the field is drawn in another place', async () => {
  // Two fields labelled 'Name' would make the locator ambiguous.
  hide();
  hide = showInTest(<Moving />);
  await userEvent.click(field());
  await userEvent.keyboard('{Home}Grad');
  const first = field().element();
  move();
  // Typing goes on only once the old input is really gone, so the next letters must land in its
  // successor.
  await expect.poll(() => first.isConnected).toBe(false);
  await userEvent.keyboard('e ');
  move();
  await expect.poll(() => document.querySelector('p')).not.toBeNull();
  await userEvent.keyboard('A ');
  // The caret stands at 4 in 'GradPlan', then at 6 in 'Grade Plan'. Had it jumped to the end, this
  // would read 'GradPlane A '.
  await expect.element(field()).toHaveValue('Grade A Plan');
  await pass(300);
  expect(saved().at(-1)).toBe('Grade A Plan');
});

test('the Enter that ends a text presses nothing that gets the focus by it', async () => {
  hide();
  const pressed = vi.fn();
  const goBack = () => (button().element() as HTMLElement).focus();
  const button = () => page.getByRole('button', { name: 'Rename' });
  hide = showInTest(
    <>
      <button type="button" onClick={pressed}>
        Rename
      </button>
      <DraftTextField aria-label="Name" place={null} text="Plan" onSave={save} onSubmitted={goBack} />
    </>,
  );
  await userEvent.click(field());
  // The focus moves during keydown, so without `preventDefault` the same key would click the
  // button.
  await userEvent.keyboard('{Enter}');
  await expect.element(button()).toHaveFocus();
  expect(pressed).not.toHaveBeenCalled();
});

test('a wrapped text takes several lines and stays one: Enter ends it, also where the keyboard doesn’t name the key', async () => {
  hide();
  const submitted = vi.fn();
  hide = showInTest(
    <div style={{ width: 80 }}>
      <DraftTextField
        lines="wrapped"
        aria-label="Name"
        place={null}
        text=""
        onSave={save}
        onSubmitted={submitted}
      />
    </div>,
  );
  await userEvent.click(field());
  const height = () => field().element().clientHeight;
  // Measured while the field is empty, as the height of one line.
  const line = height();
  await userEvent.keyboard('Compare all the prices');
  expect(height()).toBeGreaterThan(1.9 * line);
  await userEvent.keyboard('{Enter}');
  // Sends an input event of type `insertLineBreak` without any keydown, so the change handler has
  // to submit.
  document.execCommand('insertLineBreak');
  expect(submitted.mock.calls).toEqual([['Compare all the prices'], ['Compare all the prices']]);
  // A pasted-in line break, with the blanks around it, becomes one space.
  document.execCommand('insertText', false, '\nof lamps');
  await expect.element(field()).toHaveValue('Compare all the prices of lamps');
});
