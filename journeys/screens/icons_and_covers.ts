import type { Visit } from './visit.ts';

/** What makes a page or a person one's own. */
export async function iconsAndCovers(visit: Visit): Promise<void> {
  const { page, words } = visit;
  const { cover } = words.document.plugins;
  const { imageBlock } = words.document;
  const tab = (name: string) => page.getByRole('tab', { name, exact: true });
  await visit.start();
  await visit.press(words.titleBar.userIcon);
  const search = page.getByRole('textbox', { name: words.emoji.search });
  await search.waitFor();
  await visit.look('emojis');
  await visit.peek('skin tones', words.emoji.selectSkinTone);
  await search.fill('qqq');
  await visit.look('no such emoji');
  await visit.goBack();

  await visit.newPage(visit.write('Moving day', 'يوم الانتقال'));
  await page.keyboard.type(visit.write('The van comes on Friday at eight.', 'تصل الشاحنة يوم الجمعة.'));
  await visit.look('page without icon and cover');
  await visit.press(cover.addIcon);
  await page.getByText('🙃').first().waitFor();
  await visit.press(page.getByText('🙃').first());
  await visit.button(cover.removeIcon).waitFor();
  await visit.look('page with an icon');
  await visit.press(cover.addCover);
  await visit.button(cover.changeCover).waitFor();
  await visit.look('page with an icon and a cover');
  await visit.press(cover.changeCover);
  await visit.look('cover, colours');
  await visit.press(tab(imageBlock.upload.label));
  await visit.look('cover, upload');
  await visit.press(tab(imageBlock.embedLink.label));
  await visit.press(words.button.add);
  await visit.look('cover, wrong link');
  await visit.close();
  await visit.press(page.getByRole('button', { name: words.titleBar.pageIcon }));
  await visit.button(cover.removeIcon).last().waitFor();
  await visit.look('emojis, with an icon to remove');
  await visit.goBack();
  await visit.goBack();
  await page.getByRole('listitem').getByText('🙃').waitFor();
  await visit.look('home, with a cover');
}
