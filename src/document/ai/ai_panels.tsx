import { type ReactNode, useEffect, useState } from 'react';
import { ServiceKey } from '~/base/services.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { cellOf } from '~/editor/services/blocks/block_rules.ts';
import { useEditorState } from '~/editor/services/editor_context.ts';
import { ActionList, BottomSheetActionButton } from '~/ui_kit/action_sheet/action_list.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { AddBlockMenuItem } from '../blocks/document_block_type.ts';
import { AboveTheText, makeRoom } from '../toolbar/open_text_sheet.tsx';
import { type SmartEditAction, smartEditActions } from './smart_edit_actions.ts';

/** Shows a panel over the text, in place of the one before. */
const panelKey = new ServiceKey<(panel: ReactNode) => void>('the AI panel');

/** The place of the AI's panels: they lie over the text and scroll along, and are no part of it. */
export function AIPanels() {
  const state = useEditorState();
  const [panel, show] = useState<ReactNode>(null);
  useEffect(() => state.services.put(panelKey, show), [state]);
  return panel;
}

export const aiWriterTile: AddBlockMenuItem = {
  label: 'document.plugins.autoGeneratorMenuItemName',
  icon: '16x/edit',
  keywords: ['ai', 'autogenerator'],
  color: 'yellow',
  insert: (state) => void openAIWriter(state),
};

/** Lets people tell an AI what to write at the caret. */
async function openAIWriter(state: EditorState): Promise<void> {
  const { selection } = state;
  const selected = selection && state.getNodeAtPath(normalized(state, selection).end.path);
  if (!selected) return;
  const { AIWriterPanel } = await import('./ai_writer_panel.tsx');
  // A table's cell holds a single block.
  const line = cellOf(state, selected)?.parent ?? selected;
  const show = state.services.get(panelKey);
  show?.(<AIWriterPanel key={line.id} line={line} onClose={() => show(null)} />);
}

/** Offers what an AI can do to the selected words. They stay selected until its panel closes. */
export async function askAI(state: EditorState): Promise<void> {
  const comeBack = makeRoom(state);
  const action = await openSheet<SmartEditAction>(
    (close) => (
      <AboveTheText>
        <ActionList>
          {Object.entries(smartEditActions).map(([name, { label, icon }]) => (
            <BottomSheetActionButton
              key={name}
              icon={icon}
              label={t(label)}
              onTap={() => close(name as SmartEditAction)}
            />
          ))}
        </ActionList>
      </AboveTheText>
    ),
    { title: t('document.ai.ask'), withHeader: true, withDragHandle: true, backgroundColor: 'var(--raised)' },
  );
  const show = action && state.services.get(panelKey);
  if (!show) return comeBack();
  const close = () => {
    show(null);
    comeBack();
  };
  try {
    const { SmartEditPanel } = await import('./smart_edit_panel.tsx');
    show(<SmartEditPanel action={action} onClose={close} />);
  } catch (error) {
    comeBack();
    throw error;
  }
}
