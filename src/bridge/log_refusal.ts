import { ErrorCode } from '~proto/envelope_pb.ts';
import { logError } from './log.ts';

/** The request or the notification that each failure came with. */
const sources = new WeakMap<object, string>();

export const rememberSource = (failure: object, source: string): void => void sources.set(failure, source);

/** Notes that the core refused something, and why. The failure's own words stay out: they may hold people's. */
export function logRefusal(failure: { readonly msg: string; readonly code?: unknown }): void {
  const source = sources.get(failure) ?? 'A command';
  logError(`${source} was refused: ${ErrorCode[failure.code as ErrorCode] ?? 'for another reason'}`);
}
