/**
 * `element.animate()`. Chromium draws a moving element with the style that it has noted for it, and may have noted it while
 * a sheet lay over it: nothing in it could be pressed from then on. A change of its own style, whichever, makes it look anew.
 */
export function animate(
  element: HTMLElement,
  keyframes: Keyframe[] | PropertyIndexedKeyframes,
  timing: KeyframeAnimationOptions,
): Animation {
  element.style.willChange = 'auto';
  element.style.willChange = '';
  return element.animate(keyframes, timing);
}
