/** In bytes. */
export const largestPicture = 10 * 1024 * 1024;

/**
 * How long a picture may take that its site gives to the browser alone, in milliseconds. Nobody can count its bytes, and the
 * browser keeps them all in memory: so it gets three times as long as the largest one needs on this connection.
 */
export function longestUncounted(): number {
  // In megabits a second, 10 at most. Only some browsers tell.
  const { connection } = navigator as { connection?: { downlink: number } };
  return (3 * 8 * largestPicture) / (1000 * (connection?.downlink || 5));
}
