/**
 * For what leads people somewhere once it is done. Tells then whether anybody has pressed a key or something else since:
 * they have gone on by themselves, and what they type would land there.
 */
export function watchPresses(): () => boolean {
  const pressed = new AbortController();
  const { signal } = pressed;
  for (const type of ['pointerdown', 'keydown']) {
    window.addEventListener(type, () => pressed.abort(), { signal, capture: true });
  }
  return () => signal.aborted;
}
