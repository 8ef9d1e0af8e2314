import { useState } from 'react';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { MobileSearchField } from '~/ui_kit/pickers/mobile_search_field.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { useAllViews } from '~/workspace/views/use_all_views.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import { nameColor, ViewIcon, viewName } from '~/workspace/views/view_icon.tsx';
import { documentIdKey } from '../../session/document_session.ts';
import { openTextSheet } from '../../toolbar/open_text_sheet.tsx';
import { insertInLine } from '../insert_in_line.ts';
import { mentionAttributes } from '../mention.ts';
import css from './linked_document_sheet.module.css';

/** Lets people choose a page, and mentions it at the caret. */
export async function mentionPage(state: EditorState): Promise<void> {
  const view = await openTextSheet<View>(
    state,
    (close) => <Pages exceptId={state.services.get(documentIdKey)} onChosen={close} />,
    {
      title: t('document.plugins.referencedDocument'),
      withHeader: true,
      withDivider: false,
      withCloseButton: true,
      withoutEndSpace: true,
      draggable: true,
      backgroundColor: 'var(--raised)',
    },
  );
  if (view) insertInLine(state, mentionAttributes({ type: 'page', pageId: view.id }));
}

/** Nobody scrolls through more: the search is faster. */
const mostShown = 100;

interface PagesProps {
  readonly exceptId: string | null;
  readonly onChosen: (view: View) => void;
}

function Pages({ exceptId, onChosen }: PagesProps) {
  const views = useAllViews();
  const [wanted, setWanted] = useState('');
  const found = views?.filter((view) => view.id !== exceptId && isNamed(view, wanted)).slice(0, mostShown);
  return (
    <div className={css.pages}>
      <MobileSearchField onChanged={setWanted} />
      {!found && <Waiting />}
      {found?.map((view) => (
        <TapArea key={view.id} className={css.page} pressReach={10} onTap={() => onChosen(view)}>
          <span className={css.icon}>
            <ViewIcon view={view} size={20} />
          </span>
          <StyledText fontSize={16} overflow="ellipsis" color={nameColor(view)}>
            {viewName(view)}
          </StyledText>
        </TapArea>
      ))}
      <div role="status">
        {found?.length === 0 && (
          <StyledText className={css.nothing} color="var(--text-2)">
            {t('inlineActions.noResults')}
          </StyledText>
        )}
      </div>
    </div>
  );
}

/** Whether the page has these letters in its name, large or small. */
export const isNamed = (view: View, wanted: string): boolean =>
  viewName(view).toLowerCase().includes(wanted.trim().toLowerCase());
