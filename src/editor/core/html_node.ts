/** HTML before it is written: texts and attributes are data in it, never markup. */
export type HtmlNode = string | HtmlElement;

export type HtmlElement = {
  readonly tag: string;
  /** What is undefined isn't written. */
  readonly attributes: { readonly [name: string]: string | undefined };
  readonly content: readonly HtmlNode[];
};

export const element = (
  tag: string,
  content: readonly HtmlNode[] = [],
  attributes: HtmlElement['attributes'] = {},
): HtmlElement => ({ tag, attributes, content });

/** Indents what stands beneath a line that is no item of a list. Some mail programs know only `margin-left`. */
export const furtherIn = (beneath: readonly HtmlNode[]): HtmlNode[] =>
  beneath.length > 0
    ? [element('div', beneath, { style: 'margin-left: 2em; margin-inline-start: 2em' })]
    : [];
