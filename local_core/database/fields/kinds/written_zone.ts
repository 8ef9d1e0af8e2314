/** What stands behind a time that a program wrote: "Z", "+02:00", "+0000", "UTC", "(GMT+2)", also with the zone's name. */
const zone =
  /(?:(?<=\d:\d{2}(?:\.\d+)?)z|[\s(]+(?:utc|gmt)(?:\s?([+-]\d{1,2}(?::?\d{2})?))?\)?|(?<=(?:\d:\d{2}|t\d{2}):\d{2}(?:\.\d+)?)\s?([+-]\d{2}:?\d{2}))(?:\s\(\D+\))?$/i;

/** The text without its time zone, and how many minutes that one is ahead of UTC. Undefined for a text without one. */
export function splitZone(text: string): { local: string; ahead: number } | undefined {
  const found = zone.exec(text);
  if (!found) return undefined;
  const [, sign, hours, minutes] = /([+-])(\d{1,2}):?(\d{2})?/.exec(found[1] ?? found[2] ?? '') ?? [];
  const ahead = Number(hours ?? 0) * 60 + Number(minutes ?? 0);
  return {
    // Such programs write parts of a second, too.
    local: text.slice(0, found.index).replace(/(?<=:\d{2})\.\d+$/, ''),
    ahead: sign === '-' ? -ahead : ahead,
  };
}
