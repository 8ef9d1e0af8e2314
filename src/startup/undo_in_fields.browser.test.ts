/*
 * Drives real key presses in a browser against the field histories that the side-effect import
 * installs on the window. The first test walks at random through writing, typing, composing,
 * undoing and redoing, and then checks fixed examples. The other two cover several fields side by
 * side and a program that rewrites what was typed.
 */
import { expect, onTestFinished, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { seeded } from '~/base/testing/chance.ts';
import { compose } from '~/editor/commands/testing/editor_on_screen.tsx';
import './undo_in_fields.ts';

test.each(['input', 'textarea'] as const)(
  'undo and redo show nothing that never stood in an %s',
  async (name) => {
    const chance = seeded();
    const field = document.body.appendChild(document.createElement(name));
    onTestFinished(() => field.remove());
    // Every text that the program wrote with `write` or that an ordinary input event left behind.
    // Undo and redo may lead only to members of this set.
    const seen = new Set<string>();
    const write = (text: string) => {
      field.value = text;
      field.select();
      seen.add(text);
    };
    // Events of undo and redo are left out. Otherwise a wrong text brought back by them would
    // vouch for itself.
    field.addEventListener('input', (event) => {
      if (!(event as InputEvent).inputType.startsWith('history')) seen.add(field.value);
    });
    write('Ann');
    field.focus();
    const steps = {
      rewritten: async () => write(chance() < 0.5 ? 'Ann' : 'Bo'),
      // The text with "€" stands there only while the field has no focus and is not added to
      // `seen`, so an undo that brings it back fails the test.
      shownOtherwise: async () => {
        const { value } = field;
        field.blur();
        field.value = `€${value}`;
        field.focus();
        field.value = value;
      },
      typed: () => userEvent.keyboard('cd'),
      emptied: () => userEvent.keyboard('{Control>}a{/Control}{Delete}'),
      cancelled: async () => {
        await compose('k');
        await compose('');
      },
      undone: () => userEvent.keyboard('{Control>}z{/Control}'),
      redone: () => userEvent.keyboard('{Control>}y{/Control}'),
    };
    const done: string[] = [];
    for (let step = 0; step < 150; step++) {
      const names = Object.keys(steps) as (keyof typeof steps)[];
      const next = names[Math.floor(chance() * names.length)]!;
      await steps[next]();
      done.push(`${next}: ${field.value}`);
      // The message lists the last twelve steps with the text after each, which shows the way to a
      // failure.
      expect(seen, done.slice(-12).join(', ')).toContain(field.value);
    }
    write('Ann');
    await userEvent.keyboard('Smith');
    await steps.undone();
    expect(field.value).toBe('Ann');
    await steps.redone();
    expect(field.value).toBe('Smith');
    // Two deletions of the same kind are one step: "Smith" becomes "Smi", and a single undo gives
    // "Smith" again.
    await userEvent.keyboard('{Backspace}{Backspace}');
    await steps.undone();
    expect(field.value).toBe('Smith');
  },
);

test('undo and redo stay in the field where one writes', async () => {
  const fields = ['Ann', '45'].map(() => document.body.appendChild(document.createElement('input')));
  onTestFinished(() => fields.forEach((field) => void field.remove()));
  for (const [at, text] of ['Ann', '45'].entries()) {
    fields[at]!.focus();
    await userEvent.keyboard(text);
  }
  const texts = () => fields.map(({ value }) => value);
  // The second press finds nothing left to undo in the second field, and must not reach "Ann" in
  // the first.
  await userEvent.keyboard('{Control>}zz{/Control}');
  expect(texts()).toEqual(['Ann', '']);
  await userEvent.keyboard('{Control>}yy{/Control}');
  expect(texts()).toEqual(['Ann', '45']);
  fields[0]!.focus();
  await userEvent.keyboard('{Control>}z{/Control}');
  expect(texts()).toEqual(['', '45']);
});

test('what the program makes of typed words is undone and redone with them', async () => {
  const field = document.body.appendChild(document.createElement('textarea'));
  onTestFinished(() => field.remove());
  field.addEventListener('input', () => {
    if (field.value.includes('\n')) field.value = field.value.replace('\n', ' ');
  });
  field.value = 'Ann';
  field.select();
  await userEvent.keyboard('Bo{Enter}');
  expect(field.value).toBe('Bo ');
  // The line break is a step of its own, so the way back is "Bo ", "Bo", "Ann".
  await userEvent.keyboard('{Control>}zz{/Control}');
  expect(field.value).toBe('Ann');
  await userEvent.keyboard('{Control>}yy{/Control}');
  expect(field.value).toBe('Bo ');
});
