import { textOf } from '~/base/text_of.ts';
import { connectedLog } from './connection.ts';

/** Writes to the core's log; the app keeps none of its own. Any value will do: secrets in it are masked. */
const logAt =
  (level: number) =>
  (value: unknown): void => {
    const text = textOf(value);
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
