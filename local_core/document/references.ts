/** Attributes of blocks and mentions that name a view. */
const viewKeys = new Set(['view_id', 'parent_id', 'page_id']);
/** What ties a date to its reminder. */
const reminderKeys = new Set(['reminder_id', 'reminder_option']);

/** The SQL condition that finds, among others, all JSON texts which `referToCopies` would change. */
export const mayRefer = (column: string) =>
  `(instr(${column}, '_id"') OR instr(${column}, '"reminder_option"'))`;

/**
 * The JSON of a copied block or text: where it names a copied view, it now names the copy. It forgets its
 * reminders, or an edit of the copy would move those of the original. What nobody can read is copied as it is.
 */
export function referToCopies(json: string, copies: ReadonlyMap<string, string>): string {
  try {
    const changed = JSON.parse(json, (key, value) => {
      if (reminderKeys.has(key)) return undefined;
      return viewKeys.has(key) ? (copies.get(value) ?? value) : value;
    });
    return JSON.stringify(changed);
  } catch {
    return json;
  }
}
