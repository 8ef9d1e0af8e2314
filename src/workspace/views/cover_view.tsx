import type { ReactNode } from 'react';
import { cssColor, parseColorString, writeHexColor } from '~/base/color_text.ts';
import { Picture } from '~/ui_kit/pictures/picture.tsx';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';
import { type NuvexTint, nuvexTints, tintColor } from '~/ui_kit/theme/nuvex_tint.ts';
import type { PageCover } from './page_cover.ts';

export interface CoverViewProps {
  cover: PageCover;
  /** Gives it its size. */
  className?: string | undefined;
  /** Stands there when the picture can't be shown. */
  missing?: ReactNode;
}

/** A page's cover, wherever it shows. Showing it never changes it. */
export function CoverView({ cover: { type, selection }, className, missing }: CoverViewProps) {
  if (type === 'color')
    return <span data-sample className={className} style={{ background: coverColor(selection) }} />;
  return <Picture source={selection} className={className} missing={missing} />;
}

/** A tint is stored as it is by day. By night it is drawn in its own darker colour. */
export const storedTint = (tint: NuvexTint): string => writeHexColor(defaultTheme.lightTheme[tint]);

function coverColor(stored: string): string {
  const tint = nuvexTints.find((tint) => storedTint(tint) === stored.toLowerCase());
  return tint ? tintColor(tint) : cssColor(parseColorString(stored) ?? 0xffffffff);
}
