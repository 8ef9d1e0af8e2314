import { t } from '~/ui_kit/translations/index.ts';
import type { Elsewhere } from '../launch/store_turn.ts';
import { ProblemButton, ProblemPage } from './problem_page.tsx';

/** Stands in the app's place while another tab has the store. That one may still be writing, so it is asked, never pushed aside. */
export const OpenElsewhere = ({ openHere, isAsked }: Elsewhere) => (
  <ProblemPage title={t('start.inUse')} message={t(isAsked ? 'start.comingHint' : 'start.inUseHint')}>
    {openHere && !isAsked && <ProblemButton label={t('start.openHere')} onTap={openHere} />}
  </ProblemPage>
);
