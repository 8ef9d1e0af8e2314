import { services } from '~/base/services.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { viewCacheKey } from '../views/view_cache.ts';

/** One that can't be read just now may be there later, and one in the trash can come out of there. */
export async function isPageThere(pageId: string): Promise<boolean> {
  const found = await services.get(viewCacheKey).load(pageId);
  if (found.kind === 'success') return true;
  const { code, payload } = found.failure;
  return code !== ErrorCode.RecordNotFound || payload.length > 0;
}
