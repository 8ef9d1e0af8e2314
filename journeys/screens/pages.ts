/*
 * Fills a home with pages and then takes them through favourites, deletion, the trash and a move.
 * The names at the top are used throughout, and what one part leaves behind is what the next one
 * works with: favourites are emptied before pages are deleted, and only pages that were never
 * deleted are moved. The trash differs most between devices, so it has a branch for each, and both
 * meet again at the question before everything is deleted.
 */
import type { Visit } from './visit.ts';

/** A home with the pages of some months: favourites, the trash, and what is said when pages go there. */
export async function pages(visit: Visit): Promise<void> {
  const { page, words, say } = visit;
  const { favorites } = words.tabs;
  const names = [
    visit.write('Diary', 'يوميات'),
    visit.write('Ideas for the birthday of Grandma Margarethe', 'أفكار لعيد ميلاد جدتي مارغريت في الصيف'),
    visit.write('Household budget', 'ميزانية البيت'),
    visit.write('Lemon cake', 'كعكة الليمون'),
    visit.write('Reading list', 'كتب للقراءة'),
  ] as const;
  const [diary, ideas, budget, cake, books] = names;
  // Opens the menu of a page and presses one of its actions. The wait for the action to go away
  // keeps the next call from finding a menu that is still closing.
  const choose = async (name: string, action: string) => {
    await visit.press(visit.button(words.pageTree.moreActions, visit.row(name)));
    await visit.press(action);
    await visit.button(action).waitFor({ state: 'detached' });
  };

  await visit.start();
  // Makes the last name first, from the reading list up to the diary. `toReversed` returns a copy,
  // so the names above keep their order.
  for (const name of names.toReversed()) {
    await visit.newPage(name);
    await visit.goBack();
    await visit.row(name).waitFor();
  }
  // Puts a table inside the second page, so that the home has a page with something in it.
  await visit.press(visit.button(words.pageTree.addInside, visit.row(ideas)));
  await visit.press(words.grid.menuName);
  await page.getByRole('grid').waitFor();
  await visit.goBack();
  await visit.press(visit.button(words.pageTree.unfold, visit.row(diary)));
  await visit.look('home with many pages');

  await choose(ideas, words.button.addToFavorites);
  await visit.look('a new favourite is told of');
  await choose(cake, words.button.addToFavorites);
  await visit.press(page.getByRole('tab', { name: favorites }));
  await visit.row(cake).waitFor();
  await visit.look('favourites');
  await choose(cake, words.button.removeFromFavorites);
  // Both favourites are taken away again, the last one leaving the empty list that is looked at
  // next.
  await choose(ideas, words.button.removeFromFavorites);
  await visit.look('no favourites');
  await visit.press(page.getByRole('tab', { name: words.tabs.home }));

  await choose(books, words.button.delete);
  await visit.look('a deleted page is told of');
  await choose(ideas, words.button.delete);
  await choose(budget, words.button.delete);
  // Four pages are in the trash now. The diary and the cake stay at home for the move at the end.
  await choose(say('Getting started'), words.button.delete);
  await visit.press(words.trash.text);
  await visit.look('trash');
  // The buttons have the same label for each page, so the right one is found through its entry,
  // which is a table row with room and a list item without.
  const buttonOf = (name: string, label: string) =>
    visit.button(label, page.getByRole(visit.hasRoom ? 'row' : 'listitem').filter({ hasText: name }));
  await visit.peek('question before a page is deleted for good', buttonOf(ideas, words.trash.delete));
  if (visit.hasRoom) {
    await visit.peek('question before all pages are deleted', words.trash.deleteAll);
    await visit.peek('question before a page is restored', buttonOf(ideas, words.trash.restore));
    await visit.press(words.trash.deleteAll);
  } else {
    // Without room, the budget really is restored and three pages stay in the trash. With room,
    // the question before restoring is only peeked at.
    await visit.press(buttonOf(budget, words.trash.restore));
    await visit.look('a restored page is told of');
    await visit.peek('actions of the trash', words.button.more);
    // The peek was only for the picture. The actions are opened again to get at the one that
    // deletes all.
    await visit.press(words.button.more);
    await visit.press(words.trash.deleteAll);
    await visit.look('question before all pages are deleted');
  }
  // The button that asked the question has the same label, hence the search in the topmost dialog.
  await visit.press(visit.button(words.trash.deleteAll, page.getByRole('dialog').last()));
  await page.getByText(words.trash.mobile.empty).waitFor();
  await visit.look('empty trash');
  await visit.goBack();

  await visit.row(diary).waitFor();
  await visit.press(visit.button(words.pageTree.moreActions, visit.row(cake)));
  // Moves the cake, which shares the home with pages that can take it in.
  await visit.press(words.button.move);
  await visit.look('move among others');
  await visit.press(words.drag.intoPage);
  await visit.look('into which page');
}
