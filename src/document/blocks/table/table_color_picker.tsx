/*
 * Lets people choose the background of a row or a column, from swatches or by a typed hex value
 * and opacity. The chosen colour is not kept here: it is read from the document, and swatches and
 * fields alike hand their colour to TableEdit, after which the changed document decides which
 * swatch is marked. Only the typed text is state of its own, and it reaches the document when a
 * field is submitted or cancelled.
 */
import { type ReactNode, useState } from 'react';
import { attributeOf } from '~/editor/core/attributes.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { groundOf } from '~/editor/services/blocks/ground.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { StyledTextField } from '~/ui_kit/elements/styled_text_field.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { ChoiceGroup } from '~/ui_kit/option_tile/choice_group.tsx';
import { nuvexTints, tintColor, tintId, tintName } from '~/ui_kit/theme/nuvex_tint.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { useEditorFact } from '../../toolbar/use_editor_fact.ts';
import { composeCustomColor, typedColorOf } from './custom_color.ts';
import css from './table_color_picker.module.css';
import { cellsIn, colorKeys, TableEdit, type TableLine } from './table_edit.ts';
import { gridOf } from './table_grid.ts';

interface TableColorPickerProps {
  state: EditorState;
  table: Node;
  line: TableLine;
}

/** The app's tints, and any other colour, for a row or a column. Each shows at once in the table above. */
export function TableColorPicker({ state, table, line }: TableColorPickerProps) {
  const stored = useEditorFact(state, () => {
    // The first cell speaks for the whole line. Rows and columns have keys of their own, so the
    // colour of a row is found even where that of a column covers it.
    const [first] = cellsIn(gridOf(table).rows, line);
    const color = attributeOf(first?.attributes, colorKeys[line.direction]);
    return typeof color === 'string' ? color : '';
  });
  const choose = (color: string) => TableEdit.setBackgroundColor(state, table, line, color);
  return (
    <div className={css.picker}>
      <ChoiceGroup className={css.colors} label={t('document.plugins.table.bgColor')}>
        <Swatch
          name={t('document.plugins.optionAction.defaultColor')}
          isChosen={groundOf(stored) === null}
          onTap={() => choose('velquist_table_cell_default_color')}
        >
          <span className={css.none} />
        </Swatch>
        {nuvexTints.map((tint) => {
          // Compared by id, as this is what a tap hands on, and not by the colour that is drawn.
          const isChosen = stored === tintId(tint);
          return (
            <Swatch
              key={tint}
              name={tintName(tint)}
              color={tintColor(tint)}
              isChosen={isChosen}
              onTap={() => choose(isChosen ? '' : tintId(tint))}
            >
              {isChosen && <SvgIcon icon="16x/m_blue_check" size={28} color="var(--accent-text)" />}
            </Swatch>
          );
        })}
      </ChoiceGroup>
      <CustomColorSection stored={stored} onSubmitted={choose} />
    </div>
  );
}

interface SwatchProps {
  name: string;
  /**
   * Left out for the default colour, whose swatch has no background of its own and shows its child
   * instead.
   */
  color?: string;
  isChosen: boolean;
  onTap: () => void;
  children: ReactNode;
}

/**
 * A colour says nothing to a screen reader, so the label carries its name and aria-checked the
 * choice.
 */
const Swatch = ({ name, color, isChosen, onTap, children }: SwatchProps) => (
  <TapArea
    role="radio"
    data-sample
    aria-checked={isChosen}
    label={name}
    className={css.color}
    style={{ background: color }}
    onTap={onTap}
  >
    {children}
  </TapArea>
);

interface CustomColorSectionProps {
  stored: string;
  onSubmitted: (color: string) => void;
}

function CustomColorSection({ stored, onSubmitted }: CustomColorSectionProps) {
  // Read from the stored colour once, when the section first appears. A tint chosen later doesn't
  // overwrite what stands in the fields.
  const [typed, setTyped] = useState(() => typedColorOf(stored));
  // True from a change in either field until a valid colour is submitted.
  const [isTyped, setIsTyped] = useState(false);
  const color = composeCustomColor(typed);
  const change = (changes: Partial<typeof typed>) => {
    setTyped({ ...typed, ...changes });
    setIsTyped(true);
  };
  const submit = () => {
    // Cancelling a field leads here too. Text that makes no colour must not reach the document,
    // and without a change there is nothing to store again.
    if (!color || !isTyped) return;
    setIsTyped(false);
    onSubmitted(color);
  };
  // Tried with the opacity emptied, so that a wrong opacity doesn't mark the hex field. The
  // opacity in turn is marked only when the hex value is right, so the two are never marked
  // together.
  const isHexWrong = composeCustomColor({ ...typed, opacity: '' }) === null;
  return (
    <section className={css.custom}>
      <StyledText as="h3" fontWeight={500}>
        {t('editor.customColor')}
      </StyledText>
      <div className={css.fields}>
        <span data-sample className={css.preview} style={{ background: groundOf(color)?.background }} />
        <ColorField
          name={t('editor.hexValue')}
          text={typed.hex}
          isWrong={isHexWrong}
          onChanged={(hex) => change({ hex })}
          onSubmitted={submit}
        />
        <ColorField
          name={t('editor.opacity')}
          text={typed.opacity}
          unit="%"
          isWrong={!color && !isHexWrong}
          onChanged={(opacity) => change({ opacity })}
          onSubmitted={submit}
        />
      </div>
    </section>
  );
}

interface ColorFieldProps {
  name: string;
  text: string;
  /**
   * Stands behind the text, and also asks for a keyboard with digits.
   */
  unit?: string;
  isWrong: boolean;
  onChanged: (text: string) => void;
  onSubmitted: () => void;
}

/**
 * Cancelling does the same as submitting, so that what was typed is handed on rather than dropped.
 */
const ColorField = ({ name, text, unit, isWrong, onChanged, onSubmitted }: ColorFieldProps) => (
  <div className={css.field}>
    <StyledText fontSize={12} color="var(--text-2)">
      {name}
    </StyledText>
    <StyledTextField
      label={name}
      text={text}
      height={40}
      inputMode={unit ? 'numeric' : 'text'}
      textInputAction="done"
      errorText={isWrong ? name : undefined}
      suffixIcon={unit}
      onChanged={onChanged}
      onSubmitted={onSubmitted}
      onCanceled={onSubmitted}
    />
  </div>
);
