/*
 * Checks that the unfold arrow of a folded page follows the chosen layout direction and not the
 * language, so each case pairs a locale with the layout opposite to its own. Control goes from
 * signing in, through a setting changed in the core, to a reload, after which the arrow's turn is
 * measured.
 */
import { afterEach, expect, inject, test } from 'vitest';
import { LayoutDirectionPB } from '../proto/generated/settings_pb.ts';
import { changeInCore, holdCoreLine } from './core_line.ts';
import { Phone } from './phone.ts';
import { settled } from './settled.ts';
import { wordsOf } from './words.ts';

let phone: Phone;
afterEach(() => phone.throwAway());

test.each([
  ['ar-SA', LayoutDirectionPB.LTRLayout, 'right'],
  ['en', LayoutDirectionPB.RTLLayout, 'left'],
] as const)(
  'on a phone that speaks %s, layout %i lets a folded page point to the %s',
  async (locale, layoutDirection, side) => {
    const { app, say } = wordsOf(locale);
    phone = await Phone.unpack({ locale });
    const { page } = phone;
    const [languageCode, countryCode] = locale.split('-');
    await holdCoreLine(page);
    await page.goto(inject('address'));
    await page.getByRole('button', { name: app.signIn.loginStartWithAnonymous }).tap();
    const row = page.getByRole('treeitem', { name: say('Getting started') });
    await row.waitFor();
    await changeInCore(page, 'SetAppearanceSetting', {
      locale: { languageCode, countryCode },
      layoutDirection,
    });
    await settled(page);
    await page.reload();
    // The arrow is drawn pointing down, and turned.
    const arrow = row.getByRole('button', { name: app.pageTree.unfold }).locator('svg');
    // In a CSS matrix `b` is the sine of the angle, and positive angles turn clockwise. A down
    // arrow turned by -90° has b = -1 and points right; by 90° it has b = 1 and points left.
    const pointsTo = await arrow.evaluate((svg) =>
      new DOMMatrix(getComputedStyle(svg).transform).b < 0 ? 'right' : 'left',
    );
    expect(pointsTo).toBe(side);
  },
);
