/*
 * Times the way from protobuf bytes to the editor's tree, decoding included. The bytes are made
 * once beforehand and outside the timing, so each of the nine rounds begins with the same answer.
 */
import { create, fromBinary, toBinary } from '@bufbuild/protobuf';
import { DocumentDataPBSchema } from '../proto/generated/document_pb.ts';
import { documentFromData } from '../src/document/session/document_from_data.ts';
import { type Measurement, median } from './measurement.ts';

const count = 10_000;

/** From the core's answer to the tree, for a page as long as a book. */
export default async function measureOpening(): Promise<Measurement[]> {
  // The ids tie the parts together: block b7 names cb7 for its children and tb7 for its text, and
  // the maps below use the same names as keys.
  const block = (id: string, ty: string, data: unknown) => ({
    id,
    ty,
    data: JSON.stringify(data),
    childrenId: `c${id}`,
    externalId: `t${id}`,
    externalType: 'text',
  });
  const ids = Array.from({ length: count }, (_, n) => `b${n}`);
  const delta = [
    { insert: 'A line as people write them, with a ' },
    { insert: 'bold', attributes: { bold: true } },
  ];
  // The order of the paragraphs comes from the children of `cpage`. Paragraphs have no entry of
  // their own there, and their text stands both in the block's data and in `textMap`.
  const answer = toBinary(
    DocumentDataPBSchema,
    create(DocumentDataPBSchema, {
      pageId: 'page',
      blocks: Object.fromEntries([
        ['page', block('page', 'page', {})],
        ...ids.map((id) => [id, block(id, 'paragraph', { delta })] as const),
      ]),
      meta: {
        childrenMap: { cpage: { children: ids } },
        textMap: Object.fromEntries(ids.map((id) => [`t${id}`, JSON.stringify(delta)])),
      },
    }),
  );
  const times = Array.from({ length: 9 }, () => {
    const begin = performance.now();
    const document = documentFromData(fromBinary(DocumentDataPBSchema, answer));
    // A tree that lost blocks would be built faster and look like a gain, so the run stops
    // instead.
    if (document.root.children.length !== count) throw new Error('Blocks are missing');
    return performance.now() - begin;
  });
  return [
    { name: "opening 10,000 blocks from the core's answer", value: median(times), unit: 'ms', limit: 100 },
  ];
}
