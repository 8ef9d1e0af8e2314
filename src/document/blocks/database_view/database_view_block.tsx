/*
 * Draws the blocks that show a table within the text. A block waits until hasItsTable allows it,
 * then opens the page that its node names and shows either the table or the reason why there is
 * none. The state of the page comes from the view cache and from opening it, so deletion and
 * return change what is drawn but not the document. The chosen tab and the scroll position are
 * kept under the ids of views.
 */
import { type CSSProperties, type ReactNode, useRef, useSyncExternalStore } from 'react';
import { services } from '~/base/services.ts';
import type { Node } from '~/editor/core/node.ts';
import type { BlockComponentBuilder } from '~/editor/services/blocks/block_component_builder.ts';
import { useBlockBox } from '~/editor/services/blocks/use_drawn_block.ts';
import { useEditorView } from '~/editor/services/editor_context.ts';
import { HoverIconButton } from '~/ui_kit/elements/icon_buttons.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { CompactTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { useKept, useOwnBeginning } from '~/ui_kit/stack/use_kept.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { TextKey } from '~/ui_kit/translations/text_keys.ts';
import { restorePage } from '~/workspace/lists/trash.ts';
import { pageKindOf, showsTable, tableBlocks } from '~/workspace/pages/page_kinds.ts';
import { PageContent } from '~/workspace/pages/page_types.tsx';
import { useOpenView } from '~/workspace/views/use_open_view.ts';
import { useView } from '~/workspace/views/use_view.ts';
import { type View, viewCacheKey } from '~/workspace/views/view_cache.ts';
import { viewName } from '~/workspace/views/view_icon.tsx';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { useBlockActionSheet } from '../../block_actions/mobile_block_action_buttons.tsx';
import { runBlockAction } from '../../block_actions/run_block_action.ts';
import { hasItsTable } from '../../session/shown_tables.ts';
import { viewIdOf } from './database_view.ts';
import css from './database_view_block.module.css';

const draw: BlockComponentBuilder = ({ node }) => <TableBlock node={node} />;

/**
 * The same function draws each type of table block, as the page itself decides on its layout.
 */
export default Object.fromEntries(tableBlocks.map(({ type }) => [type, draw]));

/** A table in the text. It goes and comes back with its page; the block stays where it is. */
function TableBlock({ node }: { node: Node }) {
  // The key starts the view afresh when the node names another page, so no state of the former one
  // is carried over.
  return (
    <div ref={useBlockBox(node)} className={css.block} data-own-taps>
      {hasItsTable(node) ? <DatabaseView key={viewIdOf(node)} node={node} /> : <Loading />}
    </div>
  );
}

const Loading = () => (
  <div className={css.waiting}>
    <Waiting />
  </div>
);

/**
 * Goes through the states of the page in order: gone, loading, in the trash, not found, failed,
 * and at last there. All hooks stand above the first return, because React needs the same ones at
 * each drawing.
 */
function DatabaseView({ node }: { node: Node }) {
  const { state } = useEditorView();
  const viewId = viewIdOf(node);
  const cache = services.get(viewCacheKey);
  // Tells of a page that goes while it is shown. One that is missing when it is opened shows up
  // below as RecordNotFound, with the same words.
  const isGone = useSyncExternalStore(cache.subscribe, () => cache.isGone(viewId));
  const [found, loadAgain] = useOpenView(viewId);
  const { isOpen, open } = useBlockActionSheet(node);
  // Runs when the focus enters the table. The caret leaves the text then, so that only one of them
  // is being edited.
  const leaveText = () => {
    state.selection = null;
  };
  if (isGone) return <Missing node={node} text="document.mention.gone" />;
  if (found.type === 'loading') return <Loading />;
  if (found.type === 'inTrash') {
    return (
      <Missing node={node} text="deletePagePrompt.text">
        <CompactTextButton label={t('deletePagePrompt.restore')} onTap={() => void restorePage(viewId)} />
      </Missing>
    );
  }
  if (found.type === 'failed' && found.failure.code === ErrorCode.RecordNotFound) {
    return <Missing node={node} text="document.mention.gone" />;
  }
  // Also covers a page that was opened well but is of a kind that shows no table.
  if (found.type === 'failed' || !showsTable(found.view)) {
    return (
      <Missing node={node} text="document.plugins.database.cannotLoad">
        <CompactTextButton label={t('button.tryAgain')} onTap={loadAgain} />
      </Missing>
    );
  }
  // The table is marked as long as the sheet with the block's actions is open.
  return <Table view={found.view} isMarked={isOpen} onFocus={leaveText} onMenu={open} />;
}

interface TableProps {
  /**
   * The view that the block names. Another of its tabs may be the one on show.
   */
  readonly view: View;
  readonly isMarked: boolean;
  readonly onFocus: () => void;
  readonly onMenu: () => void;
}

/** A reload shows the same of its views, scrolled as it was. */
function Table({ view, isMarked, onFocus, onMenu }: TableProps) {
  // Null until a tab has been shown. PageContent reports each change through onShown, and the id
  // is handed back to it as an argument.
  const [tabId, setTabId] = useKept<string>(`view of ${view.id}`);
  // Falls back to the block's own view while no tab is kept or the kept one is not found. The
  // height below follows this view, so a tab of another layout can change it. It must be of a kind
  // that has a block, as that is not checked.
  const shown = useView(tabId ?? view.id) ?? view;
  const table = useRef<HTMLElement>(null);
  // Each tab keeps its own position, as the name holds the id of the view on show.
  useOwnBeginning(table, `beginning of ${shown.id}`);
  return (
    <section
      ref={table}
      className={css.table}
      data-marked={isMarked || undefined}
      data-own-focus
      aria-label={viewName(view)}
      style={{ '--most-height': `${pageKindOf(shown).block!.height}px` } as CSSProperties}
      onFocus={onFocus}
    >
      <PageContent
        view={view}
        arguments={{ tabId }}
        isEmbedded
        buttons={<Buttons view={view} onMenu={onMenu} />}
        onShown={(shown) => setTabId(shown.tabId)}
      />
    </section>
  );
}

function Buttons({ view, onMenu }: { view: View; onMenu: () => void }) {
  const { editable } = useEditorView();
  const parent = useView(view.parentViewId);
  // A view that hangs below another table is named after that table. One that hangs below an
  // ordinary page goes by its own name.
  const origin = parent && showsTable(parent) ? parent : view;
  const about = t('tooltip.referencePage', { name: viewName(origin) });
  return (
    <>
      <HoverIconButton
        icon={<SvgIcon icon="16x/information" size={20} color="var(--icon-2)" />}
        tooltipText={about}
        width={24}
        onPressed={() => showMessage(about)}
      />
      {editable && (
        <HoverIconButton
          icon={<SvgIcon icon="16x/settings" size={20} color="var(--icon-2)" />}
          tooltipText={t('tooltip.openMenu')}
          width={24}
          onPressed={onMenu}
        />
      )}
    </>
  );
}

interface MissingProps {
  readonly node: Node;
  /**
   * A key, not the words: they are translated when drawn.
   */
  readonly text: TextKey;
  /** What brings the table back. */
  readonly children?: ReactNode;
}

/** Says why there is no table. Only a person removes the block. */
function Missing({ node, text, children }: MissingProps) {
  // Where the document can't be edited, the button to delete is left out, but the ways to bring
  // the table back stay.
  const { state, editable } = useEditorView();
  return (
    <div className={css.missing}>
      <StyledText className={css.why} fontSize={15} maxLines={3} color="var(--text-2)">
        {t(text)}
      </StyledText>
      <span className={css.ways}>
        {children}
        {editable && (
          <HoverIconButton
            icon={<SvgIcon icon="16x/delete" size={20} color="var(--icon-2)" />}
            tooltipText={t('button.delete')}
            width={24}
            onPressed={() => runBlockAction(state, node, 'delete')}
          />
        )}
      </span>
    </div>
  );
}
