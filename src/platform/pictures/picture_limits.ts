/** In bytes. */
export const largestPicture = 10 * 1024 * 1024;
