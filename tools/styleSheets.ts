/**
 * Makes the style sheet of a theme: its parameters as custom properties, then the sheets that lie
 * beside the controls. All libraries share the one file of the core library, so that a page asks
 * once, and the native app, whose document applies no styles, has no further theme to look up.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { transformSync } from 'esbuild';
import { OLDEST_ENGINES } from './bootUnits.ts';

const sources = join(import.meta.dirname, '../src');

export const THEMES_FOLDER = 'kaw/ui/core/themes';
export const THEMES = ['kaw_pellam', 'kaw_pellam_dark'];

/** In the order of the cascade: a library comes behind those whose controls it uses. */
const LIBRARIES = [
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

/** Serves both directions of writing. Throws where a sheet reads a property that nobody sets. */
export function styleSheetOf(theme: string): string {
  const sheets = LIBRARIES.flatMap(sheetsOf).map((file) => readFileSync(file, 'utf8'));
  const rules = sheets.join('\n');
  const text = `:root { ${customProperties(theme)} }\n${rules}`;

  const unknown = propertiesReadBy(rules).filter((name) => !text.includes(`--${name}:`));
  if (unknown.length > 0) {
    throw new Error(`The style sheets read what ${theme} does not have: ${unknown.join(', ')}`);
  }
  return transformSync(text, { loader: 'css', minify: true, target: OLDEST_ENGINES }).code;
}

/** Those of base classes come first, so that a subclass's rules win. */
function sheetsOf(library: string): string[] {
  const folder = join(sources, library);
  const isBase = (path: string) => Number(/(Base|UIArea)\w*\.css$/.test(path));

  return readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((path) => path.endsWith('.css'))
    .sort()
    .sort((a, b) => isBase(b) - isBase(a))
    .map((path) => join(folder, path));
}

/** Parameters that begin with "_" are those of single controls, for their code alone. */
function customProperties(theme: string): string {
  const file = join(sources, THEMES_FOLDER, theme, 'library-parameters.json');

  return Object.entries<string>(JSON.parse(readFileSync(file, 'utf8')))
    .filter(([name]) => !name.startsWith('_'))
    .map(([name, value]) => `--${name}: ${value};`)
    .join(' ');
}

function propertiesReadBy(rules: string): string[] {
  return [...new Set(Array.from(rules.matchAll(/var\(\s*--([\w-]+)/g), ([, name]) => name))];
}
