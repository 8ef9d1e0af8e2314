/*
 * Shows a swatch for each colour role. Names are picked once from the default light theme, but
 * swatches paint through `var()`, so they follow the theme and mode in force.
 */
import { Sample } from '../gallery/sample.tsx';
import { defaultTheme } from './built_in_themes.ts';
import { themeRoles } from './theme_roles.ts';

const roles = Object.entries(themeRoles(defaultTheme, 'light'));
/**
 * Roles whose value begins otherwise, such as with `var(`, get no swatch.
 */
const colors = roles.filter(([, value]) => /^(#|rgba)/.test(value) && !value.startsWith('0'));

export default function Colors() {
  return (
    <Sample name="Roles, each a CSS variable">
      {colors.map(([name]) => (
        <span key={name} style={{ inlineSize: 76, fontSize: 10, lineHeight: '14px', overflow: 'hidden' }}>
          <span
            style={{
              display: 'block',
              blockSize: 28,
              borderRadius: 6,
              background: `var(--${name})`,
              border: '1px solid var(--line-strong)',
            }}
          />
          {name}
        </span>
      ))}
    </Sample>
  );
}
