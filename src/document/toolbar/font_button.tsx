/*
 * Shows the font of the selected words on a toolbar button and lets people choose another on the
 * font picker's page. The words' own font is read from the selection, and the one from the
 * settings stands in where they have none. A tap makes room, waits for the page's answer, formats
 * the words and comes back.
 */
import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { formatDelta, getDeltaAttributeValueInSelection } from '~/editor/commands/text_formats.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { keepChosen } from '~/platform/keep_chosen.ts';
import { documentAppearanceKey } from '~/settings/document_appearance.ts';
import { MobileToolbarMenuButton } from '~/ui_kit/elements/toolbar_menu_button.tsx';
import { addressOf } from '~/ui_kit/stack/address.ts';
import { pushForResult } from '~/ui_kit/stack/navigation.ts';
import { fontFamilies, fontFiles } from '~/ui_kit/theme/font_style.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { canHaveColor } from './color_sheet.tsx';
import { makeRoom, whileSheetIsOpen } from './open_text_sheet.tsx';
import { useEditorFact } from './use_editor_fact.ts';

/** Says in which font the selected words are drawn, and gives them another one. */
export function FontButton({ editorState }: { editorState: EditorState }) {
  const usual = useStore(services.get(documentAppearanceKey), ({ fontFamily }) => fontFamily);
  const ofWords = useEditorFact(editorState, fontOfWords);
  // A font needs selected words just as a colour does, so the same condition serves here.
  const isPossible = useEditorFact(editorState, canHaveColor);
  const font = ofWords ?? usual;
  return (
    <MobileToolbarMenuButton
      size={[144, 52]}
      label={`${t('titleBar.font')}: ${font}`}
      text={font}
      fontFamily={fontFamilies(font)}
      textPadding={14}
      iconState={isPossible ? undefined : false}
      showRightArrow
      onTap={() => void chooseFontOfWords(editorState, font)}
    />
  );
}

function fontOfWords(state: EditorState): string | null {
  const family = getDeltaAttributeValueInSelection(state, 'font_family');
  return typeof family === 'string' ? family : null;
}

async function chooseFontOfWords(state: EditorState, font: string): Promise<void> {
  const comeBack = makeRoom(state);
  const chosen = await pushForResult<string>(addressOf('/font_picker', { font }));
  // Leaving the page without a choice changes nothing. Nor does choosing the font already shown,
  // so words in the usual font get no attribute of their own for it.
  if (chosen && chosen !== font) {
    formatDelta(state, { font_family: chosen }, { selectionExtraInfo: whileSheetIsOpen });
    void keepChosen([fontFiles(chosen)]);
  }
  // Runs without a choice too, and does not wait for `keepChosen`.
  comeBack();
}
