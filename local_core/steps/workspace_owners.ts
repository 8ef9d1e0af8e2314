import type { Step } from '../store/steps.ts';

/** Several people may use the app on one device, and none may reach what another has. */
export const workspaceOwners: Step = {
  name: 'workspace owners',
  sql: `
  -- Who made a further workspace. Null for the one with which a user began: \`users\` names it.
  ALTER TABLE workspaces ADD COLUMN owner INTEGER;
  -- Where several people could have made it, nobody gets it.
  UPDATE workspaces SET owner =
    (SELECT max(id) FROM users HAVING count(*) = 1 AND max(workspace_id) <> workspaces.id);
  `,
};
