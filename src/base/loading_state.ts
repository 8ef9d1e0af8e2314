import type { Result } from './result.ts';

/** Whether something is still being loaded, and how the loading ended. */
export type LoadingState<Failure> =
  { readonly type: 'loading' } | { readonly type: 'finish'; readonly successOrFail: Result<void, Failure> };
