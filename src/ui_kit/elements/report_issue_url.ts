/** The new-issue page of the project's repository, a setting of the build; without one there is nowhere to report to. */
const issuePage: string = import.meta.env.VITE_NEW_ISSUE_PAGE ?? '';

const longestDetail = 1000;

/**
 * The address of a new bug report, or null when the app was built without a place for them.
 * Details fill further fields of the form; a long one is shortened, so that the address stays one that servers take.
 */
export function reportIssueUrl(details: Record<string, string> = {}, page = issuePage): string | null {
  if (!/^https:\/\/[^?#]+\/issues\/new$/.test(page)) return null;
  const { title = '[Bug] ', ...rest } = details;
  const query = new URLSearchParams({
    ...{ assignees: '', labels: '', projects: '', template: 'bug_report.yaml', title },
    ...Object.fromEntries(Object.entries(rest).map(([field, text]) => [field, text.slice(0, longestDetail)])),
  });
  return `${page}?${query}`;
}
