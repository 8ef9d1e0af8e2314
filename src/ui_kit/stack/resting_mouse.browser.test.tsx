/*
 * Proves that an element drawn under a mouse at rest learns of the hover. The real mouse is parked
 * on the footer, then a lone made-up `pointerover` reaches the text.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { HoverBuilder } from '../elements/hover_builder.tsx';
import { showInTest } from './show_in_test.tsx';

test('what comes under a resting mouse knows of it, though nothing says that what was there is left', async () => {
  const close = showInTest(
    <main>
      <HoverBuilder builder={(isHovering) => <p>{isHovering ? 'Under the mouse' : 'Alone'}</p>} />
      <footer>Elsewhere</footer>
    </main>,
  );
  // The test before may have left the real mouse on the text.
  await userEvent.hover(page.getByText('Elsewhere'));
  const text = page.getByRole('paragraph');
  await expect.element(text).toHaveTextContent('Alone');
  // `main` has sent no `pointerout` before this, as with an element removed under the mouse.
  const rest = { relatedTarget: document.querySelector('main'), pointerType: 'mouse', bubbles: true };
  text.element().dispatchEvent(new PointerEvent('pointerover', rest));
  await expect.element(text).toHaveTextContent('Under the mouse');
  close();
});
