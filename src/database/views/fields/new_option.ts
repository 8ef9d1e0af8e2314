import { create } from '@bufbuild/protobuf';
import { type SelectOptionPB, SelectOptionPBSchema } from '~proto/type_option_pb.ts';
import { optionColors } from '../../cells/select_option/option_colors.ts';

/** An option that the core doesn't know yet, in any of the colours. */
export function newOption(): SelectOptionPB {
  const color = optionColors[Math.floor(Math.random() * optionColors.length)];
  return create(SelectOptionPBSchema, { id: crypto.randomUUID(), color });
}
