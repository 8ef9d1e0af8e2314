import { useRef, useState } from 'react';
import type { TextPlace } from '~/bridge/unsaved/stored_texts.ts';
import type { SaveDraft } from '~/ui_kit/draft_text_field/draft.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { SelectOptionColorGrid, selectOptionTintColor } from '~/ui_kit/pickers/select_option_color_grid.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { SelectOptionColorPB, SelectOptionPB } from '~proto/type_option_pb.ts';
import { Captioned } from './captioned.tsx';
import css from './fields.module.css';
import { NameTile } from './name_tile.tsx';
import { newOption } from './new_option.ts';
import type { TypeSectionsProps } from './type_sections.tsx';

/** What can be chosen in the cells of a field. Options get new names and colours here, but none goes. */
export function SelectOptionsSection({ values, place, onChanged }: TypeSectionsProps) {
  const { selectOption: options = [] } = values;
  /** The core keeps no option without a name, so this one waits here for its own. */
  const [added, setAdded] = useState<SelectOptionPB>();
  const isKnown = ({ id }: SelectOptionPB) => options.some((option) => option.id === id);
  const shown = added && !isKnown(added) ? [...options, added] : options;

  const change = (option: SelectOptionPB) => {
    // A stored one keeps its name while the next is being typed.
    if (place && !option.name && isKnown(option)) return undefined;
    if (option.id === added?.id) setAdded(option);
    return option.name || !place ? onChanged({ selectOption: [option] }) : undefined;
  };
  const add = () => {
    // A finger may leave the focus in the name that it has just typed.
    if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
    // One without a name begins anew: the tap has taken the focus from it.
    setAdded((last) => ({ ...newOption(), ...(last?.name === '' && { color: last.color }) }));
  };

  return (
    <Captioned title={t('grid.field.optionTitle')}>
      {shown.map((option, index) => (
        <SelectOptionRow
          key={option.id}
          option={option}
          place={place && { kind: 'optionName', ...place, optionId: option.id, color: option.color }}
          showTopBorder={index === 0}
          isNew={option.id === added?.id}
          onChanged={change}
        />
      ))}
      <NuvexOptionTile.Text
        title={t('grid.field.addOption')}
        showTopBorder={shown.length === 0}
        leading={<SvgIcon icon="16x/add" size={20} />}
        onTap={add}
      />
    </Captioned>
  );
}

interface SelectOptionRowProps {
  readonly option: SelectOptionPB;
  readonly place: TextPlace | undefined;
  readonly showTopBorder: boolean;
  /** One writes in it at once. */
  readonly isNew: boolean;
  readonly onChanged: (option: SelectOptionPB) => ReturnType<SaveDraft>;
}

function SelectOptionRow({ option, place, showTopBorder, isNew, onChanged }: SelectOptionRowProps) {
  // A name may still be on its way when the colours open, and is there when one is chosen.
  const latest = useRef(option);
  latest.current = option;
  return (
    <NameTile
      label={option.name || t('grid.field.typeANewOption')}
      hint={t('grid.field.typeANewOption')}
      name={option.name}
      place={place}
      showTopBorder={showTopBorder}
      takesFocus={isNew}
      onChanged={(name) => onChanged({ ...option, name })}
      trailing={
        <SelectOptionColorButton
          optionName={option.name}
          color={option.color}
          onChosen={(color) => void onChanged({ ...latest.current, color })}
        />
      }
    />
  );
}

interface SelectOptionColorButtonProps {
  readonly optionName: string;
  readonly color: SelectOptionColorPB;
  readonly onChosen: (color: SelectOptionColorPB) => void;
}

function SelectOptionColorButton({ optionName, color, onChosen }: SelectOptionColorButtonProps) {
  const title = t('grid.selectOption.colorPanelTitle');
  const choose = async () => {
    const chosen = await openSheet<SelectOptionColorPB>(
      (close) => <SelectOptionColorGrid selectedColor={color} onSelected={close} />,
      {
        title,
        withDragHandle: true,
        withHeader: true,
        withCloseButton: true,
        withDivider: false,
        padding: '16px 16px 0',
        backgroundColor: 'var(--raised)',
      },
    );
    if (chosen !== undefined) onChosen(chosen);
  };
  return (
    <TapArea
      className={css.color}
      label={`${title}: ${optionName}`}
      data-sample
      style={{ background: selectOptionTintColor(color) }}
      onTap={() => void choose()}
    >
      <SvgIcon icon="16x/arrow_down" size={20} />
    </TapArea>
  );
}
