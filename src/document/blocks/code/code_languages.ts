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

/** "python" is shown as "Python". */
export const languageName = (language: string): string =>
  language.charAt(0).toUpperCase() + language.slice(1);
