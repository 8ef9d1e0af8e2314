/**
 * `element.animate()`, so that the element can be pressed afterwards. Chromium animates it with a cached style, which
 * may be from a time when a sheet lay over it. Any change of its own style clears the cache.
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
