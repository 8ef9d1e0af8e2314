import { useCallback } from 'react';
import { useLoading } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import type { Node } from '~/editor/core/node.ts';
import type { BlockComponentBuilder } from '~/editor/services/blocks/block_component_builder.ts';
import { useBlockBox } from '~/editor/services/blocks/use_drawn_block.ts';
import { useEditorView } from '~/editor/services/editor_context.ts';
import { HoverIconButton } from '~/ui_kit/elements/icon_buttons.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { pageKindOf, showsTable, tableBlocks } from '~/workspace/pages/page_kinds.ts';
import { PageContent } from '~/workspace/pages/page_types.tsx';
import { useView } from '~/workspace/views/use_view.ts';
import { type View, viewCacheKey } from '~/workspace/views/view_cache.ts';
import { viewName } from '~/workspace/views/view_icon.tsx';
import { useBlockActionSheet } from '../../block_actions/mobile_block_action_buttons.tsx';
import { runBlockAction } from '../../block_actions/run_block_action.ts';
import { viewIdOf } from './database_view.ts';
import css from './database_view_block.module.css';

const draw: BlockComponentBuilder = ({ node }) => <DatabaseView key={viewIdOf(node)} node={node} />;

export default Object.fromEntries(tableBlocks.map(({ type }) => [type, draw]));

/** A table in the text. It goes and comes back with its page; the block stays where it is. */
function DatabaseView({ node }: { node: Node }) {
  const { state } = useEditorView();
  const viewId = viewIdOf(node);
  const view = useView(viewId);
  const [found] = useLoading(useCallback(() => services.get(viewCacheKey).load(viewId), [viewId]));
  const { isOpen, open } = useBlockActionSheet(node);
  const leaveText = () => {
    state.selection = null;
  };
  return (
    <div ref={useBlockBox(node)} className={css.block} data-own-taps>
      {view && showsTable(view) ? (
        <section
          className={css.table}
          data-marked={isOpen || undefined}
          data-own-focus
          aria-label={viewName(view)}
          style={{ maxBlockSize: pageKindOf(view).block!.height }}
          onFocus={leaveText}
        >
          <PageContent view={view} isEmbedded buttons={<Buttons view={view} onMenu={open} />} />
        </section>
      ) : found ? (
        <Missing node={node} />
      ) : (
        <div className={css.waiting}>
          <Waiting />
        </div>
      )}
    </div>
  );
}

function Buttons({ view, onMenu }: { view: View; onMenu: () => void }) {
  const { editable } = useEditorView();
  const parent = useView(view.parentViewId);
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

/** The page is in the trash, gone for good, or can't be read. Only a person removes the block. */
function Missing({ node }: { node: Node }) {
  const { state, editable } = useEditorView();
  return (
    <div className={css.missing}>
      <StyledText fontSize={15} overflow="ellipsis" color="var(--text-2)">
        {t('document.plugins.database.cannotLoad')}
      </StyledText>
      {editable && (
        <HoverIconButton
          icon={<SvgIcon icon="16x/delete" size={20} color="var(--icon-2)" />}
          tooltipText={t('button.delete')}
          width={24}
          onPressed={() => runBlockAction(state, node, 'delete')}
        />
      )}
    </div>
  );
}
