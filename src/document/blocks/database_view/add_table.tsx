/*
 * Puts tables into a document, either new ones or further views of those that exist. Both ways
 * first have a view created and then insert a block that names it, since the block holds nothing
 * but the ids of the view and its parent. A failure, or a sheet closed without a choice, ends the
 * work before the document is touched. The tiles of the table blocks import this code when one of
 * them is used.
 */
import { send } from '~/bridge/dispatch.ts';
import { createLinkedView } from '~/database/views/view_list/create_linked_view.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { TableBlock } from '~/workspace/pages/page_kinds.ts';
import { placesOfNamesakes } from '~/workspace/views/places_of_namesakes.ts';
import { readTables } from '~/workspace/views/read_tables.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import { nameColor, ViewIcon, viewName } from '~/workspace/views/view_icon.tsx';
import type { ViewPB } from '~proto/folder_pb.ts';
import { documentIdKey } from '../../session/document_session.ts';
import { noteMaker } from '../../session/shown_tables.ts';
import { openTextSheet } from '../../toolbar/open_text_sheet.tsx';
import { insertBlock } from '../insert_block.ts';
import css from './add_table.module.css';

/** Makes a table below the document's page, and shows it where the caret is. */
export async function addNewTable(state: EditorState, { type, layout }: TableBlock): Promise<void> {
  // The new view becomes a child of the document's page. Without a document id there is no place
  // for it, so nothing is created.
  const parentViewId = state.services.get(documentIdKey);
  if (parentViewId === null) return;
  const created = await runCommand(send('CreateView', { parentViewId, layout }));
  if (created.kind === 'success') insertTable(state, type, created.value);
}

/** Lets people choose a table that there is, and shows its rows in a further view. */
export async function addLinkedTable(state: EditorState, block: TableBlock): Promise<void> {
  const tables = await runCommand(readTables());
  if (tables.kind === 'failure') return;
  // The sheet hands back the table that was passed to close, or nothing when none was chosen.
  const table = await openTextSheet<View>(
    state,
    (close) => <Tables tables={tables.value} onChosen={close} />,
    { title: t(block.linkedLabel), withHeader: true, withCloseButton: true },
  );
  if (!table) return;
  // A table called "Tasks" gives the translated prefix, a space and "Tasks".
  const name = `${t(block.linkedPrefix)} ${viewName(table)}`;
  const created = await createLinkedView(table.id, { name, layout: block.layout });
  if (created.kind === 'success') insertTable(state, block.type, created.value);
}

function insertTable(state: EditorState, type: string, { id, parentViewId }: ViewPB): void {
  // The block reads view_id back to find the page that it shows.
  const attributes = { parent_id: parentViewId, view_id: id };
  // The type has to be registered with this editor, as the lookup is not checked. The insertion
  // is: without a new node, nothing is noted or scrolled to.
  const table = insertBlock(state, state.blockTypes.named(type)!, attributes);
  if (!table) return;
  noteMaker(table);
  state.services.get(EditorServiceKeys.scrollService)?.showAdded(table);
}

interface TablesProps {
  readonly tables: readonly View[];
  readonly onChosen: (table: View) => void;
}

function Tables({ tables, onChosen }: TablesProps) {
  // By the id of a table. One that has no entry gets no description under its name.
  const places = placesOfNamesakes(tables);
  return tables.length > 0 ? (
    tables.map((table, index) => (
      <NuvexOptionTile.Text
        key={table.id}
        title={viewName(table)}
        textColor={nameColor(table)}
        description={places.get(table.id)}
        showTopBorder={index === 0}
        leading={
          <span className={css.icon}>
            <ViewIcon view={table} size={18} layoutIconSize={20} />
          </span>
        }
        onTap={() => onChosen(table)}
      />
    ))
  ) : (
    <StyledText className={css.nothing} textAlign="center" maxLines={3} color="var(--text-2)">
      {t('document.plugins.database.noTables')}
    </StyledText>
  );
}
