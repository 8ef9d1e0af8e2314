import { URLCellDataPBSchema } from '~proto/cell_pb.ts';
import { encode } from '../../../engine/encoded.ts';
import { type FieldKind, withoutOption } from '../field_kind.ts';

/** The content is the text as it was written. */
export const url: FieldKind = {
  keeps: 'words',
  ...withoutOption,
  newName: (say) => say('URL'),
  cells: () => ({
    encode: (content) => encode(URLCellDataPBSchema, { content, url: addressIn(content) }),
    texts: (text) => [text],
    fromTexts: (texts) => texts.join(', '),
    fromTyping: (text) => text,
  }),
};

const schemes = /^(https?|mailto|tel):/i;
const host = /^(([\p{L}\p{N}_-]+\.)+\p{L}{2,}|(\d{1,3}\.){3}\d{1,3}|localhost)(:\d+)?([/?#]\S*)?$/u;

/** The address that a text can open; empty when it is none. */
function addressIn(text: string): string {
  const address = text.trim();
  if (schemes.test(address)) return address;
  return host.test(address) ? `http://${address}` : '';
}
