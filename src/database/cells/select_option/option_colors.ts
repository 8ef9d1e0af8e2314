import { SelectOptionColorPB } from '~proto/type_option_pb.ts';

/** In the order in which new options get them. */
export const optionColors = Object.values(SelectOptionColorPB).filter((color) => typeof color === 'number');
