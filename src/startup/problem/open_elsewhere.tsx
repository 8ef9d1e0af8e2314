import { t } from '~/ui_kit/translations/index.ts';
import { ProblemPage } from './problem_page.tsx';

/** Stands in the app's place while another tab has the store. That one may still be writing, so it is never pushed aside. */
export const OpenElsewhere = () => <ProblemPage title={t('start.inUse')} message={t('start.inUseHint')} />;
