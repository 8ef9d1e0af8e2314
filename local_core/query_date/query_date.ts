import type { Handlers } from '../engine/handlers.ts';

export const queryDate: Handlers = {
  QueryDate: {
    async prepare(_, { query }) {
      // The reader knows much English and is large, and few starts of the app need it.
      const { readDate } = await import('./read_date.ts');
      return () => ({ date: readDate(query, new Date()) });
    },
  },
};
