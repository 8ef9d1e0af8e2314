/*
 * Lets people colour the selected words and what lies behind them. `showColors` opens a menu or a
 * sheet, and the sheet shows `TextAndBackgroundColorPicker`, which has one `ColorGrid` for each of
 * the two attributes. A grid reads its current colour from the selection and writes a tapped one
 * back with `formatDelta`, so the document itself holds the choice and the grids keep no copy.
 */
import { type Argb, cssColor, parseColorString, writeHexColor } from '~/base/color_text.ts';
import { logError } from '~/bridge/log.ts';
import {
  canHaveLooks,
  formatDelta,
  getDeltaAttributeValueInSelection,
} from '~/editor/commands/text_formats.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { isCollapsed } from '~/editor/core/selection.ts';
import { selectionExtraInfo } from '~/editor/services/selection/selection_extra_info.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { ChoiceGroup } from '~/ui_kit/option_tile/choice_group.tsx';
import { type TextKey, t } from '~/ui_kit/translations/index.ts';
import { hasMouse } from '~/ui_kit/wide/is_wide.ts';
import css from './color_sheet.module.css';
import { openTextSheet, toolbarSheet, whileSheetIsOpen } from './open_text_sheet.tsx';
import { useEditorFact } from './use_editor_fact.ts';

/**
 * The highest byte of the colour is its opacity: 0xffdb3636 is an opaque rgb(219, 54, 54).
 */
type NamedColor = readonly [name: TextKey, color: Argb];

const textColors: readonly NamedColor[] = [
  ['editor.colors.red', 0xffdb3636],
  ['editor.colors.orange', 0xffea8f06],
  ['editor.colors.green', 0xff18a166],
  ['editor.colors.blue', 0xff205eee],
  ['editor.colors.purple', 0xffc619c9],
];

/**
 * A name is also the React key of its tile, so it may occur only once in a list. The two lists can
 * share names, as they do with red, because each has a grid of its own.
 */
const backgroundColors: readonly NamedColor[] = [
  ['editor.colors.palePurple', 0xffe8e0ff],
  ['editor.colors.palePink', 0xffffe6fd],
  ['editor.colors.paleRose', 0xffffdae6],
  ['editor.colors.paleOrange', 0xffffefe3],
  ['editor.colors.paleLime', 0xfff5ffdc],
  ['editor.colors.paleGreen', 0xffddffd6],
  ['editor.colors.paleAqua', 0xffdefff1],
  ['editor.colors.paleBlue', 0xffe1fbff],
  ['editor.colors.red', 0xffffadad],
  ['editor.colors.gold', 0xffffe088],
  ['editor.colors.lime', 0xffa7df4a],
  ['editor.colors.purple', 0xffd4c0ff],
  ['editor.colors.pink', 0xfffdb2fe],
  ['editor.colors.orange', 0xffffd18b],
  ['editor.colors.yellow', 0xfffff176],
  ['editor.colors.green', 0xff71e6b4],
  ['editor.colors.blue', 0xff80f1ff],
];

/** Only words can have a colour: a caret has none to give. */
export const canHaveColor = (state: EditorState): boolean =>
  !!state.selection && !isCollapsed(state.selection) && canHaveLooks(state);

/** Offers colours for the selected words: beside them where there is a mouse. */
export async function showColors(state: EditorState): Promise<void> {
  // When the menu can't be loaded, the sheet takes its place, which is there already.
  const beside = hasMouse() ? await import('./wide/color_menu.tsx').catch(logError) : undefined;
  if (beside) await beside.openColorMenu(state);
  else await openColorSheet(state);
}

/** Lets people try out colours on the words, which they see all the while. */
const openColorSheet = (state: EditorState) =>
  openTextSheet(state, () => <TextAndBackgroundColorPicker state={state} extraInfo={whileSheetIsOpen} />, {
    ...toolbarSheet,
    title: t('grid.selectOption.colorPanelTitle'),
    withDoneButton: true,
    padding: '4px 18px 8px',
  });

interface ColorPickerProps {
  state: EditorState;
  /** The selection's `extraInfo` with each change. */
  extraInfo: Readonly<Record<string, unknown>>;
  /**
   * Called after each choice, the default one included. The sheet passes nothing here and so stays
   * open for further tries.
   */
  onChosen?: () => void;
}

export const TextAndBackgroundColorPicker = (props: ColorPickerProps) => (
  <div className={css.picker}>
    <ColorGrid {...props} attribute="font_color" title={t('editor.textColor')} colors={textColors} />
    <ColorGrid
      {...props}
      attribute="bg_color"
      title={t('editor.backgroundColor')}
      colors={backgroundColors}
    />
  </div>
);

interface ColorGridProps extends ColorPickerProps {
  attribute: 'font_color' | 'bg_color';
  title: string;
  colors: readonly NamedColor[];
}

function ColorGrid({ state, extraInfo, onChosen, attribute, title, colors }: ColorGridProps) {
  // Stored attributes can hold values of any type, so whatever is not a string counts as no
  // colour.
  const stored = useEditorFact(state, (now) => {
    const value = getDeltaAttributeValueInSelection(now, attribute);
    return typeof value === 'string' ? value : null;
  });
  const current = stored === null ? null : parseColorString(stored);
  // `null` comes from the default tile and is passed on as it is, to take the attribute away,
  // where a colour is written as hex text. Only this grid's attribute is named, so a new text
  // colour leaves the background alone.
  const choose = (color: Argb | null) => {
    // `hideMark` is spread in last, so it holds even if `extraInfo` has that key too.
    formatDelta(
      state,
      { [attribute]: color === null ? null : writeHexColor(color) },
      { selectionExtraInfo: { ...extraInfo, [selectionExtraInfo.hideMark]: true } },
    );
    onChosen?.();
  };
  // Text colours are shown on a letter A. Background colours fill the tile, and the chosen one
  // gets a tick.
  const isText = attribute === 'font_color';
  return (
    <section>
      <StyledText as="h3" fontWeight={500} className={css.title}>
        {title}
      </StyledText>
      <ChoiceGroup className={css.grid} label={title}>
        {[['document.plugins.optionAction.defaultColor', null] as const, ...colors].map(([name, color]) => {
          // With nothing stored both sides are `null`, which marks the default tile. A stored
          // 0xffffe088 marks gold, and a colour that is not in the list marks no tile.
          const isChosen = color === current;
          // `undefined` sets no inline colour, so the default tile keeps the one from the
          // stylesheet.
          const shown = color === null ? undefined : cssColor(color);
          return (
            <TapArea
              key={name}
              role="radio"
              data-sample
              aria-checked={isChosen}
              label={t(name)}
              className={isText ? css.letter : css.ground}
              style={isText ? { color: shown } : { background: shown }}
              onTap={() => choose(color)}
            >
              {isText && 'A'}
              {!isText && isChosen && color !== null && (
                <SvgIcon icon="16x/m_blue_check" size={28} color="#00779a" />
              )}
              {!isText && color === null && <span className={css.none} />}
            </TapArea>
          );
        })}
      </ChoiceGroup>
    </section>
  );
}
