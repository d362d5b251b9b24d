/**
 * Writes the icon font and the table of its icons: `npm run generate:icons`, or
 * `npm run generate:icons -- picture.png` for a picture of all icons as text in that font too.
 */
import { copyFileSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { Resvg } from '@resvg/resvg-js';
import { createFont, woff2 } from 'fonteditor-core';
import { drawings, unmirrored } from './icons.ts';

const FAMILY = 'KAW-icons';
/** In the area for private use. One control writes this character itself, as a plus sign. */
const FIRST_CHARACTER = 0xe038;

const core = join(import.meta.dirname, '../../src/kaw/ui/core');
const fonts = join(core, 'themes/base/fonts');
const source = dirname(createRequire(import.meta.url).resolve('bootstrap-icons/package.json'));
const names = Object.keys(drawings);

// The WOFF2 codec has to be ready before makeFont reads such a file and before the result is
// written as one.
await woff2.init();
const font = makeFont();
mkdirSync(fonts, { recursive: true });
writeFileSync(join(fonts, `${FAMILY}.woff2`), font.write({ type: 'woff2' }) as Buffer);
copyFileSync(join(source, 'LICENSE'), join(fonts, 'LICENSE.txt'));
writeFileSync(join(core, 'icons/glyphs.ts'), printTable());

/**
 * The first two arguments are the Node executable and this script, so the picture's path is the
 * third.
 */
const [, , picture] = process.argv;
if (picture) {
  writeFileSync(picture, drawPicture());
}

/**
 * The place of a name decides its character: `add` at 0 gets U+E038, `action-settings` at 1 gets
 * U+E039. Inserting a name shifts the characters of all names after it.
 */
function characterOf(name: string): number {
  return FIRST_CHARACTER + names.indexOf(name);
}

/** The drawings that are used, each under the characters of its icons. */
function makeFont(): ReturnType<typeof createFont> {
  const file = readFileSync(join(source, 'font/fonts/bootstrap-icons.woff2'));
  const codes = JSON.parse(readFileSync(join(source, 'font/bootstrap-icons.json'), 'utf8'));
  // Maps the code of a drawing in the source font to the characters of the icons that use it.
  // `arrow-bottom` and `arrow-down` share one drawing, so its entry holds two characters.
  const characters = new Map<number, number[]>();
  for (const name of names) {
    const code = codes[drawings[name]];
    if (!code) {
      // Stops the run before any file is written if a drawing's name is not in the source font.
      throw new Error(`There is no drawing "${drawings[name]}" for the icon "${name}"`);
    }
    characters.set(code, [...(characters.get(code) ?? []), characterOf(name)]);
  }

  // The subset is chosen by the source font's codes, so the glyphs can take their new characters
  // only afterwards.
  const result = createFont(file, { type: 'woff2', subset: [...characters.keys()] });
  const data = result.get();
  for (const glyph of data.glyf) {
    // A glyph without a code keeps none, and codes that no icon asked for are dropped.
    glyph.unicode = glyph.unicode?.flatMap((code) => characters.get(code) ?? []);
  }
  Object.assign(data.name, { fontFamily: FAMILY, fullName: FAMILY, postScriptName: FAMILY });
  return result.set(data);
}

function printTable(): string {
  const rows = names.map((name) => {
    // Names with a hyphen, digit or slash, such as `zoom-in`, need quotes to be valid keys.
    const key = /^[a-z]+$/.test(name) ? name : `'${name}'`;
    const content = `content: '\\u${characterOf(name).toString(16)}'`;
    return `  ${key}: { ${content}${unmirrored.has(name) ? ', suppressMirroring: true' : ''} },\n`;
  });
  return `/** Written by tools/icons/generate.ts. */
const glyphs: Record<string, { content: string; suppressMirroring?: true }> = {
${rows.join('')}};

export default glyphs;
`;
}

function drawPicture(): Buffer {
  // The renderer takes fonts as files, so a TrueType copy lies in a temporary folder until the
  // picture is drawn.
  const folder = mkdtempSync(join(tmpdir(), 'icons-'));
  const file = join(folder, 'font.ttf');
  writeFileSync(file, font.write({ type: 'ttf' }) as Buffer);

  const cells = names.map((name, index) => {
    // Eight cells of 150 by 90 fill a row of 1200. Index 9 is the second cell of the second row: x
    // is 225, its middle, and y is 90.
    const x = (index % 8) * 150 + 75;
    const y = Math.floor(index / 8) * 90;
    return (
      `<text x="${x}" y="${y + 55}" font-size="40" font-family="${FAMILY}">&#${characterOf(name)};</text>` +
      `<text x="${x}" y="${y + 78}" font-size="12" font-family="sans-serif">${name}</text>`
    );
  });
  const height = Math.ceil(names.length / 8) * 90;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="1200" height="${height}" text-anchor="middle">${cells.join('')}</svg>`;
  // The icons come from the temporary font; the names below them need a sans-serif font of the
  // system.
  const options = { background: 'white', font: { fontFiles: [file], loadSystemFonts: true } };
  const image = new Resvg(svg, options).render().asPng();
  rmSync(folder, { recursive: true });
  return image;
}
