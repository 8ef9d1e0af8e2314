import { describeError } from '~/base/describe_error.ts';
import { connectedLog } from './connection.ts';

/** `logRefusal` notes a failure of the core. */
type NoFailure<What> = What extends { readonly msg: string } ? never : What;

/**
 * Writes to the core's log; the app keeps none of its own. People send it to others, and nothing that they have
 * written may be in it: so it takes a sentence of the app's own, or what was thrown, of which it tells kind and place.
 */
const logAt =
  (level: number) =>
  <What>(what: NoFailure<What>): void => {
    const text = typeof what === 'string' ? what : describeError(what);
    const keeper = connectedLog();
    if (keeper) keeper.backendLog(level, text);
    else console.warn(text);
  };

/** Traces of the start and of the cloud. */
export const logLevel0 = logAt(0);
/** Errors thrown inside state logic. */
export const logLevel1 = logAt(1);
export const logWarning = logAt(3);
export const logError = logAt(4);

let readFiles = async (): Promise<readonly File[]> => [];

/** The log as files, oldest first; also when nothing else works. */
export const readLogFiles = (): Promise<readonly File[]> => readFiles();

/** Says who has the files; the launch does. */
export const readLogFilesBy = (reader: typeof readFiles): void => {
  readFiles = reader;
};
