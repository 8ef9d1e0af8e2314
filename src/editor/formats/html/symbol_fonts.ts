import { attributeIn, isListSign, stylesOf } from './element_looks.ts';
import { type Element, isText, nearest, nodesWithin } from './parse_html.ts';

/**
 * Word processors store a sign of a font without letters as the letter that stands in its place elsewhere: "≤ 5 µg" would
 * be "£ 5 mg". Writes such signs as themselves, but for those of lists, which their items tell.
 */
export function writeSymbols(body: Element): void {
  const fontAround = nearest((element) => fontOf(element) !== undefined);
  for (const node of nodesWithin(body, (element) => isListSign(stylesOf(element)))) {
    const around = fontAround(node);
    const signs = isText(node) && around && signsOf(around);
    if (signs) node.value = node.value.replace(/\S/g, (sign) => signs.get(letterOf(sign)) ?? sign);
  }
}

/** The signs of the font that an element itself names, if that has no letters. */
export const signsOf = (element: Element): ReadonlyMap<string, string> | undefined =>
  fonts.get(fontOf(element));

/** In small letters. Undefined where an element goes on with the font around it. */
function fontOf(element: Element): string | undefined {
  const [style, family = ''] = fontStyle.exec(attributeIn(element, 'style') ?? '') ?? [];
  const name = style === undefined ? attributeIn(element, 'face') : family;
  return name?.replace(/["']/g, '').trim().toLowerCase();
}

/** Of several fonts the first one is meant. The short form, `font`, names only others here. */
const fontStyle = /(?:^|[;\s])font(?:-family:([^,;]*)|:)/i;

/** Some programs write the sign's place in the font as a letter for private use. */
function letterOf(sign: string): string {
  const code = sign.charCodeAt(0);
  return code >= 0xf020 && code <= 0xf0ff ? String.fromCharCode(code - 0xf000) : sign;
}

const signsFor = (letters: string, signs: string): ReadonlyMap<string, string> => {
  const written = [...signs];
  return new Map([...letters].map((letter, index) => [letter, written[index]!]));
};

const fonts: ReadonlyMap<string | undefined, ReadonlyMap<string, string>> = new Map([
  [
    'symbol',
    signsFor(
      'ABGDEZHQIKLMNXOPRSTUFCYWabgdezhqiklmnxoprstufcywJjVv' +
        '"$\'*-@\\^~¡¢£¤¥¦§¨©ª«¬®¯°±²³´µ¶·¸¹º»¼¿ÀÁÂÃÄÅÆÇÈÉÊËÌÍÎÏÐÑÒÓÔÕÖ×ØÙÚÛÜÝÞßàáâãäåñò',
      'ΑΒΓΔΕΖΗΘΙΚΛΜΝΞΟΠΡΣΤΥΦΧΨΩαβγδεζηθικλμνξοπρστυφχψωϑϕςϖ' +
        '∀∃∋∗−≅∴⊥∼ϒ′≤⁄∞ƒ♣♦♥♠↔←→↓°±″≥×∝∂•÷≠≡≈…↵ℵℑℜ℘⊗⊕∅∩∪⊃⊇⊄⊂⊆∈∉∠∇®©™∏√⋅¬∧∨⇔⇐⇑⇒⇓◊⟨®©™∑⟩∫',
    ),
  ],
  [
    'wingdings',
    signsFor(
      'JKL()*ACDEFGHIMNQRTlmnoqruvxz§¨«Øßàáâãäåæçèéêïðñòóûüýþ',
      '☺😐☹☎✆✉✌👍👎☜☞☝☟✋💣☠✈☼❄●❍■□❑❒◆❖☒⌘▪☐★➢←→↑↓↖↗↙↘←➔↑↓⇦⇨⇧⇩⇔✗✓☒☑',
    ),
  ],
]);
