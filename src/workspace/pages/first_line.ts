import { ServiceKey } from '~/base/services.ts';

/**
 * Writes into a document that no page shows, before all that stands there. Answers false when that can't be opened, after
 * the person was told. The launch registers it.
 */
export type WriteFirstLine = (documentId: string, text: string) => Promise<boolean>;

export const writeFirstLineKey = new ServiceKey<WriteFirstLine>('writeFirstLine');
