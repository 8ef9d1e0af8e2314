import { create } from '@bufbuild/protobuf';
import { SelectOptionColorPB, type SelectOptionPB, SelectOptionPBSchema } from '~proto/type_option_pb.ts';

const colors = Object.values(SelectOptionColorPB).filter((color) => typeof color === 'number');

/** An option that the core doesn't know yet, in any of the colours. */
export function newOption(): SelectOptionPB {
  const color = colors[Math.floor(Math.random() * colors.length)];
  return create(SelectOptionPBSchema, { id: crypto.randomUUID(), color });
}
