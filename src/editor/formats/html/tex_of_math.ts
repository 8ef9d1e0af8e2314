/*
 * Walks a MathML tree and builds its TeX as strings from the leaves up. texOf writes the child
 * elements first, then hands the results to the writer for the tag, or to row when the tag has
 * none. Writers count on the order of the children, such as a base before its scripts. Text from
 * the page passes through words or signs, which both escape it.
 */
import { attributeIn } from './element_looks.ts';
import { type Element, isElement, textIn } from './parse_html.ts';

/** Writes the MathML of a page in TeX: that shows fractions, powers and roots, which its signs alone don't tell. */
export const texOfMath = (math: Element): string => texOf(math, 0).trim();

/** What lies deeper is read as mere text: no formula that somebody wrote is so deep. */
const deepest = 100;

function texOf(element: Element, depth: number): string {
  if (depth > deepest) return words(textIn(element));
  // Text directly inside a container is dropped here; the writers of leaves such as mi and mo read
  // it with textIn. parts and inner share their indexes, which row and mmultiscripts rely on.
  const inner = element.childNodes.filter(isElement);
  const parts = inner.map((child) => texOf(child, depth + 1));
  // A tag named like an inherited member, such as "constructor", must not count as a writer.
  return Object.hasOwn(writers, element.tagName)
    ? writers[element.tagName]!(parts, element, inner)
    : row(parts, inner);
}

type Writer = (parts: readonly string[], element: Element, inner: readonly Element[]) => string;

const writers: { readonly [tag: string]: Writer } = {
  mi: (parts, element, inner) => (inner.length > 0 ? row(parts, inner) : name(element)),
  // TeX puts a space after a bare comma, so "1,000" becomes "1{,}000".
  mn: (_, element) => signs(textIn(element).trim()).replace(/,(?=\d)/g, '{,}'),
  mo: (parts, element, inner) => (inner.length > 0 ? row(parts, inner) : signs(textIn(element).trim())),
  ms: (_, element) => words(textIn(element)),
  mtext: (_, element) => words(textIn(element)),
  mspace: (_, element) => {
    // The unit isn't looked at. A missing width gives NaN, which fails both comparisons and so
    // writes nothing.
    const width = Number.parseFloat(attributeIn(element, 'width') ?? '');
    return width >= 1 ? '\\quad ' : width > 0 ? '\\;' : '';
  },
  mphantom: () => '',
  semantics: ([shown = '']) => shown,
  maction: ([shown = '']) => shown,
  mfrac: ([above = '', below = ''], element) =>
    /^0/.test(attributeIn(element, 'linethickness') ?? '')
      ? `{${above.trim()} \\atop ${below.trim()}}`
      : `\\frac{${above.trim()}}{${below.trim()}}`,
  msqrt: (parts, _, inner) => `\\sqrt{${row(parts, inner).trim()}}`,
  // MathML names the index after the base, TeX before it: "x" and "3" become \sqrt[3]{x}.
  mroot: ([base = '', root = '']) => `\\sqrt[${argument(root)}]{${base.trim()}}`,
  msub: ([base = '', below]) => withScripts(base, below),
  msup: ([base = '', above]) => withScripts(base, '', above),
  msubsup: ([base = '', below, above]) => withScripts(base, below, above),
  munder: ([base = '', below = '']) => withLimits(base, below, ''),
  mover: ([base = '', above = '']) => withLimits(base, '', above),
  munderover: ([base = '', below = '', above = '']) => withLimits(base, below, above),
  mmultiscripts: (parts, _, inner) => {
    // Scripts behind mprescripts belong before the base, so they hang on an empty one: X, a, b,
    // mprescripts, c, d gives {}_c^dX_a^b.
    const end = inner.findIndex(({ tagName }) => tagName === 'mprescripts');
    const before = end < 0 ? '' : withPairs('', parts.slice(end + 1));
    return before + withPairs(parts[0] ?? '', parts.slice(1, end < 0 ? undefined : end));
  },
  mtable: (rows, element) => {
    const kind = /^right left/.test(attributeIn(element, 'columnalign') ?? '') ? 'aligned' : 'matrix';
    return `\\begin{${kind}}${rows.join(' \\\\ ')}\\end{${kind}}`;
  },
  mtr: (cells) => cells.map((cell) => cell.trim()).join(' & '),
  mlabeledtr: (cells) => cells.map((cell) => cell.trim()).join(' & '),
  mfenced: (parts, element) =>
    `\\left${signs(attributeIn(element, 'open') || '(')}${parts.join(',')}\\right${signs(attributeIn(element, 'close') || ')')}`,
  menclose: (parts, element, inner) => {
    const notation = attributeIn(element, 'notation') ?? '';
    const command = /strike/.test(notation) ? '\\cancel' : /box/.test(notation) ? '\\boxed' : '';
    return `${command}{${row(parts, inner).trim()}}`;
  },
};

/** Things beside each other. Brackets around all of them are as high as what they hold. */
function row(parts: readonly string[], inner: readonly Element[]): string {
  const [first, last] = [inner[0], inner.at(-1)].map((sign) =>
    sign?.tagName === 'mo' && attributeIn(sign, 'stretchy') !== 'false' ? textIn(sign).trim() : '',
  );
  const text = parts.join('');
  // The check for an empty text is needed because includes('') is true. A lone "|" would be both
  // first and last, and come out twice.
  if (!first || !'([{|∣‖⟨⌊⌈'.includes(first) || inner.length < 2) return text;
  if (last && ')]}|∣‖⟩⌋⌉'.includes(last)) {
    return `\\left${signs(first)}${parts.slice(1, -1).join('')}\\right${signs(last)}`;
  }
  // TeX demands a partner for each \left, so a bracket before a table, as in a distinction of
  // cases, is closed by the invisible "\right.".
  const isOverRows = inner[1]!.tagName === 'mtable';
  return isOverRows ? `\\left${signs(first)}${parts.slice(1).join('')}\\right.` : text;
}

/** Only a single sign or a number needs no braces to be taken whole. */
const base = (tex: string): string => {
  // "12" and \mathbf{x} stay bare, "x+1" gets braces, and an empty base becomes {}, which can
  // still carry scripts.
  const text = tex.trim();
  return /^(.|[\d.]+|\\[a-z]+|\\math[a-z]+\{.\})$/su.test(text) ? text : `{${text}}`;
};
/**
 * Stricter than base: x^12 would raise only the 1, so two digits already get braces.
 */
const argument = (tex: string): string => (/^.$/su.test(tex.trim()) ? tex.trim() : `{${tex.trim()}}`);

const withScripts = (of: string, below = '', above = ''): string =>
  `${base(of)}${below.trim() && `_${argument(below)}`}${above.trim() && `^${argument(above)}`}`;

/** Scripts that come in turns, a lower and an upper one. */
const withPairs = (of: string, scripts: readonly string[]): string =>
  withScripts(
    of,
    scripts.filter((_, at) => at % 2 === 0).join(''),
    scripts.filter((_, at) => at % 2 === 1).join(''),
  );

/**
 * The keys are operators as signs has written them, so "^" is looked up in its escaped form. They
 * have to change together with nameOf.
 */
const accents: { readonly [sign: string]: string } = {
  '\\text{\\textasciicircum}': 'hat',
  ˆ: 'hat',
  '\\text{\\textasciitilde}': 'tilde',
  '˜': 'tilde',
  '¯': 'bar',
  ˉ: 'bar',
  '‾': 'overline',
  '→': 'overrightarrow',
  '\u20d7': 'vec',
  '˙': 'dot',
  '¨': 'ddot',
  '⏞': 'overbrace',
};
const lowerAccents: { readonly [sign: string]: string } = {
  '⏟': 'underbrace',
  '\\_': 'underline',
  '‾': 'underline',
  '\u0332': 'underline',
};

function withLimits(of: string, below: string, above: string): string {
  // Large operators and commands such as \lim take limits as scripts: ∑ with i and n gives ∑_i^n.
  if (/^([∑∏∐∫-∳⋀-⋃⨀-⨆]|\\[a-z]+)$/u.test(of.trim())) return withScripts(of, below, above);
  const lower = below && put(lowerAccents[below.trim()], 'underset', below, of);
  return above ? put(accents[above.trim()], 'overset', above, lower || of) : lower;
}

const put = (accent: string | undefined, command: string, sign: string, of: string): string =>
  accent ? `\\${accent}{${of.trim()}}` : `\\${command}{${sign.trim()}}{${of.trim()}}`;

const functions =
  /^(arc(cos|sin|tan)|arg|cosh?|cot|csc|deg|det|dim|exp|gcd|inf|ker|lg|lim(inf|sup)?|ln|log|max|min|sec|sinh?|sup|tanh?)$/;

const alphabets: { readonly [variant: string]: string } = {
  normal: 'mathrm',
  bold: 'mathbf',
  'double-struck': 'mathbb',
  script: 'mathcal',
  fraktur: 'mathfrak',
  'sans-serif': 'mathsf',
};

/** One letter is a variable; more are a word. */
function name(element: Element): string {
  const text = textIn(element).trim();
  // The blank ends the command, or "sin" before "x" would read as \sinx.
  if (functions.test(text)) return `\\${text} `;
  // Spreading counts code points, so a mathematical letter that takes two UTF-16 units is still
  // one variable.
  if ([...text].length > 1) return words(text);
  const alphabet = /^[a-z]$/i.test(text) && alphabets[attributeIn(element, 'mathvariant') ?? ''];
  return alphabet ? `\\${alphabet}{${text}}` : signs(text);
}

export const words = (text: string): string =>
  text.trim() ? `\\text{${escaped(text).replace(/\s+/g, ' ')}}` : text && '\\;';

/** As formulas write them, without those that nobody sees. */
export const signs = (text: string): string =>
  escaped(text.replace(/[\u200b\u2061-\u2064]/g, ''))
    .replace(/\s+/g, '\\,')
    .replace(/(.)\u0338/gu, '\\not $1')
    .replace(/[−∣∥‖'′]/g, (sign) => inMath[sign]!);

/**
 * Each sign in the last pattern of signs needs an entry here. That step runs after escaping, so
 * these backslashes stay commands.
 */
const inMath: { readonly [sign: string]: string } = {
  '−': '-',
  '∣': '|',
  '∥': '\\|',
  '‖': '\\|',
  "'": '\\prime ',
  '′': '\\prime ',
};

/** No sign of a page becomes a command. */
const escaped = (text: string): string =>
  text.replace(/[\\^~]|[{}$&#_%]/g, (sign) => nameOf[sign] ?? `\\${sign}`);

/**
 * A mere backslash would turn these three into other commands: a line end and two accents.
 */
const nameOf: { readonly [sign: string]: string } = {
  '\\': '\\text{\\textbackslash}',
  '^': '\\text{\\textasciicircum}',
  '~': '\\text{\\textasciitilde}',
};
