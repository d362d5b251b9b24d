/** Writes the standard set of illustrations, each in every size: `npm run generate:illustrations` */
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { colors, drawings } from './drawings.ts';

const folder = join(import.meta.dirname, '../../src/kaw/m/themes/base/illustrations');

/**
 * Reaches from -6 to 106, beyond the square of the motif, so it needs the margin that the view box
 * of Spot and the larger sizes have.
 */
const sun = `<circle cx="50" cy="50" r="56" fill="${colors.backdrop}"/>`;
const ground = `<path d="M-14 96h128" stroke="${colors.shade}"/>`;
/**
 * Drawn left of -10 and right of 110, where only the wide view box of Scene has room for them.
 */
const clouds = `<path d="M-34 22h22M-26 32h18M112 14h24M118 24h14" stroke="${colors.backdrop}" stroke-width="7"/>`;

/** The larger the picture, the more there is around its motif. */
const sizes = {
  Dot: { viewBox: '0 0 100 100', surroundings: '' },
  Spot: { viewBox: '-10 -10 120 120', surroundings: sun },
  Dialog: { viewBox: '-20 -20 140 140', surroundings: sun + ground },
  Scene: { viewBox: '-45 -20 190 140', surroundings: sun + ground + clouds },
};

// Starting from an empty folder leaves no pictures of motifs that have since been removed or
// renamed; `force` allows for a folder that does not exist yet.
rmSync(folder, { recursive: true, force: true });
mkdirSync(folder, { recursive: true });
for (const [type, shapes] of Object.entries(drawings)) {
  for (const [media, { viewBox, surroundings }] of Object.entries(sizes)) {
    // The shapes inherit line width and rounding from this group. The surroundings come first, so
    // that the motif is painted over them.
    const group = `<g fill="none" stroke-width="3" stroke-linecap="round" stroke-linejoin="round">${surroundings}${shapes.join('')}</g>`;
    const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${viewBox}" aria-hidden="true">${group}</svg>\n`;
    // Six motifs in four sizes make 24 files, such as kawIllus-Spot-NoData.svg.
    writeFileSync(join(folder, `kawIllus-${media}-${type}.svg`), picture);
  }
}
/**
 * Lists each motif once, without its sizes.
 */
const symbols = Object.keys(drawings).map((type) => `"${type}"`);
writeFileSync(join(folder, 'metadata.json'), `{ "symbols": [${symbols.join(', ')}] }\n`);
