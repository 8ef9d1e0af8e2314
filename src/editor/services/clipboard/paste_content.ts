import { logError } from '~/bridge/log.ts';
import { attributeOf } from '~/editor/core/attributes.ts';
import { caretIn } from '~/editor/core/caret.ts';
import { Delta } from '~/editor/core/delta.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { Node } from '~/editor/core/node.ts';
import { imageNode, isEmptyLine, paragraphNode } from '~/editor/core/node_builders.ts';
import { applyAsOne } from '~/editor/core/one_transaction.ts';
import { pathEquals, pathNext } from '~/editor/core/path.ts';
import { caretAt, isCollapsed } from '~/editor/core/selection.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { objectLetter } from '~/editor/core/text_object.ts';
import { attributesOf } from '~/editor/core/text_operation.ts';
import type { CopiedBlocks } from '~/editor/formats/copied_blocks.ts';
import { plainTextOf } from '~/editor/formats/plain_text.ts';
import { inLines, tableInText } from '~/editor/formats/table_cells.ts';
import { type ClipboardContent, readClipboard } from '~/platform/clipboard.ts';
import { seenText } from '~/platform/copied_cell.ts';
import { isLinkAddress } from '~/platform/links.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { sayLoading } from '~/ui_kit/message_bar/say_loading.ts';
import { addPicture } from '~/ui_kit/pictures/add_picture.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { awaitArrival } from '../await_arrival.ts';
import { cellOf, isMultiline, keepsLineBreaks } from '../blocks/block_rules.ts';
import { deleteSelection } from '../input/delete_selection.ts';
import { fieldValueOf, selectionOf } from '../input/field_value.ts';
import { applyTyping } from '../input/typing.ts';
import { CommandDispatcher } from '../keyboard/command_dispatcher.ts';
import { fillCells } from './fill_cells.ts';
import { HeldPlace } from './held_place.ts';
import { insertBlocks, isLine, partedAtBreaks } from './insert_blocks.ts';
import { linkedText, onlyAddressIn } from './linked_text.ts';
import { bulletsAsTasks, listInLines } from './list_in_text.ts';
import { partAccents, withPartedAccents } from './part_accents.ts';
import { putBack } from './put_back.ts';

/** For buttons: the browser may ask the person first. */
export async function pasteClipboard(state: EditorState): Promise<void> {
  // Reading may take a moment, in which somebody writes on, or leaves the text.
  const place = new HeldPlace(state);
  try {
    const content = await readClipboard();
    if (place.isCalledOff) return;
    if (content) await pasteInto(place, state, content);
    else showMessage(t('editor.pasteRefused'));
  } finally {
    place.release();
  }
}

/** Puts the content in the place of what is selected, in one step. Nothing happens before it is read to its end. */
export async function pasteContent(state: EditorState, content: ClipboardContent): Promise<void> {
  const place = new HeldPlace(state);
  await pasteInto(place, state, content).finally(place.release);
}

async function pasteInto(place: HeldPlace, state: EditorState, content: ClipboardContent): Promise<void> {
  await sayLoading(awaitArrival(state, readAndFill(place, state, content)));
  state.undoManager.seal();
}

async function readAndFill(place: HeldPlace, state: EditorState, content: ClipboardContent): Promise<void> {
  const text = partAccents(new Delta().insert(content.text.replace(/\r\n?/g, '\n'))).toPlainText();
  // An undo takes back the paste alone, not what was typed right before or behind it.
  state.undoManager.seal();
  if (putBack(state, content) || linkSelection(state, text)) return;
  const named = await objectNamedBy(state, text);
  if (named) {
    place.fill((target) => replaceSelection(target, (trial) => insertBlocks(trial, [named])));
    return;
  }
  if (insertAddress(state, text)) return;
  const pasted = await readBlocks(state, content, text);
  state.undoManager.seal();
  const words = pasted.words ?? (text || plainTextOf(pasted.blocks, state.blockTypes));
  place.fill((target) => {
    const [table = tableInText(words), ...below] = pasted.blocks;
    if (fillCells(target, table, below)) return;
    const blocks = fittingBlocks(target, pasted);
    const comeIn = (trial: EditorState) => {
      const isWithinText = pasted.isTitle && caretIn(trial)?.node.delta?.length;
      insertBlocks(trial, isWithinText ? blocks.map(withoutChildren) : blocks, pasted.openEnds);
    };
    if (blocks.length > 0) replaceSelection(target, comeIn);
    else if (words) pasteText(target, isInCode(target) ? seenText(words, content.html ?? '') : words);
  });
}

const withoutChildren = (block: Node): Node => block.copyWith({ children: [] });

/** The blocks that a paste brings; none where it's a mere text. */
async function readBlocks(
  state: EditorState,
  { html, pictures = [] }: ClipboardContent,
  text: string,
): Promise<CopiedBlocks> {
  const comesItself = !text && pictures.length > 0;
  const copied = html ? await readHtml(state, { html, text }, comesItself) : noBlocks;
  const { blocks } = copied;
  // A copied picture comes as an address, too, at which it may be gone tomorrow.
  const isAlone = comesItself && blocks.length < 2 && blocks.every(isFromTheWeb);
  if (!isAlone) return copied;
  if (isInCode(state)) {
    showMessage(t('editor.noPictureHere'));
    return noBlocks;
  }
  const added = await Promise.all(pictures.map(addPicture));
  const images = added.flatMap((one) => (one.kind === 'success' ? imageNode(one.value) : []));
  const refused = added.find((one) => one.kind === 'failure');
  if (refused && (images.length > 0 || blocks.length === 0)) showMessage(refused.failure);
  return images.length > 0 ? { blocks: images } : copied;
}

const noBlocks: CopiedBlocks = { blocks: [] };

const isFromTheWeb = ({ type, attributes }: Node): boolean =>
  type === 'image' && /^http/.test(String(attributeOf(attributes, 'url')));

/** The means to read HTML are loaded at the first paste. */
async function readHtml(
  state: EditorState,
  content: { html: string; text: string },
  comesItself: boolean,
): Promise<CopiedBlocks> {
  try {
    const { pastedBlocks, storePictures } = await import('./pasted_blocks.ts');
    const copied = await pastedBlocks(content, state.blockTypes);
    const blocks = copied.blocks.map(withPartedAccents);
    return { ...copied, blocks: isInCode(state) ? blocks : await storePictures(blocks, comesItself) };
  } catch (error) {
    // Never what was copied: people send their logs to others.
    logError(`Copied HTML can't be read: ${error instanceof Error ? error.name : 'unknown'}`);
    return noBlocks;
  }
}

/** What can stand at the caret: in a table's cell the words as one block with pictures below, and in code no block. */
function fittingBlocks(state: EditorState, pasted: CopiedBlocks): readonly Node[] {
  const { blocks, openEnds } = pasted;
  if (blocks.length === 0) return blocks;
  if (!isInLines(state)) {
    const areLines = blocks.every(isLine) && !openEnds?.start && !openEnds?.end;
    const lines = areLines ? blocks.flatMap(partedAtBreaks).map(({ delta }) => delta!) : [];
    const node = firstNode(state);
    const isEmptyTask = node?.type === 'todo_list' && node.delta?.length === 0;
    return itemsIn(state, lines) ?? (isEmptyTask ? bulletsAsTasks(pasted) : null) ?? blocks;
  }
  if (isInCode(state)) return [];
  const { delta, children } = inLines(blocks);
  return [paragraphNode({ delta: delta! }), ...children.map((child) => child.copyWith())];
}

/** Code and the cells of a table hold lines, not blocks. */
function isInLines(state: EditorState): boolean {
  const node = firstNode(state);
  return node !== null && keepsLineBreaks(state, node);
}

/** Code holds letters alone: no look of theirs would show, nor any link. */
function isInCode(state: EditorState): boolean {
  const node = firstNode(state);
  return node !== null && isMultiline(state, node);
}

const firstNode = (state: EditorState): Node | null =>
  state.selection && state.getNodeAtPath(normalized(state, state.selection).start.path);

/** Selected words become a link when an address is pasted on them. */
function linkSelection(state: EditorState, text: string): boolean {
  const { selection } = state;
  const href = onlyAddressIn(text);
  if (!href || !selection || isCollapsed(selection) || isInCode(state)) return false;
  const { start, end } = normalized(state, selection);
  const node = state.getNodeAtPath(start.path);
  if (!node?.delta || !pathEquals(start.path, end.path)) return false;
  const transaction = createTransaction(state);
  transaction.formatText(node, start.offset, end.offset - start.offset, { href });
  state.apply(transaction);
  return true;
}

/** A line with what an address names in the app itself, such as a page. */
async function objectNamedBy(state: EditorState, text: string): Promise<Node | null> {
  const address = onlyAddressIn(text);
  if (!address || isInCode(state)) return null;
  for (const { attribute, fromAddress } of state.blockTypes.textObjects) {
    const value = await fromAddress?.(address);
    if (value) return paragraphNode({ delta: new Delta().insert(objectLetter, { [attribute]: value }) });
  }
  return null;
}

/** An address that comes alone to an empty line can make a block. One writes on in the line, which is below it then. */
function insertAddress(state: EditorState, text: string): boolean {
  const address = onlyAddressIn(text);
  const line = caretIn(state)?.node;
  if (!address || !isLinkAddress(address) || !line || !isEmptyLine(line) || cellOf(state, line)) return false;
  const type = state.blockTypes.all.find(({ fromAddress }) => fromAddress);
  if (!type) return false;
  const transaction = createTransaction(state);
  transaction.insertNode(line.path, new Node({ type: type.type, attributes: type.fromAddress!(address) }));
  transaction.afterSelection = caretAt(pathNext(line.path));
  state.apply(transaction);
  return true;
}

/** Goes in as if it were typed at once, but no sign in it stands for a command. Addresses become links. */
function pasteText(state: EditorState, text: string): void {
  const blocks = isInLines(state) ? null : blocksInText(state, text);
  if (blocks?.every(({ type }) => state.blockTypes.named(type))) {
    replaceSelection(state, (trial) => insertBlocks(trial, blocks));
    return;
  }
  const texts = isInLines(state) ? [text] : text.split('\n');
  const lines = isInCode(state) ? [] : texts.map(linkedText);
  if (lines.some((line) => line.operations.some(attributesOf))) {
    replaceSelection(state, (trial) =>
      insertBlocks(
        trial,
        lines.map((delta) => paragraphNode({ delta })),
      ),
    );
    return;
  }
  const type = (target: EditorState) =>
    applyTyping(target, new CommandDispatcher(target), { ...selectionOf(fieldValueOf(target)), text });
  const { start, end } = state.selection!;
  if (pathEquals(start.path, end.path) && state.getNodeAtPath(start.path)?.delta) type(state);
  else applyAsOne(state, type);
}

/** The table that a text holds or, within a list, its items. Null for mere lines. */
function blocksInText(state: EditorState, text: string): Node[] | null {
  const table = tableInText(text);
  return table ? [table] : itemsIn(state, text.split('\n').map(linkedText));
}

/** Within a list, the lines as items. Null elsewhere, and for other lines. */
function itemsIn(state: EditorState, lines: readonly Delta[]): Node[] | null {
  const node = firstNode(state);
  if (!node || !state.blockTypes.named(node.type)?.isListItem) return null;
  return listInLines(lines, node.type, node.delta?.length === 0);
}

function replaceSelection(state: EditorState, insert: (state: EditorState) => void): void {
  if (isCollapsed(state.selection!)) {
    insert(state);
    return;
  }
  applyAsOne(state, (trial) => {
    deleteSelection(trial);
    insert(trial);
  });
}
