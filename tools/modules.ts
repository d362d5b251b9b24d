import { readdirSync, readFileSync } from 'node:fs';
import { join, relative, sep } from 'node:path';
import { transformSync } from 'amaro';
import { type Export, type Import, init, parse } from 'es-module-lexer';

/**
 * Turns source files into definitions for the module loader. Types are erased in place and
 * imports become parameters, so a line of a definition is the same line of its source.
 */

await init;

/** Where sources lie, and the module path that each folder stands for. */
const sourceRoots = [{ directory: join(import.meta.dirname, '../src/kaw'), prefix: 'kaw' }];

export interface SourceFile {
  name: string;
  file: string;
}

export interface Definition {
  name: string;
  dependencies: string[];
  /** The text of a function of the dependencies' values. */
  factory: string;
  /** Value names that the source exports beside its default; they all stand for the same value. */
  exportedNames: string[];
}

export function findSources(): SourceFile[] {
  return sourceRoots.flatMap(({ directory, prefix }) =>
    readdirSync(directory, { recursive: true, encoding: 'utf8' })
      .filter((path) => path.endsWith('.ts') && !path.endsWith('.d.ts'))
      .map((path) => ({
        name: `${prefix}/${path.split(sep).join('/').slice(0, -3)}`,
        file: join(directory, path),
      })),
  );
}

/** The module name of a source file, or undefined for files outside the source roots. */
export function moduleNameOf(file: string): string | undefined {
  for (const { directory, prefix } of sourceRoots) {
    const path = relative(directory, file);
    if (!path.startsWith('..') && path.endsWith('.ts')) {
      return `${prefix}/${path.split(sep).join('/').slice(0, -3)}`;
    }
  }
  return undefined;
}

/** A source that declares only types has no value, and so no definition. */
export function isTypesOnly({ file }: SourceFile): boolean {
  const source = readFileSync(file, 'utf8');
  if (/^export default /m.test(source)) {
    return false;
  }
  const { code } = transformSync(source, { mode: 'strip-only', filename: file });
  return !code.replace(/\/\*[\s\S]*?\*\/|\/\/.*|;|export\s*\{\s*\}/g, '').trim();
}

export function compileModule({ name, file }: SourceFile): Definition {
  const source = readFileSync(file, 'utf8');
  const { code } = transformSync(source, { mode: 'strip-only', filename: file });
  const [imports, exports] = parse(code, file);
  const fail = (position: number, advice: string): never => {
    const line = code.slice(0, position).split('\n').length;
    throw new SyntaxError(`${relative(process.cwd(), file)}:${line}: ${advice}`);
  };

  const inward = readImports(name, code, imports, fail);
  const outward = readExports(code, exports, fail);
  const unpack = inward.bindings.length > 0 ? `const ${inward.bindings.join(', ')}; ` : '';
  const body = applyEdits(code, [...inward.edits, ...outward.edits]);

  return {
    name,
    dependencies: inward.dependencies,
    exportedNames: outward.names,
    factory: `function (${inward.parameters.join(', ')}) { 'use strict'; ${unpack}let $value; ${body}\nreturn $value;\n}`,
  };
}

type Fail = (position: number, advice: string) => never;

/** Imports become parameters, with the names that the source gives them. */
function readImports(importer: string, code: string, imports: readonly Import[], fail: Fail) {
  const dependencies: string[] = [];
  const parameters: string[] = [];
  const bindings: string[] = [];
  const edits: Edit[] = [];

  for (const { type, specifier, importStart: start, importEnd: end } of imports) {
    if (type !== 'static' || !specifier) {
      fail(start, 'ask for a module that is needed later with kaw.ui.requireSync');
    }
    const isOurs = specifier!.startsWith('.');
    const clause = code.slice(start, end).match(/^import\s+([\s\S]*?)\s*from\s/)?.[1];

    const locals = isOurs && clause ? localsOf(clause) : [];
    const [parameter = `$${dependencies.length}`, ...others] = locals;

    parameters.push(parameter);
    bindings.push(...others.map((local) => `${local} = ${parameter}`));
    if (clause && !isOurs) {
      bindings.push(bindPackage(clause, parameter));
    }
    dependencies.push(isOurs ? resolveImport(importer, specifier!) : specifier!);
    edits.push({ start, end, text: '' });
  }
  return { dependencies, parameters, bindings, edits };
}

/** The default export is the module's value; what is exported by name must be that same value. */
function readExports(code: string, exports: readonly Export[], fail: Fail) {
  const edits: Edit[] = [];
  const names: string[] = [];
  let value: string | undefined;
  let hasDefault = false;

  for (const exported of exports) {
    const { exportStart: start } = exported;
    const keywords = code.slice(start).match(/^export\s+(default\s+)?/);

    if (exported.type !== 'direct' || !keywords) {
      return fail(start, 'export the value where it is declared, and as the default');
    }
    const { name, localName } = exported;

    if (name !== 'default') {
      names.push(name);
      edits.push({ start, end: start + keywords[0].length, text: '' });
    } else {
      hasDefault = true;
      if (/^class\b/.test(code.slice(start + keywords[0].length))) {
        fail(start, 'export the class by name where it is declared, and as the default at the end');
      }
      value = localName ?? code.slice(start + keywords[0].length).match(/^([\w$]+);/)?.[1];
      // a declared function or class keeps its name and its place: `$value = ` would lose both
      const text = localName ? `$value = ${localName}; ` : '$value = ';
      edits.push({ start, end: start + keywords[0].length, text });
    }
  }

  if (!hasDefault) {
    fail(0, 'a module has a default export: its value');
  }
  const other = names.find((name) => name !== value);
  if (other) {
    fail(0, `a module has one value, and "${other}" is not its default export`);
  }
  return { names, edits };
}

interface Edit {
  start: number;
  end: number;
  text: string;
}

/** Replaces stretches of text and keeps their line breaks. */
function applyEdits(code: string, edits: Edit[]): string {
  let result = '';
  let position = 0;

  for (const { start, end, text } of edits.sort((a, b) => a.start - b.start)) {
    result += code.slice(position, start) + text + code.slice(start, end).replace(/[^\n]/g, '');
    position = end;
  }
  return result + code.slice(position);
}

export function resolveImport(importer: string, specifier: string): string {
  const path = importer.split('/').slice(0, -1);

  for (const step of specifier.replace(/\.ts$/, '').split('/')) {
    if (step === '..') {
      path.pop();
    } else if (step !== '.') {
      path.push(step);
    }
  }
  return path.join('/');
}

/** `Foo`, `{ Foo }` and `{ Foo as Bar }` all name the one value of a module of ours. */
function localsOf(clause: string): string[] {
  return clause
    .replace(/[{}]/g, ' ')
    .split(',')
    .map((part) => part.trim().replace(/^.*\sas\s+/, ''))
    .filter(Boolean);
}

/** A package's value is its namespace, with the default export as `default`. */
function bindPackage(clause: string, parameter: string): string {
  const [, first, names] = clause.match(/^([^{]*?),?\s*(\{[\s\S]*\})?$/)!;
  const namespace = first.match(/^\*\s+as\s+([\w$]+)/)?.[1];
  const bindings = [];

  if (namespace) {
    bindings.push(`${namespace} = ${parameter}`);
  } else if (first.trim()) {
    bindings.push(`${first.trim()} = ${parameter}.default`);
  }
  if (names) {
    bindings.push(`${names.replace(/\s+as\s+/g, ': ').replace(/\s+/g, ' ')} = ${parameter}`);
  }
  return bindings.join(', ');
}
