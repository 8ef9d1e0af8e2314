import { create } from '@bufbuild/protobuf';
import { readTypeOption, writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { SelectOptionCellDataPBSchema } from '~proto/cell_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { SelectOptionColorPB, type SelectOptionPB, SelectOptionPBSchema } from '~proto/type_option_pb.ts';
import { encode } from '../../../engine/encoded.ts';
import { newId } from '../../../engine/ids.ts';
import { refuse } from '../../../engine/refusal.ts';
import type { Field } from '../field.ts';
import type { FieldKind } from '../field_kind.ts';
import { knownOptions } from './known_options.ts';

type SelectType = FieldType.SingleSelect | FieldType.MultiSelect;

/** The content is the list of chosen option ids as JSON. Ids of options that are gone stay in it, unseen. */
function select(fieldType: SelectType, newName: FieldKind['newName']): FieldKind {
  const read = (typeOptionData: Uint8Array) => readTypeOption({ fieldType, typeOptionData }, fieldType)!;
  return {
    keeps: 'json',
    newName,
    newOption: () => writeTypeOption(fieldType, {}),
    checkOption: (option, former) => {
      const names = new Map(former && read(former).options.map(({ id, name }) => [id, name]));
      const { options, disableColor } = read(option);
      const sound = new Map<string, SelectOptionPB>();
      for (const { id, name, color } of options) {
        // An option without a name keeps the one it had, and a new one is left out.
        const soundName = name || names.get(id);
        if (soundName) {
          const soundId = id || newId();
          sound.set(soundId, create(SelectOptionPBSchema, { id: soundId, name: soundName, color }));
        }
      }
      for (const option of sound.values()) {
        if (option.name !== names.get(option.id)) refuseSameName(option, sound.values());
      }
      return writeTypeOption(fieldType, { options: [...sound.values()], disableColor });
    },
    cells: (field) => {
      const { idByName } = knownOptions(field);
      const chosen = choicesOf(field);
      return {
        encode: (content) => encode(SelectOptionCellDataPBSchema, { selectOptions: chosen(content) }),
        texts: (content) => chosen(content).map(({ name }) => name),
        fromTexts: (texts) => {
          const ids = texts.flatMap((text) => idByName.get(text.trim()) ?? []);
          return writeChoices(fieldType === FieldType.SingleSelect ? ids.slice(0, 1) : ids);
        },
      };
    },
  };
}

export const singleSelect = select(FieldType.SingleSelect, (say) => say('Select'));
export const multiSelect = select(FieldType.MultiSelect, (say) => say('Multiselect'));

export const selectTypes: readonly FieldType[] = [FieldType.SingleSelect, FieldType.MultiSelect];

export const isSelect = (fieldType: FieldType): fieldType is SelectType => selectTypes.includes(fieldType);

/** The options of a select field; none for other fields. */
export const optionsOf = (field: Pick<Field, 'fieldType' | 'typeOptionData'>): readonly SelectOptionPB[] =>
  knownOptions(field).all;

/** Finds the options that a cell of the field has chosen, by its content. */
export function choicesOf(field: Field): (content: string) => SelectOptionPB[] {
  const { byId } = knownOptions(field);
  return (content) => readChoices(content).flatMap((id) => byId.get(id) ?? []);
}

export const readChoices = (content: string): string[] => (content ? JSON.parse(content) : []);
export const writeChoices = (ids: readonly string[]) => (ids.length ? JSON.stringify([...new Set(ids)]) : '');

/** Whoever chooses an option by its name couldn't tell them apart. Those that are alike already stay so. */
export function refuseSameName({ id, name }: SelectOptionPB, options: Iterable<SelectOptionPB>): void {
  for (const other of options) {
    if (other.id !== id && other.name === name) {
      refuse(ErrorCode.RecordAlreadyExists, 'There is an option with this name already.');
    }
  }
}

const colors = Object.values(SelectOptionColorPB).filter((color) => typeof color === 'number');

/** A new option, in the colour that follows the last one's. */
export function newOption(name: string, options: readonly SelectOptionPB[]): SelectOptionPB {
  return create(SelectOptionPBSchema, { id: newId(), name, color: colors[options.length % colors.length] });
}

/** The content after some options were chosen and others not. A single choice is the last one made. */
export function changeChoices(
  field: Field,
  content: string,
  { chosen = [], unchosen = [] }: { chosen?: readonly string[]; unchosen?: readonly string[] },
): string {
  const { byId } = knownOptions(field);
  const added = chosen.filter((id) => byId.has(id));
  if (field.fieldType === FieldType.SingleSelect && added.length) return writeChoices(added.slice(-1));
  return writeChoices([...readChoices(content).filter((id) => !unchosen.includes(id)), ...added]);
}

/** The field's type option with other options. */
export function withOptions(field: Field, options: readonly SelectOptionPB[]): Uint8Array {
  const typeOption = readTypeOption(field, FieldType.SingleSelect, FieldType.MultiSelect);
  return writeTypeOption(field.fieldType as SelectType, { ...typeOption, options: [...options] });
}
