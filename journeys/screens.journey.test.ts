import { afterEach, expect, inject, test } from 'vitest';
import { obstacles } from './obstacles.ts';
import { Phone, wideWindow } from './phone.ts';
import { chapters } from './screens/chapters.ts';
import { Visit } from './screens/visit.ts';

let phone: Phone;
afterEach(() => phone.throwAway());

const walks = Object.keys(chapters).flatMap((chapter) => [
  { chapter, device: 'a phone', isWide: false },
  { chapter, device: 'a computer', isWide: true },
]);

test.each(walks)(
  'everybody gets through all screens of $chapter on $device, by day and by night',
  async ({ chapter, isWide }) => {
    phone = await Phone.unpack(isWide ? wideWindow : {});
    const found: Record<string, string[]> = {};
    const visit = new Visit(phone, 'en', isWide, async (screen, page) => {
      for (const colorScheme of ['dark', 'light'] as const) {
        await page.emulateMedia({ colorScheme });
        const here = await obstacles(page);
        if (here.length > 0) found[`${screen}, ${colorScheme}`] = here;
      }
    });
    await phone.page.goto(inject('address'));
    await chapters[chapter]!(visit);
    expect(found).toEqual({});
  },
);
