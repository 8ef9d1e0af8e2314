/*
 * Loads the account's workspaces and closes the page with the id of one of them. If there are
 * some, the button closes it with the chosen one. If there are none, the button asks the bloc to
 * create one, and an effect closes the page as soon as the list has an entry. A failure puts an
 * error view with a retry in place of the whole screen.
 */
import { useEffect, useState } from 'react';
import { useOwnBloc, useStore } from '~/base/react.ts';
import { ErrorView } from '~/ui_kit/elements/error_view.tsx';
import { RoundedTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { UserWorkspaceBloc } from '~/user/user_workspace_bloc.ts';
import { ProblemButton } from '../problem/problem_page.tsx';
import css from './workspace_start_screen.module.css';

/** For an account without a current workspace: closes with the id of the one that the person begins with. */
export function WorkspaceStartScreen() {
  const { close } = usePage<string>();
  const bloc = useOwnBloc(() => new UserWorkspaceBloc(), []);
  const { isLoading, workspaces, successOrFailure } = useStore(bloc);
  // Stays unset until the person changes the selection; until then `chosen || first` means the
  // first workspace, both in the list and on closing.
  const [chosen, setChosen] = useState('');
  const [isCreating, setIsCreating] = useState(false);
  useEffect(() => bloc.add({ type: 'initial' }), [bloc]);

  const first = workspaces[0]?.id;
  // `isCreating` is needed here: without it the page would close by itself once a list had loaded,
  // before the person could choose.
  useEffect(() => {
    if (isCreating && first !== undefined) void close(first);
  }, [isCreating, first, close]);

  // Stands below all the hooks, since React needs the same hooks to run on every render.
  if (successOrFailure.kind === 'failure') {
    return (
      <main className={css.screen}>
        <div className={css.air} />
        <ErrorView message={successOrFailure.failure.msg} />
        <div className={css.air} />
        <ProblemButton label={t('button.tryAgain')} onTap={() => bloc.add({ type: 'initial' })} />
      </main>
    );
  }
  const start = () => {
    // With workspaces "a" and "b" and no selection made, this closes with "a"; after picking "b",
    // with "b".
    if (first !== undefined) return void close(chosen || first);
    setIsCreating(true);
    bloc.add({ type: 'createWorkspace', name: t('workspace.defaultName') });
  };
  return (
    <main className={css.screen}>
      <div className={css.air} />
      <SvgIcon icon="40x/nuvex_logo" size={64} keepColors />
      <h1 className={css.title}>{t('workspace.chooseWorkspace')}</h1>
      {workspaces.length > 0 && (
        <div className={css.choice}>
          <select
            aria-label={t('workspace.chooseWorkspace')}
            value={chosen || first}
            onChange={(event) => setChosen(event.target.value)}
          >
            {workspaces.map(({ id, name }) => (
              <option key={id} value={id}>
                {name}
              </option>
            ))}
          </select>
          <SvgIcon icon="16x/arrow_down" color="var(--icon-2)" />
        </div>
      )}
      <div className={css.air} />
      <RoundedTextButton
        title={t('signUp.getStartedText')}
        height={56}
        radius={8}
        onPressed={isLoading ? undefined : start}
      />
    </main>
  );
}
