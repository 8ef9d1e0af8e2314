import { useEffect } from 'react';
import { useBloc, useOwnBloc } from '~/base/react.ts';
import { AppBarMoreButton } from '~/ui_kit/app_bar/app_bar_buttons.tsx';
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { ProgressRing } from '~/ui_kit/elements/progress_ring.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { navigate } from '~/ui_kit/stack/navigation.ts';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { PageContent } from '~/workspace/pages/page_types.tsx';
import { readViewAddress, type ViewPageParameters } from '~/workspace/pages/view_address.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import { viewEmoji, viewName } from '~/workspace/views/view_icon.tsx';
import { openViewActions } from '../page_actions/view_action_sheet.tsx';
import { LoadFailure } from '../shell/load_failure.tsx';
import { InTrashView } from './in_trash_view.tsx';
import { OpenViewBloc, type OpenViewState } from './open_view_bloc.ts';
import css from './view_page.module.css';

/** Where every address of a page leads. One that names no page leads home. */
export function MobileViewPage() {
  const address = readViewAddress(usePage().parameters);
  const isUsable = address !== undefined;
  useEffect(() => {
    if (!isUsable) void navigate('/home');
  }, [isUsable]);
  return address ? <ViewPage {...address} /> : null;
}

function ViewPage({ id, title, arguments: pageArguments }: ViewPageParameters) {
  const page = usePage();
  const bloc = useOwnBloc(() => new OpenViewBloc(id), [id]);
  useEffect(() => bloc.add({ type: 'initial' }), [bloc]);
  const state = useBloc(bloc);
  const view = state.type === 'open' ? state.view : undefined;
  const isInTrash = state.type === 'open' && state.isInTrash;
  const leave = () => {
    // It keeps its look on its way out, whatever is told of it meanwhile.
    void bloc.close();
    void page.close();
  };
  return (
    <main className={css.page}>
      <NuvexAppBar
        title={view ? <ViewTitle view={view} /> : <Title>{titleOf(state) ?? title}</Title>}
        actions={view && !isInTrash && <AppBarMoreButton onTap={() => void openViewActions(view, leave)} />}
      />
      <div className={css.body}>
        {state.type === 'open' && <PageContent view={state.view} arguments={pageArguments} />}
        {state.type === 'loading' && (
          <div className={css.waiting}>
            <ProgressRing />
          </div>
        )}
        {state.type === 'inTrash' && <InTrashView onRestore={() => bloc.add({ type: 'restore' })} />}
        {state.type === 'failed' && (
          <LoadFailure failure={state.failure} onRetry={() => bloc.add({ type: 'loadAgain' })} />
        )}
      </div>
    </main>
  );
}

const titleOf = (state: OpenViewState) => (state.type === 'inTrash' ? viewName(state.trash) : undefined);

function ViewTitle({ view }: { view: View }) {
  const emoji = viewEmoji(view);
  return (
    <div className={css.title}>
      {emoji && (
        <span className={css.emoji} aria-hidden>
          {emoji}
        </span>
      )}
      <Title>{viewName(view)}</Title>
    </div>
  );
}

const Title = ({ children }: { children: string }) => (
  <StyledText as="h1" fontSize={15} lineHeight={20} fontWeight={500} overflow="ellipsis">
    {children}
  </StyledText>
);
