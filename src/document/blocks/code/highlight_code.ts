/*
 * Turns code into runs of text, each with the scopes that it stands in. A grammar from
 * highlight.js is registered for each language of the list, and lowlight parses the text into a
 * tree of elements. That tree is then flattened in reading order, so the runs joined together are
 * the text again. coloredLines counts on this, as it matches runs to lines by their breaks alone.
 */
import type { LanguageFn } from 'highlight.js';
import bash from 'highlight.js/lib/languages/bash';
import basic from 'highlight.js/lib/languages/basic';
import c from 'highlight.js/lib/languages/c';
import clojure from 'highlight.js/lib/languages/clojure';
import cpp from 'highlight.js/lib/languages/cpp';
import csharp from 'highlight.js/lib/languages/csharp';
import css from 'highlight.js/lib/languages/css';
import dart from 'highlight.js/lib/languages/dart';
import elixir from 'highlight.js/lib/languages/elixir';
import elm from 'highlight.js/lib/languages/elm';
import erlang from 'highlight.js/lib/languages/erlang';
import fortran from 'highlight.js/lib/languages/fortran';
import go from 'highlight.js/lib/languages/go';
import graphql from 'highlight.js/lib/languages/graphql';
import haskell from 'highlight.js/lib/languages/haskell';
import java from 'highlight.js/lib/languages/java';
import javascript from 'highlight.js/lib/languages/javascript';
import json from 'highlight.js/lib/languages/json';
import kotlin from 'highlight.js/lib/languages/kotlin';
import lisp from 'highlight.js/lib/languages/lisp';
import lua from 'highlight.js/lib/languages/lua';
import markdown from 'highlight.js/lib/languages/markdown';
import matlab from 'highlight.js/lib/languages/matlab';
import ocaml from 'highlight.js/lib/languages/ocaml';
import perl from 'highlight.js/lib/languages/perl';
import php from 'highlight.js/lib/languages/php';
import powershell from 'highlight.js/lib/languages/powershell';
import python from 'highlight.js/lib/languages/python';
import r from 'highlight.js/lib/languages/r';
import ruby from 'highlight.js/lib/languages/ruby';
import rust from 'highlight.js/lib/languages/rust';
import scala from 'highlight.js/lib/languages/scala';
import shell from 'highlight.js/lib/languages/shell';
import sql from 'highlight.js/lib/languages/sql';
import swift from 'highlight.js/lib/languages/swift';
import typescript from 'highlight.js/lib/languages/typescript';
import xml from 'highlight.js/lib/languages/xml';
import yaml from 'highlight.js/lib/languages/yaml';
import { createLowlight } from 'lowlight';
import type { CodeLanguage } from './code_languages.ts';
import type { CodeRun } from './code_lines.ts';

/**
 * The record type demands a grammar for each language in the list, so adding a language there
 * without one here fails the type check. The keys are the names that the engine knows: the grammar
 * of C# is registered as "cs", not under the name of its module.
 */
const grammars: Readonly<Record<CodeLanguage, LanguageFn>> = {
  bash,
  basic,
  c,
  clojure,
  cpp,
  cs: csharp,
  css,
  dart,
  elixir,
  elm,
  erlang,
  fortran,
  go,
  graphql,
  haskell,
  java,
  javascript,
  json,
  kotlin,
  lisp,
  lua,
  markdown,
  matlab,
  ocaml,
  perl,
  php,
  powershell,
  python,
  r,
  ruby,
  rust,
  scala,
  shell,
  sql,
  swift,
  typescript,
  xml,
  yaml,
};

const engine = createLowlight(grammars);

/** So much of the beginning tells which language it is: each of them is tried on it. */
const sample = 4000;

/** Tells what is what in code. Without a language it finds out by itself; in an unknown one all is plain text. */
export function highlightCode(text: string, language: string | null): readonly CodeRun[] {
  // Only null asks for a guess; an empty name stays empty and ends as plain text below. Of 10,000
  // letters the first 4000 decide on the language, and then all 10,000 are coloured in it.
  const known = language ?? engine.highlightAuto(text.slice(0, sample)).data?.language;
  // The engine throws for a name that it has no grammar for, so this has to come before highlight.
  if (!known || !engine.registered(known)) return [{ text, scopes: '' }];
  // Without the empty prefix the scopes would read "hljs-string" instead of "string".
  return runsIn(engine.highlight(known, text, { prefix: '' }).children, '');
}

type Tree = ReturnType<typeof engine.highlight>['children'];

const runsIn = (nodes: Tree, scopes: string): CodeRun[] =>
  nodes.flatMap((node) => {
    if (node.type === 'text') return { text: node.value, scopes };
    if (node.type !== 'element') return [];
    // There can be several: highlight.js splits a scope such as "title.function" into two classes.
    const own = node.properties.className as string[];
    // At the top the scopes are empty, and joining leaves a space in front, which trim takes off.
    // Further in, "string" and "subst" become "string subst".
    return runsIn(node.children, [scopes, ...own].join(' ').trim());
  });
