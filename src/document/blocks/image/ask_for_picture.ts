import type { Attributes } from '~/editor/core/attributes.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { pictureAttributes } from '~/editor/core/node_builders.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import type { AddedPicture } from '~/ui_kit/pictures/add_picture.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { isLocalUser } from '~/user/user_profile.ts';
import { isInDocument } from '../../block_actions/run_block_action.ts';
import { awaitPicture } from '../../image_picker/coming_pictures.ts';
import { pickImage } from '../../image_picker/pick_image.tsx';
import { makeRoom } from '../../toolbar/open_text_sheet.tsx';
import { uploadPicture } from './upload_picture.ts';

/** Lets the person choose the picture of a block. When they choose none, the block stays as it is. */
export async function askForPicture(state: EditorState, node: Node): Promise<void> {
  const comeBack = makeRoom(state, { block: node });
  const picked = await pickImage({ title: t('editor.image') });
  comeBack();
  if (picked?.kind === 'own') await awaitPicture(state, node, setPicture(state, node, picked.arrival));
  else if (picked?.kind === 'web') update(state, node, { url: picked.url });
}

/** With an account in a cloud the picture goes there first, for the person's other devices. */
async function setPicture(
  state: EditorState,
  node: Node,
  arrival: Promise<AddedPicture | undefined>,
): Promise<void> {
  const picture = await arrival;
  if (!picture) return;
  let [url, imageType] = [picture.name, storedHere];
  if (!isLocalUser()) {
    const uploaded = await runCommand(uploadPicture(picture.name));
    if (uploaded.kind === 'failure') return;
    [url, imageType] = [uploaded.value, storedInCloud];
  }
  update(state, node, { ...pictureAttributes({ ...picture, name: url }), image_type: imageType });
}

function update(state: EditorState, node: Node, attributes: Attributes): void {
  if (!isInDocument(state, node)) return;
  const transaction = createTransaction(state);
  transaction.updateNode(node, attributes);
  state.apply(transaction, { updateSelection: false });
}

/** As documents tell where a picture lies. */
const storedHere = 0;
const storedInCloud = 1;
