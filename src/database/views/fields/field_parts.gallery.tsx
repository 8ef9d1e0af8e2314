/*
 * Shows the name button and the divider in the gallery, with the default radius and with one of
 * 12.
 */
import { Sample } from '~/ui_kit/gallery/sample.tsx';
import { FieldType } from '~proto/field_pb.ts';
import { FieldNameButton } from './field_name_button.tsx';
import { SpacedDivider } from './spaced_divider.tsx';

/**
 * The second name is long, to show how it is cut in a width of 220 pixels. Names serve as keys, so
 * they must differ.
 */
const fields = [
  { name: 'Task', fieldType: FieldType.RichText },
  { name: 'Everything that has to be done before', fieldType: FieldType.Checklist },
];

export default function FieldParts() {
  return (
    <Sample name="FieldNameButton, SpacedDivider">
      <div style={{ inlineSize: 220 }}>
        {fields.map((field) => (
          <FieldNameButton key={field.name} field={field} onTap={() => {}} />
        ))}
        <SpacedDivider space={8} />
        <FieldNameButton field={fields[0]!} radius={12} onTap={() => {}} />
      </div>
    </Sample>
  );
}
