/*
 * Opens a document for a view and shows the state it is in: gone, failed, loading or ready. A bloc
 * owns the session, and the component reads single fields of its state, so it follows each of
 * them. A ready document goes either to the embedded editor or to the full page with header and
 * trash banner.
 */
import { useEffect, useState } from 'react';
import { useOwnBloc, useStore } from '~/base/react.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { useCloseOnce } from '~/ui_kit/stack/use_page.ts';
import { LoadFailure } from '~/ui_kit/state_container/load_failure.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { PageContentProps } from '~/workspace/pages/page_types.tsx';
import { viewName } from '~/workspace/views/view_icon.tsx';
import { DocumentBloc } from '../session/document_bloc.ts';
import { DocumentDeletedBanner } from './document_deleted_banner.tsx';
import css from './document_page.module.css';
import { EditorPage } from './editor_page.tsx';
import { EmbeddedEditor } from './embedded_editor.tsx';
import { DocumentHeader } from './header/document_header.tsx';
import { SaveNotice } from './save_notice.tsx';

/** A page that people write on. */
export function DocumentPage({
  view,
  arguments: { blockId } = {},
  isInTrash = false,
  isEmbedded = false,
  toolbarPlace,
  onEmptyChanged,
}: PageContentProps) {
  // Counts the tries to open the document. A retry raises it from 1 to 2, which changes the bloc's
  // dependencies and so makes a new bloc.
  const [attempt, setAttempt] = useState(1);
  // Depends on the id, not on the view object: a renamed page keeps its session.
  const bloc = useOwnBloc(() => new DocumentBloc(view), [view.id, attempt]);
  // Starts the loading, for the first bloc and again for the one that a retry makes.
  useEffect(() => bloc.add({ type: 'initial' }), [bloc]);
  const isLoading = useStore(bloc, (state) => state.isLoading);
  const editorState = useStore(bloc, (state) => state.editorState);
  const error = useStore(bloc, (state) => state.error);
  const isGone = useStore(bloc, (state) => state.forceClose);
  // What holds an embedded one stays.
  useCloseOnce(isGone && !isEmbedded);

  const isEmpty = useStore(bloc, (state) => state.isDocumentEmpty);
  // Undefined means that it isn't known yet, so nothing is reported before then.
  useEffect(() => {
    if (isEmpty !== undefined) onEmptyChanged?.(isEmpty);
  }, [isEmpty, onEmptyChanged]);

  // In an effect, so an error is logged once and not at every render.
  useEffect(() => {
    if (error) logRefusal(error);
  }, [error]);

  // The order counts: a page that is gone shows nothing, even with an error, and an error comes
  // before the waiting sign, which would otherwise hide the retry.
  if (isGone) return null;
  if (error) return <LoadFailure failure={error} onRetry={() => setAttempt(attempt + 1)} />;
  if (isLoading || !editorState) return <Waiting />;
  const notice = <SaveNotice bloc={bloc} />;
  if (isEmbedded) {
    return (
      <EmbeddedEditor editorState={editorState} name={t('cardDetails.notes')} toolbarPlace={toolbarPlace}>
        {notice}
      </EmbeddedEditor>
    );
  }
  // The status element stays in place while it is empty, since screen readers announce what
  // changes inside a live region that is already there.
  return (
    <div className={css.document}>
      <div role="status">{isInTrash && <DocumentDeletedBanner view={view} />}</div>
      <EditorPage
        editorState={editorState}
        // Without the first words: the text itself begins with them.
        name={viewName({ ...view, firstWords: '' })}
        editable={!isInTrash}
        blockId={blockId}
        header={<DocumentHeader state={editorState} view={view} editable={!isInTrash} />}
      >
        {notice}
      </EditorPage>
    </div>
  );
}
