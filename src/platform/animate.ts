/**
 * `element.animate()` with a workaround for Chromium, which animates an element with a cached style. When that is from
 * a time when a sheet lay over the element, nothing in it can be pressed afterwards. Any change of its own style clears
 * the cache.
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
