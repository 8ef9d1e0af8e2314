/** The programming languages that can be chosen for code, by the names under which they are stored. */
export const codeLanguages = [
  'bash',
  'basic',
  'c',
  'clojure',
  'cpp',
  'cs',
  'css',
  'dart',
  'elixir',
  'elm',
  'erlang',
  'fortran',
  'go',
  'graphql',
  'haskell',
  'java',
  'javascript',
  'json',
  'kotlin',
  'lisp',
  'lua',
  'markdown',
  'matlab',
  'ocaml',
  'perl',
  'php',
  'powershell',
  'python',
  'r',
  'ruby',
  'rust',
  'scala',
  'shell',
  'sql',
  'swift',
  'typescript',
  'xml',
  'yaml',
] as const;

export type CodeLanguage = (typeof codeLanguages)[number];

/** What others call some of them, as behind the fence of code in Markdown. */
const otherNames: ReadonlyMap<string, CodeLanguage> = new Map([
  ['c#', 'cs'],
  ['c++', 'cpp'],
  ['clj', 'clojure'],
  ['csharp', 'cs'],
  ['erl', 'erlang'],
  ['ex', 'elixir'],
  ['golang', 'go'],
  ['gql', 'graphql'],
  ['hs', 'haskell'],
  ['js', 'javascript'],
  ['kt', 'kotlin'],
  ['md', 'markdown'],
  ['ml', 'ocaml'],
  ['pl', 'perl'],
  ['ps1', 'powershell'],
  ['py', 'python'],
  ['rb', 'ruby'],
  ['rs', 'rust'],
  ['sh', 'bash'],
  ['ts', 'typescript'],
  ['yml', 'yaml'],
]);

/** The language of the list that a stored name stands for: "js" is "javascript". Any other name stands for itself. */
export function listedLanguage(stored: string): string {
  const name = stored.toLowerCase();
  return otherNames.get(name) ?? codeLanguages.find((language) => language === name) ?? stored;
}

/** "python" is shown as "Python". */
export const languageName = (language: string): string =>
  language.charAt(0).toUpperCase() + language.slice(1);
