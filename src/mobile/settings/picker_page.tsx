import type { ReactNode } from 'react';
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { ChoiceGroup } from '~/ui_kit/option_tile/choice_group.tsx';
import { MobileSearchField } from '~/ui_kit/pickers/mobile_search_field.tsx';
import css from './picker_page.module.css';

interface PickerPageProps {
  title: string;
  /** For a list in which people search. */
  onSearched?: (text: string) => void;
  /** The choices, as tiles. */
  children: ReactNode;
}

/** A page with a long list, of which one is chosen. */
export const PickerPage = ({ title, onSearched, children }: PickerPageProps) => (
  <main className={css.page}>
    <NuvexAppBar titleText={title} />
    {onSearched && (
      <div className={css.search}>
        <MobileSearchField onChanged={onSearched} />
      </div>
    )}
    <div className={css.choices}>
      <ChoiceGroup label={title}>{children}</ChoiceGroup>
    </div>
  </main>
);
