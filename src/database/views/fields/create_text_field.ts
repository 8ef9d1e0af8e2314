import { send } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { FieldType } from '~proto/field_pb.ts';
import { type Neighbor, positionOf } from './neighbor.ts';

/** Makes a field at once, to be named and set where it stands. Answers with its id. */
export async function createTextField(viewId: string, neighbor: Neighbor = {}): Promise<string | undefined> {
  const field = { viewId, fieldType: FieldType.RichText, fieldPosition: positionOf(neighbor) };
  const created = await runCommand(send('CreateField', field));
  return created.kind === 'success' ? created.value.id : undefined;
}
