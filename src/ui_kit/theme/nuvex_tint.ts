import { t } from '../translations/index.ts';

/** The nine soft grounds for blocks, texts and covers. Each is a CSS variable of its name. */
export const nuvexTints = [
  ...['tint1', 'tint2', 'tint3', 'tint4', 'tint5', 'tint6', 'tint7', 'tint8', 'tint9'],
] as const;

export type NuvexTint = (typeof nuvexTints)[number];

/** What a document stores for a tinted ground; "them" is part of it. */
export const tintId = (tint: NuvexTint): string => `velquist_them_color_${tint}`;

/** The tint that a stored id names, or undefined where the text is something else, such as a colour. */
export const tintOfId = (id: string): NuvexTint | undefined => nuvexTints.find((tint) => tintId(tint) === id);

export const tintColor = (tint: NuvexTint): string => `var(--${tint})`;

export const tintName = (tint: NuvexTint): string => t(`editor.lightLightT${tint.slice(1) as TintEnd}`);

type TintEnd = NuvexTint extends `t${infer End}` ? End : never;
