/** Sets words apart from the sentence that they stand in: they may run the other way. */
export const setApart = (words: string): string => `\u2068${words}\u2069`;

export const runsToTheLeft = (words: string): boolean => /[\p{Script=Arab}\p{Script=Hebr}]/u.test(words);
