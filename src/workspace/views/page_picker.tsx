/*
 * Shows a list of pages with a search field above it and reports the one that is tapped. The typed
 * text and the caller's `isOffered` narrow down what `useAllViews` delivers, and pages that share
 * a name get a second line with their place. Until the pages are read a waiting sign stands there;
 * an empty result shows a text instead.
 */
import { useState } from 'react';
import { findWords } from '~/base/find_words.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { MobileSearchField } from '~/ui_kit/pickers/mobile_search_field.tsx';
import type { SheetOptions } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { hasMouse } from '~/ui_kit/wide/is_wide.ts';
import { NameInLine } from './name_in_line.tsx';
import css from './page_picker.module.css';
import { placesOfNamesakes } from './places_of_namesakes.ts';
import { useAllViews } from './use_all_views.ts';
import type { View } from './view_cache.ts';
import { nameColor, ViewIcon, viewName } from './view_icon.tsx';

/** For the sheet that holds a `PagePicker`. */
export const pagePickerSheet = {
  withDragHandle: true,
  withHeader: true,
  withDivider: false,
  withCloseButton: true,
  withoutEndSpace: true,
  draggable: true,
  backgroundColor: 'var(--raised)',
} satisfies SheetOptions;

/** Nobody scrolls through more: the search is faster. */
const mostShown = 100;

interface PagePickerProps {
  /** Whether the page can be chosen. */
  readonly isOffered: (view: View) => boolean;
  /**
   * Gets the whole record. The picker doesn't close anything itself, so that is up to the caller.
   */
  readonly onChosen: (view: View) => void;
}

/** All pages, the newest first, and a search among them. */
export function PagePicker({ isOffered, onChosen }: PagePickerProps) {
  // Undefined while the pages are being read, which is not the same as an empty list: the first
  // shows the waiting sign, the second the text for no results.
  const views = useAllViews();
  const [wanted, setWanted] = useState('');
  const isFound = findWords(wanted);
  // The cut comes after the filter, so the limit counts only matching pages. Of 250 pages that
  // match, the 100 newest are shown, and an older one appears as soon as the search leaves fewer
  // than 100 newer ones. The order of `views` is kept.
  const found = views?.filter((view) => isFound(viewName(view)) && isOffered(view)).slice(0, mostShown);
  // Compares only the pages that are shown. A namesake that the search or the limit left out
  // doesn't give a page its second line.
  const places = placesOfNamesakes(found ?? []);
  return (
    <div className={css.pages}>
      <MobileSearchField autoFocus={hasMouse()} onChanged={setWanted} />
      {!found && <Waiting />}
      {found?.map((view) => (
        <TapArea key={view.id} className={css.page} pressReach={10} onTap={() => onChosen(view)}>
          <span className={css.icon}>
            <ViewIcon view={view} size={20} />
          </span>
          <span className={css.name}>
            <StyledText fontSize={16} overflow="ellipsis" color={nameColor(view)}>
              <NameInLine view={view} />
            </StyledText>
            {places.has(view.id) && (
              <StyledText fontSize={13} maxLines={2} color="var(--text-2)">
                {places.get(view.id)}
              </StyledText>
            )}
          </span>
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
