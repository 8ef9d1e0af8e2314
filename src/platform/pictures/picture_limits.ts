/** In bytes. */
export const largestPicture = 10 * 1024 * 1024;

/**
 * How long a picture may take that its site gives to the browser alone: nobody can count its bytes, and the browser keeps
 * them all in memory.
 */
export const longestUncounted = 30_000;
