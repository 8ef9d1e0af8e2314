import { services } from '~/base/services.ts';
import { appearanceSettingsKey } from './appearance_settings.ts';
import { documentAppearanceKey } from './document_appearance.ts';

/** Draws the app in another font, and documents with it. */
export async function chooseFont(family: string): Promise<void> {
  const stored = await services.get(appearanceSettingsKey).setFontFamily(family);
  if (stored.kind === 'success') await services.get(documentAppearanceKey).syncFontFamily(family);
}
