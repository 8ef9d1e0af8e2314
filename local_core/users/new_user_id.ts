/** Positive and exact as a JavaScript number, since the id also serves as decimal text. */
export function newUserId(): number {
  const [high, low] = crypto.getRandomValues(new Uint32Array(2));
  return (high! & 0x1fffff) * 2 ** 32 + low! || 1;
}
