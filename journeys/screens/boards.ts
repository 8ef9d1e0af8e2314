/*
 * Walks through a table's views and then through a board made from it, stopping wherever there is
 * something new to look at. The board is changed on the way, and later steps build on that: two
 * groups are hidden so that the section of hidden groups has something to show. The two helpers at
 * the end open the starting table and finish the sheet for a new view; the walk through calendars
 * uses them as well.
 */
import type { Visit } from './visit.ts';

/** A table as a board: the views that it has, what is set of them, and the groups with their cards. */
export async function boards(visit: Visit): Promise<void> {
  const { page, words, say } = visit;
  const { board, button, grid } = words;
  await visit.start();
  await openPackingList(visit);

  await visit.press(visit.button(say('Packing list')).last());
  await visit.look('views');
  await visit.press(visit.button(button.more).last());
  await visit.look('actions of a view');
  await visit.press(grid.settings.editView);
  await visit.look('settings of a view');
  await visit.peek('layouts of a view', grid.settings.databaseLayout);
  await visit.peek('properties of a view', grid.settings.properties);
  await visit.close();
  await visit.press(grid.settings.createView);
  await visit.look('new view');
  await chooseView(visit, board.menuName);

  const column = (name: string) => page.getByRole('region', { name, exact: true });
  // Looking for the button inside its column is what tells the groups apart, as their menu buttons
  // share one name.
  const groupMenu = (name: string) => visit.press(visit.button(board.column.groupActions, column(name)));
  await column(say('Backpack')).waitFor();
  await visit.look('board');
  await groupMenu(say('Backpack'));
  await visit.look('group');
  await visit.press(button.move);
  await visit.look('move a group');
  await visit.close();
  await groupMenu(say('Backpack'));
  await visit.press(board.column.renameColumn);
  await visit.look('rename a group');
  // Nothing was typed, so Enter ends the renaming with the old name, by which the group is found
  // again below.
  await page.keyboard.press('Enter');

  for (const name of [board.column.ungrouped, say('Backpack')]) {
    await groupMenu(name);
    await visit.press(board.column.hideColumn);
    // The next menu is opened only when this group has left the board.
    await column(name).waitFor({ state: 'detached' });
  }
  // The section of hidden groups is a region with a name too, so the same helper finds it.
  const hidden = column(board.hiddenGroupSection.sectionTitle);
  await visit.press(visit.button(say('Backpack'), hidden));
  await visit.look('hidden groups');
  await visit.peek('show a group', board.mobile.showColumn.replace('{{name}}', say('Backpack')));
  await visit.press(visit.button(board.hiddenGroupSection.sectionTitle, hidden));
  await visit.look('folded hidden groups');
  await visit.press(board.column.newGroup);
  await page.keyboard.type(say('Tickets'));
  await visit.look('new group');
}

/** In the sheet for a new view. */
export async function chooseView(visit: Visit, kind: string): Promise<void> {
  await visit.press(visit.page.getByRole('radio', { name: kind }));
  await visit.press(visit.button(visit.words.button.done).last());
}

/** The table that everybody has from the start. */
export async function openPackingList(visit: Visit): Promise<void> {
  const { page, words, say } = visit;
  await visit.press(words.pageTree.unfold);
  await visit.press(visit.row(say('Packing list')).getByText(say('Packing list')));
  // A cell of the table shows that its rows have loaded, not just the page around them.
  await page.getByRole('gridcell', { name: say('Tickets') }).waitFor();
}
