/**
 * Every element in both modes, for those who build screens: `npm run dev` serves it at /gallery.html.
 * A file x.gallery.tsx beside an element adds a section: its default export draws the samples.
 */
import { type ComponentType, StrictMode, useEffect, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { followKeyWalk } from '../stack/key_walk.ts';
import { applyTheme } from '../theme/apply_theme.ts';
import { builtInAppThemes, defaultTheme } from '../theme/built_in_themes.ts';
import css from './gallery.module.css';

/**
 * Pairs of path and component. Vite resolves the pattern itself, so it must stay a literal, and
 * `eager` has every section loaded before the first draw.
 */
const sections = Object.entries(
  import.meta.glob<ComponentType>('/src/**/*.gallery.tsx', { eager: true, import: 'default' }),
);

/**
 * "/src/ui_kit/icons/icons.gallery.tsx" becomes "icons"; underscores in a file name become blanks.
 */
const titleOf = (path: string) => path.split('/').at(-1)!.replace('.gallery.tsx', '').replaceAll('_', ' ');

function Gallery() {
  // `theme` and `dir` in the address only set the first state, and later choices aren't written
  // back to it. A theme name that isn't known falls back to the default.
  const address = new URLSearchParams(location.search);
  const [theme, setTheme] = useState(
    builtInAppThemes.find(({ themeName }) => themeName === address.get('theme')) ?? defaultTheme,
  );
  const [direction, setDirection] = useState(address.get('dir') ?? 'ltr');
  // Compared with the whole title, so a file named row_button is asked for with a blank:
  // `?only=row%20button`. Without it all sections are shown.
  const wanted = address.get('only');

  // Handed over as the effect itself, so what it returns serves React as the clean-up.
  useEffect(followKeyWalk, []);
  useEffect(() => applyTheme(theme, 'system'), [theme]);
  useEffect(() => {
    // Set on the root element, so things drawn outside the gallery's own element turn round as
    // well.
    document.documentElement.dir = direction;
  }, [direction]);

  return (
    <>
      <header className={css.bar}>
        <label>
          Theme{' '}
          <select
            value={theme.themeName}
            onChange={({ target }) => setTheme(builtInAppThemes[target.selectedIndex]!)}
          >
            {builtInAppThemes.map(({ themeName }) => (
              <option key={themeName}>{themeName}</option>
            ))}
          </select>
        </label>
        <label>
          <input
            type="checkbox"
            checked={direction === 'rtl'}
            onChange={({ target }) => setDirection(target.checked ? 'rtl' : 'ltr')}
          />{' '}
          Right to left
        </label>
      </header>
      {sections
        .filter(([path]) => !wanted || titleOf(path) === wanted)
        .map(([path, Section]) => (
          <section key={path} className={css.section}>
            <h2>{titleOf(path)}</h2>
            <div className={css.modes}>
              {['light', 'dark'].map((mode) => (
                <div key={mode} data-mode={mode} className={css.phone}>
                  <Section />
                </div>
              ))}
            </div>
          </section>
        ))}
    </>
  );
}

// The page must have an element with the id "gallery". In development StrictMode runs effects
// twice, which brings out samples that don't clean up after themselves.
createRoot(document.getElementById('gallery')!).render(
  <StrictMode>
    <Gallery />
  </StrictMode>,
);
