/**
 * Makes the style sheets of a theme. That of the core library holds the theme's parameters as custom
 * properties, then the sheets that lie beside the controls of cards: their libraries share one file, so
 * that a page asks once, and the native app, whose document applies no styles, has no further theme to
 * look up. Any other file on demand brings a style sheet of its own.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { transformSync } from 'esbuild';
import { OLDEST_ENGINES } from './bootUnits.ts';
import { fileOfPath } from './filesOnDemand.ts';

const sources = join(import.meta.dirname, '../src');

export const THEMES_FOLDER = 'kaw/ui/core/themes';
export const THEMES = ['kaw_pellam', 'kaw_pellam_dark'];

/** Browsers leave out the ground there, on which a dark theme's texts are light. */
const THEME_ON_PAPER = 'kaw_pellam';

/** In the order of the cascade: a library comes behind those whose controls it uses. */
const CARD_LIBRARIES = [
  'kaw/ui/core',
  'kaw/ui/layout',
  'kaw/ui/unified',
  'kaw/m',
  'kaw/f',
  'kaw/suite/ui/commons',
  'kaw/viz',
  'kaw/ui/integration',
  'kaw/insights',
];

/** The core library's style sheet. */
export function styleSheetOf(theme: string): string {
  const rules = CARD_LIBRARIES.flatMap((library) =>
    sheetsBelow(library).filter((path) => !hasOwnSheet(fileOfSheet(path))),
  );
  const onPaper =
    theme === THEME_ON_PAPER
      ? ''
      : `@media print { :root { ${customProperties(THEME_ON_PAPER)} } }`;
  return compile(readAll(rules), theme, (properties) => `:root { ${properties} } ${onPaper}`);
}

/** The style sheet that a file on demand brings, if it has one. */
export function styleSheetOfFile(file: string, theme: string): string | undefined {
  const sheets = hasOwnSheet(file)
    ? sheetsBelow('kaw').filter((path) => fileOfSheet(path) === file)
    : [];
  return sheets.length > 0 ? compile(readAll(sheets), theme) : undefined;
}

/** By name, without dashes. Parameters that begin with "_" are those of single controls, for their code alone. */
export function customPropertiesOf(theme: string): Record<string, string> {
  const file = join(sources, THEMES_FOLDER, theme, 'library-parameters.json');
  const parameters = Object.entries<string>(JSON.parse(readFileSync(file, 'utf8')));

  return Object.fromEntries(parameters.filter(([name]) => !name.startsWith('_')));
}

/**
 * A text that is cut keeps its beginning, also in a page that is read in the other direction. It stands on
 * the side on which the texts of the page do.
 */
const CUT = 'text-overflow: ellipsis;';
const CUT_IN_ITS_DIRECTION = `${CUT} unicode-bidi: plaintext; text-align: -webkit-match-parent;`;

/** A sheet goes with the module whose name it has, or beside which it lies. */
function fileOfSheet(path: string): string {
  return fileOfPath(path.replace(/\.css$/, ''));
}

function hasOwnSheet(file: string): boolean {
  return file.startsWith('kaw/') && !CARD_LIBRARIES.includes(file);
}

/**
 * Throws where a sheet reads a property that nobody sets, or asks for the size of the window: when that answer
 * changes, as whenever a phone is turned, browsers work out the style of all elements of the page anew. A length
 * in `vw` or a container query concerns its own elements only, and the size of paper never changes on the screen.
 * Serves both directions of writing.
 */
function compile(rules: string, theme: string, head?: (properties: string) => string): string {
  const properties = customProperties(theme);
  const known = `${properties}\n${rules}`;

  const unknown = propertiesReadBy(rules).filter((name) => !known.includes(`--${name}:`));
  if (unknown.length > 0) {
    throw new Error(`The style sheets read what ${theme} does not have: ${unknown.join(', ')}`);
  }
  const [sizeQuery] =
    /@media(?! print)[^{]*\b(width|height|orientation|aspect-ratio)\b[^{]*/.exec(rules) ?? [];
  if (sizeQuery) {
    throw new Error(`The style sheets ask for the size of the window: ${sizeQuery}`);
  }
  const text = head ? `${head(properties)}\n${rules}` : rules;
  return transformSync(text, { loader: 'css', minify: true, target: OLDEST_ENGINES }).code;
}

/** Those of base classes come first, so that a subclass's rules win. */
function sheetsBelow(folder: string): string[] {
  const isBase = (path: string) => Number(/(Base|UIArea)\w*\.css$/.test(path));

  return readdirSync(join(sources, folder), { recursive: true, encoding: 'utf8' })
    .filter((path) => path.endsWith('.css'))
    .sort()
    .sort((a, b) => isBase(b) - isBase(a))
    .map((path) => `${folder}/${path}`);
}

function readAll(paths: string[]): string {
  return paths
    .map((path) => readFileSync(join(sources, path), 'utf8'))
    .join('\n')
    .replaceAll(CUT, CUT_IN_ITS_DIRECTION);
}

function customProperties(theme: string): string {
  return Object.entries(customPropertiesOf(theme))
    .map(([name, value]) => `--${name}: ${value};`)
    .join(' ');
}

function propertiesReadBy(rules: string): string[] {
  return [...new Set(Array.from(rules.matchAll(/var\(\s*--([\w-]+)/g), ([, name]) => name))];
}
