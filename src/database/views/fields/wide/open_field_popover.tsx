import { openPopover } from '~/ui_kit/popover/open_popover.tsx';
import { FieldEditor, type FieldEditorProps } from './field_editor.tsx';

/** Opens a field's editor below what shows its name. Answers as `openFieldEditor` does. */
export async function openFieldPopover({
  target,
  ...editor
}: FieldEditorProps & { target: Element }): Promise<string | undefined> {
  const { fields } = editor.database.state;
  const popover = openPopover({
    target,
    label: fields.find(({ field }) => field.id === editor.fieldId)?.field.name,
    offset: { x: 0, y: 4 },
    draw: () => <FieldEditor {...editor} />,
  });
  return (await popover.result) as string | undefined;
}
