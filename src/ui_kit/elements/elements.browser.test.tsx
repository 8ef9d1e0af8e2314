/*
 * Draws the kit's controls in a real browser and checks what depends on its layout, focus and
 * events: where a finger hits, where letters stand, how high a field grows. `show` mounts a test's
 * content in a new host and keeps the React root in `root`; `afterEach` unmounts it and empties
 * the page, which lets the tests search the whole document. Input comes from `page` and
 * `userEvent`, or is dispatched by hand where a test needs exact coordinates or a flag such as
 * `isComposing`.
 */
import { type CSSProperties, type ReactNode, useState } from 'react';
import { flushSync } from 'react-dom';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { applyTheme } from '../theme/apply_theme.ts';
import { defaultTheme } from '../theme/built_in_themes.ts';
import { GrowingTextArea } from './growing_text_area.tsx';
import { HoverIconButton } from './icon_buttons.tsx';
import { ObscurableTextField } from './obscurable_text_field.tsx';
import { RowButton } from './row_button.tsx';
import { SeparatedColumn } from './spaces.tsx';
import { StyledText } from './styled_text.tsx';
import { StyledTextField } from './styled_text_field.tsx';
import { TapArea } from './tap_area.tsx';
import { useRowTaps } from './use_row_taps.ts';

applyTheme(defaultTheme, 'light');
/**
 * Holds one root at a time, so a test calls `show` once: a second call would overwrite the first
 * root, and `afterEach` could no longer unmount it.
 */
let root: Root | undefined;

function show(content: ReactNode) {
  const host = document.body.appendChild(document.createElement('div'));
  // Leaves room for the presses beside a button: a point outside the viewport has no element, and
  // `elementFromPoint` would give null.
  host.style.padding = '40px';
  root = createRoot(host);
  // Without `flushSync` React would draw later, and the tests that read the page right after
  // `show` would find it empty.
  flushSync(() => root!.render(content));
}

afterEach(() => {
  // Unmounting comes before emptying the body, so that effects clean up first, such as the resize
  // listener of `GrowingTextArea`.
  root?.unmount();
  document.body.replaceChildren();
});

test('a small icon button answers to a finger within 44 by 44', () => {
  const tapped = vi.fn();
  show(<HoverIconButton width={20} icon="+" tooltipText="Add" onPressed={tapped} />);
  const { left, top, right, bottom } = page
    .getByRole('button', { name: 'Add' })
    .element()
    .getBoundingClientRect();
  // Clicks whatever lies on top at that point, as a finger would; calling `click` on the button
  // itself would prove nothing about its reach.
  const press = (x: number, y: number) => (document.elementFromPoint(x, y) as HTMLElement).click();
  // A drawing of 20 needs (44 − 20) / 2 = 12 more pixels on each side, so 11 outside still hits
  // and 14 outside misses.
  press(left - 11, top - 11);
  press(right + 11, bottom + 11);
  expect(tapped).toHaveBeenCalledTimes(2);
  press(left - 14, top);
  expect(tapped).toHaveBeenCalledTimes(2);
});

test('a hasty second tap makes nothing, and leaves the focus to what the first one has made', async () => {
  // Moves the focus as a real handler might when it opens a new field. The second click of the
  // double click lands on the button and must not take the focus back.
  const made = vi.fn(() => document.querySelector('input')!.focus());
  show(
    <>
      <input />
      <TapArea takesDoubleTapAsOne onTap={made}>
        Add
      </TapArea>
    </>,
  );
  await userEvent.dblClick(page.getByRole('button', { name: 'Add' }));
  expect(made).toHaveBeenCalledOnce();
  expect(document.activeElement?.tagName).toBe('INPUT');
});

function RemovableRows() {
  const [names, setNames] = useState(['Plants', 'Rent']);
  // The hook's handler listens in the capture phase on the list, so it sees a click before the
  // row's button does and outlives each removed row.
  return (
    <ul onClickCapture={useRowTaps()}>
      {names.map((name) => (
        <li key={name}>
          <button type="button" onClick={() => setNames(names.filter((other) => other !== name))}>
            {name}
          </button>
        </li>
      ))}
    </ul>
  );
}

test('a hasty second tap doesn’t remove the row that has taken the place of the first', async () => {
  show(<RemovableRows />);
  // Looks the first button up anew for each tap: once 'Plants' is gone, the same query finds
  // 'Rent', just as a finger that stays in place would.
  const tapFirst = async (clientY: number) => {
    const tap = new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1, clientY });
    document.querySelector('button')!.dispatchEvent(tap);
    // The list is drawn anew right after the tap.
    await Promise.resolve();
  };
  // The taps follow each other without a pause, so distance tells them apart: 9 pixels from the
  // first tap counts as the same hasty finger, 60 as a new intention.
  await tapFirst(0);
  expect(document.querySelector('ul')!.textContent).toBe('Rent');
  await tapFirst(9);
  expect(document.querySelector('ul')!.textContent).toBe('Rent');
  await tapFirst(60);
  expect(document.querySelector('ul')!.textContent).toBe('');
});

test('an action at the end of a row keeps its taps to itself, and the rest of the row is the row', async () => {
  // One list for all three handlers shows the order, and also that no click reaches two of them: a
  // tap on the action that bubbled into the row would add a 'row' after 'add'.
  const taps: string[] = [];
  const add = <HoverIconButton width={32} icon="+" tooltipText="Add" onPressed={() => taps.push('add')} />;
  show(
    <RowButton fillRow onTap={() => taps.push('row')} onSecondaryTap={() => taps.push('menu')} actions={add}>
      Moving day
    </RowButton>,
  );
  await page.getByRole('button', { name: 'Add' }).click();
  await page.getByRole('button', { name: 'Moving day' }).click();
  await page.getByRole('button', { name: 'Moving day' }).click({ button: 'right' });
  expect(taps).toEqual(['add', 'row', 'menu']);
});

test('a disabled row ignores every tap', () => {
  const tapped = vi.fn();
  show(
    <RowButton disable onTap={tapped} onSecondaryTap={tapped}>
      Moving day
    </RowButton>,
  );
  const row = page.getByRole('button').element() as HTMLElement;
  row.click();
  expect(tapped).not.toHaveBeenCalled();
});

// Each case gives a name, `submitOnLeave`, the keys and the expected calls. Enter submits at once,
// and leaving submits again only if the text has changed since: 'abc', Enter, 'd', Tab gives 'abc'
// and then 'abcd'. An empty field cancels even when leaving would submit.
test.each([
  ['left with a text, submitting on leaving', true, 'abc{Tab}', ['submit abc']],
  ['left with a text', false, 'abc{Tab}', ['cancel']],
  ['left empty', true, '{Tab}', ['cancel']],
  ['entered, then left', true, 'abc{Enter}{Tab}', ['submit abc']],
  ['entered, changed, then left', true, 'abc{Enter}d{Tab}', ['submit abc', 'submit abcd']],
])('a text field %s', async (_, submitOnLeave, keys, expected) => {
  const calls: string[] = [];
  show(
    <StyledTextField
      label="Name"
      autoFocus
      submitOnLeave={submitOnLeave}
      onSubmitted={(text) => calls.push(`submit ${text}`)}
      onCanceled={() => calls.push('cancel')}
    />,
  );
  // The keys go to whatever has the focus, so this relies on `autoFocus` having put it into the
  // field.
  await userEvent.keyboard(keys);
  expect(calls).toEqual(expected);
});

test('a text field starts with the caret at its end, counts, and empties itself when asked to', async () => {
  const submitted = vi.fn();
  show(
    <StyledTextField
      label="Name"
      initialText="Moving"
      maxLength={8}
      autoFocus
      autoClearWhenDone
      onSubmitted={submitted}
    />,
  );
  // 'Moving' has 6 characters and ' day' would make 10, so the limit of 8 lets only ' d' in. With
  // the caret at the start the value would begin with the blank instead.
  await userEvent.keyboard(' day');
  const field = page.getByRole('textbox', { name: 'Name' });
  await expect.element(field).toHaveValue('Moving d');
  await expect.element(page.getByText('8/8')).toBeVisible();
  await userEvent.keyboard('{Enter}');
  expect(submitted).toHaveBeenCalledExactlyOnceWith('Moving d');
  await expect.element(field).toHaveValue('');
});

test('the enter that ends a composed word submits nothing', () => {
  const submitted = vi.fn();
  show(<StyledTextField label="Name" initialText="にほん" onSubmitted={submitted} />);
  const press = (isComposing: boolean) =>
    page
      .getByRole('textbox')
      .element()
      .dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', isComposing, bubbles: true }));
  // While a word is being composed, enter only accepts the suggestion. The second press, without
  // the flag, proves that these events do reach the field's handler.
  press(true);
  expect(submitted).not.toHaveBeenCalled();
  press(false);
  expect(submitted).toHaveBeenCalledOnce();
});

test('a secret starts hidden, and its eye shows once there is something to show', async () => {
  show(<ObscurableTextField hintText="Password" obscureToggle errorText="Too short" />);
  const field = page.getByLabelText('Password');
  await expect.element(field).toHaveAttribute('type', 'password');
  await expect.element(field).toHaveAccessibleDescription('Too short');
  // No text has been typed yet, so there is no eye; `fill` below brings it.
  expect(page.getByRole('button').elements()).toHaveLength(0);
  await field.fill('s3cret');
  await page.getByRole('button', { name: 'Show what you typed' }).click();
  await expect.element(field).toHaveAttribute('type', 'text');
});

test.each([
  ['ltr', 'كتاب الوصفات لمائدة كاملة'],
  ['rtl', 'Recipes for a full table'],
])('in a page that reads %s, "%s" is cut off at its end and stands where the others do', (dir, name) => {
  // Each text runs against the direction of its page, which is where an ellipsis could swallow the
  // beginning and where alignment could follow the text instead of the page.
  const draw = (text: string) => <StyledText overflow="ellipsis">{text}</StyledText>;
  show(
    <div dir={dir} style={{ inlineSize: 100 }}>
      {draw(name)}
      {draw(name.slice(0, 4))}
    </div>,
  );
  // Ranges measure the letters themselves, while the span's box may be wider than its text. The
  // first letter shows which end was cut.
  const [long, short] = [...document.querySelectorAll('span')].map((text) => {
    const first = document.createRange();
    first.setStart(text.firstChild!, 0);
    first.setEnd(text.firstChild!, 1);
    const letters = document.createRange();
    letters.selectNodeContents(text);
    return {
      first: first.getBoundingClientRect(),
      all: letters.getBoundingClientRect(),
      box: text.getBoundingClientRect(),
    };
  });
  expect(long!.first.left).toBeGreaterThanOrEqual(long!.box.left);
  expect(long!.first.right).toBeLessThanOrEqual(long!.box.right);
  // The short name must touch the edge where the page starts reading: left for 'ltr', right for
  // 'rtl'. Precision 0 allows less than half a pixel of difference.
  const edge = dir === 'ltr' ? 'left' : 'right';
  expect(short!.all[edge]).toBeCloseTo(short!.box[edge], 0);
});

test('separators stand only between children', () => {
  const rule = () => <hr />;
  show(
    <>
      <SeparatedColumn separatorBuilder={rule}>
        <p>1</p>
        {null}
        <p>2</p>
        <p>3</p>
      </SeparatedColumn>
      <SeparatedColumn separatorBuilder={rule}>
        <p>alone</p>
      </SeparatedColumn>
    </>,
  );
  // One query for both tags returns them in document order, so the list shows where each rule
  // stands. The null child brings no rule of its own, and the lone paragraph has none.
  const names = [...document.querySelectorAll('hr, p')].map((element) => element.tagName);
  expect(names).toEqual(['P', 'HR', 'P', 'HR', 'P', 'P']);
});

function Notes({ style }: { style: CSSProperties }) {
  const [value, setValue] = useState('');
  return (
    <GrowingTextArea
      aria-label="Notes"
      style={style}
      value={value}
      onChange={({ target }) => setValue(target.value)}
    />
  );
}

test.each([true, false])(
  'a text area is as high as its text; the browser sees to it: %s',
  async (byItself) => {
    // Decides which way `growWithText` goes: true makes it return at once and leaves the height to
    // `field-sizing: content`, false makes it measure a twin.
    const supports = vi.spyOn(CSS, 'supports').mockReturnValue(byItself);
    const fieldSizing = byItself ? 'content' : 'fixed';
    show(<Notes style={{ width: 100, padding: 0, border: 0, lineHeight: '20px', fieldSizing }} />);
    const field = page.getByLabelText('Notes');
    const height = () => field.element().getBoundingClientRect().height;
    const heights: number[] = [];
    // With lines of 20 pixels, 1, 3, 2 and 1 lines give 20, 60, 40 and 20: the field has to shrink
    // as well as grow.
    for (const text of ['one', 'one\ntwo\nthree', 'one\ntwo', 'one two three']) {
      await field.fill(text);
      heights.push(height());
    }
    expect(heights).toEqual([20, 60, 40, 20]);
    // At 40 pixels 'one two three' breaks into three lines, hence 60. The width is set past React,
    // so nothing is drawn anew and only the resize event makes the measured field fit itself.
    (field.element() as HTMLElement).style.width = '40px';
    window.dispatchEvent(new Event('resize'));
    expect(height()).toBe(60);
    supports.mockRestore();
  },
);
