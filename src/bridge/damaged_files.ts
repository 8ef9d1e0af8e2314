import { ServiceKey } from '~/base/services.ts';

/** What is left of damaged stores, once their readable pages were carried over. */
export interface DamagedFiles {
  /** Gives them to the person. False when they couldn't be written. */
  save(): Promise<boolean>;
  /** In bytes; 0 when there are none. */
  size(): Promise<number>;
  remove(): Promise<void>;
}

export const damagedFilesKey = new ServiceKey<DamagedFiles>('DamagedFiles');
