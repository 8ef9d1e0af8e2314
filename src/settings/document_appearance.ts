/*
 * Keeps the look of documents in the device's key-value storage, each part under its own key. The
 * state starts with the usual look, and a load begun by the constructor replaces it once all the
 * parts are read. A later change of font is written to the storage and then shown.
 */
import { type Argb, readOptionalColor } from '~/base/color_text.ts';
import { ServiceKey, services } from '~/base/services.ts';
import { Store } from '~/base/store.ts';
import { type KeyValueStorage, keyValueStorageKey } from '~/platform/key_value_storage.ts';

/** How the text of documents looks on this device. */
export interface DocumentAppearance {
  readonly fontSize: number;
  readonly fontFamily: string;
  readonly cursorColor?: Argb;
  readonly selectionColor?: Argb;
  readonly defaultTextDirection?: string;
}

const prefix = 'kDocumentAppearance';
const usual: DocumentAppearance = { fontSize: 16, fontFamily: 'Poppins' };

export class DocumentAppearanceSettings extends Store<DocumentAppearance> {
  readonly #storage: KeyValueStorage;

  constructor(storage: KeyValueStorage) {
    super(usual);
    this.#storage = storage;
    // A constructor can't wait, so whoever reads the state early gets the usual look and learns of
    // the stored one from the next emit.
    void this.#load();
  }

  async syncFontFamily(fontFamily: string): Promise<void> {
    // Stored first: if writing fails, the state keeps the former font.
    await this.#storage.set(`${prefix}FontFamily`, fontFamily);
    this.emit({ ...this.state, fontFamily });
  }

  /** A stored text that can't be read counts as not stored. */
  async #load(): Promise<void> {
    const read = (name: string) => this.#storage.get(prefix + name);
    const [fontSize, fontFamily, defaultTextDirection, cursorColor, selectionColor] = await Promise.all([
      read('FontSize'),
      read('FontFamily'),
      read('DefaultTextDirection'),
      read('CursorColor'),
      read('SelectionColor'),
    ]);
    // Number() makes NaN of a missing or unreadable size and 0 of an empty one; both are falsy and
    // give 16.
    this.emit({
      fontSize: Number(fontSize) || usual.fontSize,
      fontFamily: fontFamily ?? usual.fontFamily,
      defaultTextDirection,
      cursorColor: readOptionalColor(cursorColor ?? ''),
      selectionColor: readOptionalColor(selectionColor ?? ''),
    });
  }
}

export const documentAppearanceKey = new ServiceKey<DocumentAppearanceSettings>(
  'DocumentAppearanceSettings',
  { make: () => new DocumentAppearanceSettings(services.get(keyValueStorageKey)) },
);
