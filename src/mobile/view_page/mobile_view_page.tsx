/*
 * Opens the page that an address names and shows the state it is in: loading, open, in the trash
 * or failed. `MobileViewPage` checks the address, and `ViewPage` follows the state from
 * `useOpenView` and derives the title, the actions and the body from it. That state first passes
 * through `useLookWhileLeaving`, which holds it still while the page closes. `onShown` works the
 * other way and writes what is shown back into the address.
 */
import { useEffect, useRef } from 'react';
import { givenName } from '~/bridge/protocol/given_name.ts';
import { AppBarMoreButton } from '~/ui_kit/app_bar/app_bar_buttons.tsx';
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { PaperTitle } from '~/ui_kit/paper/paper_title.tsx';
import { navigate } from '~/ui_kit/stack/navigation.ts';
import { usePage, usePlace } from '~/ui_kit/stack/use_page.ts';
import { LoadFailure } from '~/ui_kit/state_container/load_failure.tsx';
import { restorePage } from '~/workspace/lists/trash.ts';
import { PageContent } from '~/workspace/pages/page_types.tsx';
import { readViewAddress, type ViewPageParameters, viewAddress } from '~/workspace/pages/view_address.ts';
import { type OpenView, useOpenView } from '~/workspace/views/use_open_view.ts';
import { type NamedView, viewEmoji, viewName } from '~/workspace/views/view_icon.tsx';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { openViewActions } from '../page_actions/view_action_sheet.tsx';
import { InTrashView } from './in_trash_view.tsx';
import css from './view_page.module.css';
import { NameAsTitle, ViewTitle } from './view_title.tsx';

/** Where every address of a page leads. One that names no page leads home. */
export function MobileViewPage() {
  const address = readViewAddress(usePage().parameters);
  // The effect depends on this flag and not on the address object, so it runs again only when an
  // address becomes usable or stops being so.
  const isUsable = address !== undefined;
  // Navigating is a side effect and has to wait until after the render, which draws nothing for
  // such an address.
  useEffect(() => {
    if (!isUsable) void navigate('/home');
  }, [isUsable]);
  return address ? <ViewPage {...address} /> : null;
}

function ViewPage({ id, title, arguments: pageArguments }: ViewPageParameters) {
  const page = usePage();
  const [latest, loadAgain] = useOpenView(id);
  const state = useLookWhileLeaving(latest);
  const view = state.type === 'open' ? state.view : undefined;
  // A page in the trash can come in two ways. As `open` with this flag it keeps its title and
  // content but loses the button for actions; as the type `inTrash` it has only `InTrashView` in
  // its place.
  const isInTrash = state.type === 'open' && state.isInTrash;
  // The title has three sources. While loading it is the name from the address, so a link that
  // carries "Plan" shows "Plan" at once. Later it is the view of the state, if that has one.
  // Otherwise nothing is known and the bar stays without a name.
  const known = state.type === 'loading' ? namedInAddress(title) : 'view' in state ? state.view : undefined;
  return (
    <main className={css.page}>
      <NuvexAppBar
        givesWay
        titleText={known ? viewName(known) : ''}
        title={view ? <ViewTitle view={view} isInTrash={isInTrash} /> : known && <NameAsTitle view={known} />}
        actions={
          view &&
          !isInTrash && (
            <div data-text-tools>
              <AppBarMoreButton
                onTap={() => void openViewActions(view, { onDeleted: () => void page.close() })}
              />
            </div>
          )
        }
      />
      <div className={css.body}>
        {view && <PaperTitle name={givenName(view)} emoji={viewEmoji(view)} />}
        {state.type === 'open' && (
          <PageContent
            view={state.view}
            arguments={pageArguments}
            isInTrash={state.isInTrash}
            onShown={(shown) => page.readdress(viewAddress(state.view, shown))}
          />
        )}
        {state.type === 'loading' && <Waiting />}
        {state.type === 'inTrash' && <InTrashView onRestore={() => void restorePage(id)} />}
        {state.type === 'failed' && <LoadFailure failure={state.failure} onRetry={loadAgain} />}
      </div>
    </main>
  );
}

/** Undefined without a name in the address: what the page is called then depends on its text, which isn't there yet. */
const namedInAddress = (name: string | undefined): NamedView | undefined =>
  name ? { name, firstWords: '', layout: ViewLayoutPB.Document } : undefined;

/** A page that has just been thrown away keeps its look on its way out. */
function useLookWhileLeaving(latest: OpenView): OpenView {
  // A ref and not a state, because the value is needed in the same render that sets it and its
  // change must not cause another one.
  const shown = useRef(latest);
  // The ref follows the latest state until the page starts closing and stands still from then on.
  // Deleting from the actions closes the page, and if the state turns from `open` to `inTrash` on
  // the way, the content stays and `InTrashView` doesn't flash up.
  if (usePlace().phase !== 'closing') shown.current = latest;
  return shown.current;
}
