import { ServiceKey } from '~/base/services.ts';

/** Writes into a document that no page shows, before all that stands there. The launch registers it. */
export type WriteFirstLine = (documentId: string, text: string) => Promise<void>;

export const writeFirstLineKey = new ServiceKey<WriteFirstLine>('writeFirstLine');
