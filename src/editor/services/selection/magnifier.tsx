export function Magnifier() {
  return null;
}
