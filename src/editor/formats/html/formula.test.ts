import katex from 'katex';
import { expect, test } from 'vitest';
import { texIn } from './formula.ts';
import { isElement, nodesWithin, parseHtml } from './parse_html.ts';

const set = (tex: string, output: 'mathml' | 'html') =>
  katex.renderToString(tex, { output, displayMode: true, strict: 'ignore' });
const read = (html: string) => texIn([...nodesWithin(parseHtml(`<body>${html}`).root)].filter(isElement)[3]!);

/** What one sees of it: the same can be written in several ways. */
const look = (tex: string) =>
  set(tex, 'mathml')
    .replace(
      /<annotation.*annotation>|<\/?(m[ion]|mtext|mrow|mstyle|mpadded|mspace|semantics)\b[^>]*>|[\s\u00a0⁡]/g,
      '',
    )
    .replace(/<(\w+)[^>]*>/g, '<$1>');

/** Browsers copy no annotations. */
test.each(
  String.raw`\frac{3}{4}\cdot 10^{6}
x=\frac{-b\pm\sqrt{b^2-4ac}}{2a}
x_1^2+\sqrt[3]{x}+\sqrt[n+1]{x}-{x^2}^3+{x_1}_2+\left(\frac12\right)^2+a^{b^c}+{}^{14}_{6}\mathrm{C}
1{,}000\text{ km at }0{,}5\%\text{ or \$4}\quad f'(t)\ne |x|
\sum_{i=1}^{n}i+\lim_{x\to 0}\sin x+\log_{10}5+\int_a^b f\,\mathrm{d}x
\hat{x}+\vec{v}+\bar{x}+\overline{AB}+\dot{x}+\tilde{y}+\overrightarrow{AB}+\overbrace{a+b}+\underbrace{a+b}
f(x)=\begin{cases}1&x>0\\0&\text{else }&\end{cases}
\begin{pmatrix}1&2\\3&4\end{pmatrix}+\left\|\frac12\right\|+\left\{\frac12\right\}+\binom{n}{k}
\begin{aligned}a&=b\\c&=d\end{aligned}
\boxed{4}+\cancel{5}+\mathbb{R}+\mathbf{v}+\alpha\times\pi\le\infty\notin\{x\}`.split('\n'),
)('%s is written from its MathML', (tex) => {
  const copied = set(tex, 'mathml').replace(/<annotation.*annotation>/, '');
  expect(look(read(copied))).toBe(look(tex));
});

test.each([
  [String.raw`\frac{3}{4}x`, String.raw`\frac{3}{4}x`],
  ['10^{6}', '10^{6}'],
  ['x_1+x_1^2', 'x_{1}+x_{1}^{2}'],
  [String.raw`\sqrt{16}+\sqrt[3]{8}`, String.raw`\sqrt{16}+{}^{3}\sqrt{8}`],
  [String.raw`\begin{matrix}1&2\\3&4\end{matrix}`, String.raw`1\;3\;2\;4\;`],
])('%s, which is only drawn, keeps its numbers', (tex, expected) => {
  expect(read(set(tex, 'html'))).toBe(expected);
});

test.each([
  ['<img alt="{\\displaystyle {\\frac {1}{2}}}" src="https://e.example/1.svg">', '{\\frac {1}{2}}'],
  ['<mjx-container><mjx-math data-latex="\\frac12"><mjx-mfrac data-latex="12">12', '\\frac12'],
  [`<span class="math-inline" data-math="10^6">${set('10^6', 'html')}</span>`, '10^6'],
  [
    '<math><mtext>\\def\\x{$y^2$}</mtext></math>',
    String.raw`\text{\text{\textbackslash}def\text{\textbackslash}x\{\$y\text{\textasciicircum}2\$\}}`,
  ],
])('%s says how it is written', (html, tex) => {
  expect(read(html)).toBe(tex);
});
