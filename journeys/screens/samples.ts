/** What people write, in the languages of the walks: with long words, and with those of other languages among them. */
interface Samples {
  /**
   * Becomes the name of a page in pageAsAWhole, where it is typed into a text box.
   */
  readonly title: string;
  readonly headings: readonly [string, string, string];
  readonly sentence: string;
  readonly mixed: string;
  /**
   * One word of more than fifty letters without a space to break at, the same in both languages;
   * tablesInText puts it into a cell.
   */
  readonly longWord: string;
  /**
   * Picked by position: [0] is the text of a link, [2] and [3] fill the first cells of a table.
   * There [2] is searched for as a part of a text, so [3], sentence and longWord mustn't contain
   * it.
   */
  readonly short: readonly [string, string, string, string];
}

const english: Samples = {
  title: 'Moving day: who carries what, and when the van comes',
  headings: ['Moving day', 'What goes where, from the cellar to the roof', 'North room'],
  sentence: 'The van comes on Friday at eight. Mira has the new keys, Jonas the ladder.',
  mixed: 'Ask Noa (נועה לוי) and Karim (كريم المنصوري) about the piano.',
  longWord: 'Donaudampfschifffahrtsgesellschaftskapitänswitwenpension',
  short: ['Label the lamp crates', 'Lend Jonas the trolley', 'Room', 'Boxes'],
};

const arabic: Samples = {
  title: 'يوم الانتقال: من يحمل ماذا، ومتى تصل الشاحنة',
  headings: ['يوم الانتقال', 'ما يوضع في كل غرفة، من القبو إلى السطح', 'الغرفة الشمالية'],
  sentence: 'تصل الشاحنة يوم الجمعة في الثامنة. المفاتيح الجديدة مع ميرا، والسلم مع يونس.',
  mixed: 'اسأل Jonas Müller ونوعا (נועה לוי) عن البيانو، ثم اتصل بالرقم 555 0142.',
  longWord: 'Donaudampfschifffahrtsgesellschaftskapitänswitwenpension',
  short: ['ضع بطاقات على صناديق المصابيح', '4 كراسٍ', 'الغرفة', 'الصناديق'],
};

/**
 * Only the beginning counts: 'ar-EG' gets Arabic, while 'fa' gets English, though Visit reads it
 * from right to left.
 */
export const samplesIn = (language: string): Samples => (language.startsWith('ar') ? arabic : english);
