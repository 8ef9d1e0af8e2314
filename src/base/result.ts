/** The outcome of something that can fail: a value, or the reason why there is none. */
export type Result<Value, Failure> = Success<Value> | FailureOf<Failure>;
export type Success<Value> = { readonly kind: 'success'; readonly value: Value };
export type FailureOf<Failure> = { readonly kind: 'failure'; readonly failure: Failure };

export const makeSuccess = <Value>(value: Value): Success<Value> => ({ kind: 'success', value });
export const makeFailure = <Failure>(failure: Failure): FailureOf<Failure> => ({
  kind: 'failure',
  failure,
});

export const isSuccess = <Value, Failure>(result: Result<Value, Failure>): result is Success<Value> =>
  result.kind === 'success';

export const fold = <Value, Failure, Out>(
  result: Result<Value, Failure>,
  onSuccess: (value: Value) => Out,
  onFailure: (failure: Failure) => Out,
): Out => (result.kind === 'success' ? onSuccess(result.value) : onFailure(result.failure));
