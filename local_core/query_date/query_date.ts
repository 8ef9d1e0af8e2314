import { textOf } from '~/base/text_of.ts';
import type { Handlers } from '../engine/handlers.ts';
import { appWriting } from '../settings/app_language.ts';

export const queryDate: Handlers = {
  QueryDate: {
    async prepare(context, { query, inThisYear }) {
      const locale = appWriting(context.store);
      // The readers know many words and are large, and few starts of the app need them.
      const [{ readDate }, { loadDayReader }] = await Promise.all([
        import('./read_date.ts'),
        import('./day_readers.ts'),
      ]);
      const readOwn = await loadDayReader(locale).catch((error) => {
        context.warn(`Days are read in English only: ${textOf(error)}`);
        return undefined;
      });
      return () => readDate(query, new Date(), { locale, readOwn, inThisYear });
    },
  },
};
