import { services } from '~/base/services.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { viewCacheKey } from '../views/view_cache.ts';

/** Whether a page still exists. One in the trash does, and so does one that can't be read at the moment. */
export async function isPageThere(pageId: string): Promise<boolean> {
  const found = await services.get(viewCacheKey).load(pageId);
  if (found.kind === 'success') return true;
  const { code, payload } = found.failure;
  return code !== ErrorCode.RecordNotFound || payload.length > 0;
}
