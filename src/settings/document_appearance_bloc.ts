/*
 * Holds the font, size, colours and text direction that documents use on this device. Creating the
 * bloc queues a load, which reads the five stored values together and emits them as one state;
 * until then the state has the usual size and font. A `syncFontFamily` event stores a font and
 * then emits it. The font family is the one value written here; the others are only read.
 */
import { Bloc } from '~/base/bloc.ts';
import { ServiceKey, services } from '~/base/services.ts';
import { type KeyValueStorage, keyValueStorageKey } from '~/platform/key_value_storage.ts';
import { type Argb, readOptionalColor } from '~/ui_kit/theme/hex_color.ts';

/** How the text of documents looks on this device. */
export interface DocumentAppearance {
  readonly fontSize: number;
  readonly fontFamily: string;
  readonly cursorColor?: Argb;
  readonly selectionColor?: Argb;
  readonly defaultTextDirection?: string;
}

export type DocumentAppearanceEvent =
  { readonly type: 'load' } | { readonly type: 'syncFontFamily'; readonly fontFamily: string };

/**
 * Begins the key of each stored value: 'FontSize' is read from 'kDocumentAppearanceFontSize'. With
 * another prefix, what a device has already stored under the old keys would no longer be found.
 */
const prefix = 'kDocumentAppearance';
const usual: DocumentAppearance = { fontSize: 16, fontFamily: 'Poppins' };

export class DocumentAppearanceBloc extends Bloc<DocumentAppearanceEvent, DocumentAppearance> {
  readonly #storage: KeyValueStorage;

  constructor(storage: KeyValueStorage) {
    super(usual);
    this.#storage = storage;
    this.add({ type: 'load' });
  }

  protected override async handle(event: DocumentAppearanceEvent): Promise<void> {
    if (event.type === 'load') return this.#load();
    // Stored before it is emitted: if the write fails, the state goes on showing the font it had.
    await this.#storage.set(`${prefix}FontFamily`, event.fontFamily);
    this.emit({ ...this.state, fontFamily: event.fontFamily });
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
    // Replaces the whole state. A missing, empty, unreadable or zero size becomes NaN or 0 and so
    // falls back to 16, while "18" gives 18. The font falls back only when nothing is stored.
    this.emit({
      fontSize: Number(fontSize) || usual.fontSize,
      fontFamily: fontFamily ?? usual.fontFamily,
      defaultTextDirection,
      cursorColor: readOptionalColor(cursorColor ?? ''),
      selectionColor: readOptionalColor(selectionColor ?? ''),
    });
  }
}

export const documentAppearanceKey = new ServiceKey<DocumentAppearanceBloc>('DocumentAppearanceBloc', {
  make: () => new DocumentAppearanceBloc(services.get(keyValueStorageKey)),
  dispose: (bloc) => bloc.close(),
});
