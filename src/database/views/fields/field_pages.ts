import { addressOf } from '~/ui_kit/stack/address.ts';
import { push, pushForResult } from '~/ui_kit/stack/navigation.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { FieldPlace } from '../../core/fields/save_field.ts';
import { openFieldTypePicker } from './field_type_picker.tsx';
import type { Neighbor } from './neighbor.ts';

/** Opens all that can be changed of a field. */
export const pushEditPropertyPage = ({ viewId, fieldId }: FieldPlace): void =>
  push(addressOf('/edit_property', { view_id: viewId, field_id: fieldId }));

/** Makes a field, at the end of the view if nothing else is said: first its type, then the rest. */
export const showMobileCreateFieldSheet = (viewId: string, neighbor: Neighbor = {}): Promise<void> =>
  openFieldTypePicker(t('grid.field.newProperty'), async (type, close) => {
    const address = addressOf('/new_property', { view_id: viewId, field_type_id: `${type}`, ...neighbor });
    // After "Cancel" the types stay open, to choose another one.
    if (await pushForResult<boolean>(address)) close();
  });
