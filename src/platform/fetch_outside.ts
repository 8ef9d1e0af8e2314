import { type Found, fetchUnnamed } from './fetch_unnamed.ts';
import { largestPicture } from './pictures/picture_limits.ts';

/**
 * How much is read of what a document names on other sites, in bytes, and for how long, in milliseconds. Anybody may
 * have written the document, and a server need not ever come to an end.
 */
export const outsideLimits = {
  page: { longest: 5000, most: 1024 * 1024 },
  // One byte tells that it is too large.
  picture: { longest: 120_000, most: largestPicture + 1 },
} as const;

/** Reads what a document names on another site. Null when there is nothing that may be read. */
export async function fetchOutside(address: string, kind: keyof typeof outsideLimits): Promise<Found | null> {
  if (!isPublicAddress(address)) return null;
  const found = await fetchUnnamed(address, outsideLimits[kind]);
  return found && isPublicAddress(found.address) ? found : null;
}

/**
 * Whether an address leads to the public web, as far as its text can tell. A document from elsewhere shall not
 * have the app ask around in the network where somebody sits.
 */
export function isPublicAddress(address: string): boolean {
  if (!URL.canParse(address)) return false;
  const { protocol, hostname } = new URL(address);
  const host = hostname.replace(/\.$/, '');
  return (
    /^https?:$/.test(protocol) &&
    (host.startsWith('[') ? !privateIpv6.test(host) : host.includes('.')) &&
    !privateIpv4.test(host) &&
    !/\.(localhost|local|internal|lan|home\.arpa)$/.test(host)
  );
}

const privateIpv4 =
  /^(0|10|127|169\.254|192\.168|172\.(1[6-9]|2\d|3[01])|100\.(6[4-9]|[7-9]\d|1[01]\d|12[0-7]))(\.\d+){1,3}$/;
/** This device, its network, and the addresses that hold an older one. */
const privateIpv6 = /^\[(::|f[cd]|fe[89ab]|64:ff9b:)/;
