import { obstacles, onlyColours } from '../obstacles.ts';
import { Phone, wideWindow } from '../phone.ts';
import { Visit } from './visit.ts';

/** Each chapter on a phone and in a wide window. */
export const walksThrough = (chapters: object) =>
  Object.keys(chapters).flatMap((chapter) => [
    { chapter, device: 'a phone', isWide: false },
    { chapter, device: 'a computer', isWide: true },
  ]);

/** Goes through screens with a new device, by day and by night. Gives what would be in people's way on each. */
export async function obstaclesOnWalk(
  isWide: boolean,
  walk: (visit: Visit) => Promise<void>,
): Promise<Readonly<Record<string, readonly string[]>>> {
  const found: Record<string, string[]> = {};
  const phone = await Phone.unpack(isWide ? wideWindow : {});
  const look = async (screen: string) => {
    for (const [colorScheme, rules] of [['dark'], ['light', onlyColours]] as const) {
      await phone.page.emulateMedia({ colorScheme });
      const here = await obstacles(phone.page, rules);
      if (here.length > 0) found[`${screen}, ${colorScheme}`] = here;
    }
  };
  try {
    await walk(new Visit(phone, 'en', isWide, look));
  } finally {
    await phone.throwAway();
  }
  return found;
}
