import type { ReactNode } from 'react';
import { NuvexAppBar } from '../app_bar/nuvex_app_bar.tsx';
import { StyledText } from '../elements/styled_text.tsx';
import { ChoiceGroup } from '../option_tile/choice_group.tsx';
import { t } from '../translations/index.ts';
import { MobileSearchField } from './mobile_search_field.tsx';
import css from './picker_page.module.css';

interface PickerPageProps {
  title: string;
  /** For a list in which people search. */
  onSearched?: (text: string) => void;
  /** No choice has what they search for. */
  isNothingFound?: boolean;
  /** The choices, as tiles. */
  children: ReactNode;
}

/** A page with a long list, of which one is chosen. */
export function PickerPage({ title, onSearched, isNothingFound, children }: PickerPageProps) {
  return (
    <main className={css.page}>
      <NuvexAppBar titleText={title} />
      {onSearched && (
        <div className={css.search}>
          <MobileSearchField onChanged={onSearched} />
        </div>
      )}
      <div className={css.choices}>
        <ChoiceGroup label={title} opensAtChosen>
          {children}
        </ChoiceGroup>
        <div role="status">
          {isNothingFound && (
            <StyledText className={css.nothing} color="var(--text-2)">
              {t('inlineActions.noResults')}
            </StyledText>
          )}
        </div>
      </div>
    </main>
  );
}
