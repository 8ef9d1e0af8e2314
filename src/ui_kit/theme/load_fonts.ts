/** The longest that anybody waits for a font. */
const patience = 3000;

/** Brings the font of the app's own words, so that none of them is first drawn in another one. */
export async function loadFonts(): Promise<void> {
  const fonts = [400, 500, 600, 700].map((weight) => document.fonts.load(`${weight} 1em Poppins`));
  await Promise.race([Promise.allSettled(fonts), new Promise((resolve) => setTimeout(resolve, patience))]);
}
