import { Finger } from '../finger.ts';
import { obstacles, onlyColours } from '../obstacles.ts';
import { Phone, wideWindow } from '../phone.ts';
import { barsToSheetEnd, hasSheet } from './sheet_end.ts';
import { watchPresses, watchStill } from './still.ts';
import { strayPresses } from './stray_presses.ts';
import { Visit } from './visit.ts';

/** Each chapter on a phone and in a wide window. */
export const walksThrough = (chapters: object) =>
  Object.keys(chapters).flatMap((chapter) => [
    { chapter, device: 'a phone', isWide: false },
    { chapter, device: 'a computer', isWide: true },
  ]);

/** The smallest phone that people still use. */
const smallPhone = { width: 360, height: 640 };
const onItsSide = { width: 640, height: 360 };

/**
 * Walks through screens on a new device, in light and dark. Returns for each screen the obstacles to people who see or
 * hear little, presses that miss, and what moves by itself or from under the finger.
 */
export async function obstaclesOnWalk(
  isWide: boolean,
  walk: (visit: Visit) => Promise<void>,
): Promise<Readonly<Record<string, readonly string[]>>> {
  const found: Record<string, string[]> = {};
  const phone = await Phone.unpack(isWide ? wideWindow : { viewport: smallPhone });
  const { page } = phone;
  const finger = await Finger.on(page);
  await watchPresses(page);
  const note = (screen: string, here: readonly string[]) => {
    if (here.length > 0) found[screen] = [...(found[screen] ?? []), ...here];
  };
  const look = async (screen: string) => {
    await page.emulateMedia({ colorScheme: 'dark' });
    note(`${screen}, dark`, await obstacles(page));
    note(screen, await page.evaluate(() => window.tellWhatLeft()));
    note(screen, await strayPresses(page));
    // Collects garbage now, so that what it changes doesn't show at a random moment later.
    await page.requestGC();
    const whatMoved = await watchStill(page);
    await page.emulateMedia({ colorScheme: 'light' });
    note(`${screen}, light`, await obstacles(page, onlyColours));
    note(screen, await whatMoved());
    if (isWide || !(await hasSheet(page))) return;
    await page.evaluate(() => window.moveByTest!(true));
    note(screen, await barsToSheetEnd(page, finger));
    await page.setViewportSize(onItsSide);
    note(`${screen}, on the phone's side`, await barsToSheetEnd(page, finger));
    await page.setViewportSize(smallPhone);
    await page.evaluate(() => window.moveByTest!(false));
  };
  try {
    await walk(new Visit(phone, 'en', isWide, look));
  } finally {
    await phone.throwAway();
  }
  return found;
}
