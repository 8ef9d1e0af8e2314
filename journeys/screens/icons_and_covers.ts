/*
 * Shows how a page gets its icon and cover, and how somebody picks an emoji for themselves. The
 * chapter on covers keeps to one page: it adds a cover, sees it from the home, adds an icon, tries
 * the sources of a cover in turn and takes the cover away again. Photos are answered within the
 * browser by a route, so these pictures need no network and look the same on each run.
 */
import type { Page } from 'playwright-core';
import type { Visit } from './visit.ts';

/** Photos of a service that the build names. */
const showPhotos = (page: Page) =>
  page.route('https://photos.example/**', (route) => {
    // Two kinds of request arrive here: `/photos/random` asks for the list, and other paths ask
    // for one picture. The path of a picture is its hue, so `/40` becomes `hsl(40 60% 70%)`.
    const { pathname } = new URL(route.request().url());
    // The app has another origin than the photos, and without this header the browser wouldn't let
    // it read the answer.
    const headers = { 'access-control-allow-origin': '*' };
    if (pathname !== '/photos/random') {
      const hue = pathname.slice(1);
      const body = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 3 2"><path fill="hsl(${hue} 60% 70%)" d="M0 0h3v2H0"/></svg>`;
      return route.fulfill({ contentType: 'image/svg+xml', headers, body });
    }
    // The hues run from 0 to 340 in steps of 20, so no two of the 18 photos share a colour. A 19th
    // would have 360, which is the same as 0.
    const photos = Array.from({ length: 18 }, (_, index) => {
      const address = `https://photos.example/${index * 20}`;
      return { id: `${index}`, urls: { thumb: address, regular: address }, user: { name: 'Ida Lund' } };
    });
    return route.fulfill({ headers, json: photos });
  });

/** A person chooses an emoji for themselves. */
export async function icons(visit: Visit): Promise<void> {
  const { page, words } = visit;
  const search = page.getByRole('textbox', { name: words.emoji.search });
  await visit.start();
  await visit.press(words.titleBar.userIcon);
  await search.waitFor();
  await visit.look('emojis');
  await visit.peek('skin tones', words.emoji.selectSkinTone);
  await search.fill('qqq');
  await visit.look('no such emoji');
  // The emoji pressed next isn't among the results for `qqq`, so the search is emptied first.
  await search.fill('');
  await visit.press(page.getByText('🙃').first());
  await visit.press(words.titleBar.userIcon);
  // A button to remove the icon is there only once one is set, so this also waits for the choice
  // above to be kept.
  await visit.button(words.document.plugins.cover.removeIcon).waitFor();
  await visit.look('emojis, with an icon to remove');
}

/** What makes a page one's own. */
export async function covers(visit: Visit): Promise<void> {
  const { page, words } = visit;
  const { cover } = words.document.plugins;
  const { imageBlock } = words.document;
  const tab = (name: string) => page.getByRole('tab', { name, exact: true });
  await visit.start();
  await visit.newPage(visit.write('Moving day', 'يوم الانتقال'));
  await page.keyboard.type(visit.write('The van comes on Friday at eight.', 'تصل الشاحنة يوم الجمعة.'));
  await visit.look('page without icon and cover');
  await visit.press(cover.addCover);
  await visit.button(cover.changeCover).waitFor();
  await visit.look('page with a cover');
  await visit.goBack();
  await visit.look('home, with a cover');
  // Leads from the home back into the page, whose cover was just seen from outside.
  await visit.press(page.getByRole('listitem').getByRole('button').first());
  await visit.press(cover.addIcon);
  await page.getByText('🙃').first().waitFor();
  await visit.press(page.getByText('🙃').first());
  await visit.button(cover.changeCover).waitFor();
  await visit.look('page with a cover and an icon');
  await visit.press(cover.changeCover);
  await visit.look('colours');
  await visit.press(tab(imageBlock.upload.label));
  await visit.look('upload');
  await visit.press(tab(imageBlock.embedLink.label));
  // Nothing was entered as a link, and that is what gets refused here.
  await visit.press(words.button.add);
  await visit.look('wrong link');
  // The route must stand before the tab opens, because the tab asks for photos at once.
  await showPhotos(page);
  await visit.press(tab(imageBlock.unsplash.label));
  // The name comes from the answer made above, so seeing it means that the list has arrived.
  await page.getByText('Ida Lund').first().waitFor();
  await visit.look('photos');
  await visit.close();
  await visit.press(cover.removeCover);
  await visit.button(cover.addCover).waitFor();
  await visit.look('page with an icon');
}
