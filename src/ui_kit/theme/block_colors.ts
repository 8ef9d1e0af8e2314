import { t } from '../translations/index.ts';
import { nuvexTints, tintColor, tintId, tintName } from './nuvex_tint.ts';

/** A colour that people can give to a block. */
export interface BlockColor {
  /** What documents store: it means another colour by day than by night. */
  readonly id: string;
  readonly name: string;
  /** Any CSS colour. */
  readonly color: string;
}

/** In the order in which people choose from them, the one first that takes a chosen colour back. */
export const blockColors = (): readonly BlockColor[] => [
  {
    id: 'velquist_theme_default_color',
    name: t('document.plugins.optionAction.defaultColor'),
    color: 'var(--sunken)',
  },
  ...nuvexTints.map((tint) => ({ id: tintId(tint), name: tintName(tint), color: tintColor(tint) })),
];
