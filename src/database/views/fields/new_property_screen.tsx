/*
 * Draws the page on which a field is set up before it exists, and sends it to the core only on
 * saving. What people set is gathered as changes on top of a default field for the current type,
 * and the editor shows the two merged. Saving goes through makeField, which notes the view so that
 * the new field can be told from other people's. The page closes with true only when the core has
 * made the field.
 */
import { useRef } from 'react';
import { equals } from '~/base/equals.ts';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { AppBarButton } from '~/ui_kit/app_bar/app_bar_buttons.tsx';
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { useKept } from '~/ui_kit/stack/use_kept.ts';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import {
  type FieldChange,
  type FieldOptionValues,
  fieldOptionsToTypeOptionData,
  withChange,
} from '../../core/fields/field_option_values.ts';
import { FieldPage } from './field_page.tsx';
import { unnamedFieldName } from './field_types.ts';
import { makeField } from './made_field.ts';
import { MobileFieldEditor } from './mobile_field_editor.tsx';
import { positionOf } from './neighbor.ts';

/** Makes a field when it is saved, and closes with true. */
export function MobileNewPropertyScreen() {
  const page = usePage<boolean>();
  const { parameters } = page;
  const [changes = {}, setChanges] = useKept<FieldChange>('changes');
  // A type that was picked here wins over the one in the address, which is read only while there
  // is none.
  const { type = readType(parameters.get('field_type_id')) } = changes;
  // Built anew for the current type, so a name that nobody has given follows each change of type.
  const untouched = newField(type);
  const values = withChange(untouched, changes);

  // A ref changes at once, without waiting for a render, so a second tap while the first is on its
  // way finds it set.
  const isSaving = useRef(false);
  const save = async () => {
    if (isSaving.current) return;
    isSaving.current = true;
    const viewId = parameters.get('view_id') ?? '';
    // A name of spaces alone trims to nothing and gives way to the type's own. With neither
    // neighbour in the address, positionOf gives undefined.
    const creating = runCommand(
      send('CreateField', {
        viewId,
        fieldType: type,
        fieldName: values.name.trim() || untouched.name,
        typeOptionData: touchedSettings(untouched, values),
        fieldPosition: positionOf({
          before: parameters.get('before') ?? undefined,
          after: parameters.get('after') ?? undefined,
        }),
      }),
    );
    // Nothing may be awaited between sending and this call: makeField marks the view before its
    // own first await, so news of the field that comes in later finds the mark.
    const created = await makeField(viewId, creating);
    // After a failure the page stays open with all that was set, and saving can be tried again.
    isSaving.current = false;
    if (created.kind === 'success') void page.close(true);
  };

  // The editor gets no place, so it reports the name letter by letter. A name that was emptied
  // still counts as given, since only undefined means untouched.
  return (
    <FieldPage
      bar={
        <NuvexAppBar
          leadingType="cancel"
          titleText={t('grid.field.newProperty')}
          actions={
            <AppBarButton isTrailing onTap={() => void save()}>
              <StyledText fontWeight={500} color="var(--accent-text)">
                {t('button.save')}
              </StyledText>
            </AppBarButton>
          }
        />
      }
    >
      <MobileFieldEditor
        values={values}
        isNamed={changes.name !== undefined}
        onChanged={(change) => setChanges((earlier = {}) => withChange(earlier, change))}
      />
    </FieldPage>
  );
}

/** A field as the core makes it when nobody has set anything. */
function newField(type: FieldType): FieldOptionValues {
  const { dateFormat, timeFormat } = services.get(appearanceSettingsKey).state;
  return {
    type,
    name: unnamedFieldName(type),
    // The device's formats have the same numbers as those of fields.
    dateFormat: dateFormat as number,
    timeFormat: timeFormat as number,
    includeTime: true,
  };
}

/** Nothing when all is as in every new field: then it follows the device's own way to write dates. */
function touchedSettings(untouched: FieldOptionValues, values: FieldOptionValues): Uint8Array | undefined {
  // The encoded forms are compared, so a setting that was changed and then put back counts as
  // untouched as well.
  const settings = fieldOptionsToTypeOptionData(values);
  return equals(settings, fieldOptionsToTypeOptionData(untouched)) ? undefined : settings;
}

/** An address can come from anywhere: what names no type makes a text. */
function readType(text: string | null): FieldType {
  // For example, "abc" becomes NaN, which is no key of the enum, and so gives RichText. A missing
  // parameter is null, which becomes 0 and is looked up as that number.
  const type = Number(text);
  return type in FieldType ? type : FieldType.RichText;
}
