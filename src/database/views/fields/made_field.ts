import type { CoreResult } from '~/bridge/dispatch.ts';

/** Views for which somebody is just making a field. */
const awaiting = new Set<string>();

/** Makes a field, which the view's table then brings into sight. */
export async function makeField<T>(viewId: string, making: Promise<CoreResult<T>>): Promise<CoreResult<T>> {
  awaiting.add(viewId);
  const made = await making;
  if (made.kind === 'failure') awaiting.delete(viewId);
  return made;
}

/** Whether a new field in the view was made here, and not by somebody else. True only once for each field. */
export const takeMadeField = (viewId: string): boolean => awaiting.delete(viewId);
