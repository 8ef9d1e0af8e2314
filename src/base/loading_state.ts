import type { Result } from './result.ts';

/** Whether something is still being loaded, and how the loading ended. */
export type LoadingState<Failure> =
  { readonly type: 'loading' } | { readonly type: 'finish'; readonly successOrFail: Result<void, Failure> };

/** Why the loading failed; undefined while it hasn't. */
export const failureOf = <Failure>(loading: LoadingState<Failure>): Failure | undefined =>
  loading.type === 'finish' && loading.successOrFail.kind === 'failure'
    ? loading.successOrFail.failure
    : undefined;
