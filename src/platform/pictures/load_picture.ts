import { services } from '~/base/services.ts';
import { logError } from '~/bridge/log.ts';
import { fetchOutside, isPublicAddress, outsideLimits } from '../fetch_outside.ts';
import { isLinkAddress, toOpenableAddress } from '../links.ts';
import { findKeptPicture, keepPicture } from './kept_pictures.ts';
import { pictureAccessKey } from './picture_access.ts';
import { largestPicture } from './picture_limits.ts';
import { isStoredPicture, readStoredPicture } from './picture_store.ts';

/** The address of a picture on the web, complete; undefined for all else that a document may name. */
export function webPictureAddress(source: string): string | undefined {
  const address = source.trim();
  return /^https?:\/\//i.test(address) && URL.canParse(address) ? new URL(address).href : undefined;
}

/** The picture's address that somebody has typed; undefined when it's none. */
export function typedPictureAddress(text: string): string | undefined {
  if (!isLinkAddress(text) || !toOpenableAddress(text)?.startsWith('http')) return undefined;
  const address = webPictureAddress(text) ?? webPictureAddress(`https://${text.trim()}`);
  return address && isPublicAddress(address) ? address : undefined;
}

/**
 * Finds what a document names as a picture: the picture itself, or an address at which only the browser may
 * read it. Undefined when there's nothing to show; no other text leads anywhere.
 */
export async function loadPicture(source: string): Promise<Blob | string | undefined> {
  if (isStoredPicture(source)) return readStoredPicture(source);
  const address = webPictureAddress(source);
  if (!address) return undefined;
  const access = await services.get(pictureAccessKey)(new URL(address));
  if (!access && !isPublicAddress(address)) return undefined;
  const kept = await findKeptPicture(address).catch(logError);
  if (kept) return kept;
  const askedAt = Date.now();
  const found = access
    ? await fetchWithLeave(address, access.headers)
    : (await fetchOutside(address, 'picture'))?.content;
  if (found && found.size > largestPicture) return undefined;
  // An error page is no picture, and a drawing that can run scripts never gets an address of the app.
  if (found && /^image\/(?!svg)/.test(found.type)) {
    keepPicture(address, found, askedAt).catch(logError);
    return found;
  }
  return access ? undefined : address;
}

/** A redirect ends it: it could carry the person's leave to another site. */
async function fetchWithLeave(address: string, headers: HeadersInit): Promise<Blob | null> {
  try {
    const answer = await fetch(address, {
      headers,
      redirect: 'error',
      credentials: 'omit',
      referrerPolicy: 'no-referrer',
      // The browser's own copy would be anybody's.
      cache: 'no-store',
      signal: AbortSignal.timeout(outsideLimits.picture.longest),
    });
    return answer.ok ? await answer.blob() : null;
  } catch {
    return null;
  }
}
