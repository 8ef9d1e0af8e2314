import { expect, test } from 'vitest';
import './missed_press.ts';

test('a press that the browser takes for a movement is heard, and no other movement becomes one', () => {
  const heard: string[] = [];
  const listener = ({ button, buttons, clientX }: PointerEvent) =>
    heard.push(`${button} ${buttons} ${clientX}`);
  document.body.addEventListener('pointerdown', listener);
  const tell = (type: string, button: number, buttons: number, clientX = 0) =>
    document.body.dispatchEvent(new PointerEvent(type, { button, buttons, clientX, bubbles: true }));
  tell('pointerdown', 2, 2);
  // The menu has come and gone.
  tell('pointermove', -1, 0);
  tell('pointermove', 0, 1, 7);
  tell('pointermove', -1, 1);
  // Safari's older versions name the left button in all movements.
  tell('pointermove', 0, 1);
  // The right one comes and goes while the left one is held.
  tell('pointermove', 2, 3);
  tell('pointermove', 2, 1);
  document.body.removeEventListener('pointerdown', listener);
  expect(heard).toEqual(['2 2 0', '0 1 7']);
});
