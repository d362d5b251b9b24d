/** The motif of each illustration, on a square of 100 units. The generator adds the surroundings. */
export const colors = {
  line: '#4d5864',
  paper: '#ffffff',
  shade: '#c3cad1',
  backdrop: '#e4eef7',
  accent: '#2f6fa8',
  alarm: '#c0352b',
};

const { line, paper, shade, accent, alarm } = colors;

/**
 * Sets no stroke width, so the outline takes the one of the group that the generator puts around
 * the shapes.
 */
const frame = (x: number, y: number, width: number, height: number) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="5" fill="${paper}" stroke="${line}"/>`;
/**
 * `more` is appended directly behind the last attribute, so it has to begin with a space.
 */
const stroke = (path: string, color: string, more = '') =>
  `<path d="${path}" stroke="${color}"${more}/>`;
/**
 * Has no outline, because it sets no stroke and the surrounding group gives none.
 */
const disc = (x: number, y: number, radius: number, color: string) =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${color}"/>`;
/**
 * With the round line ends of the surrounding group, dashes of length 1 look like dots.
 */
const DASHED = ' stroke-dasharray="1 6"';

/**
 * Later shapes cover earlier ones: in AddColumn the disc lies over the dotted column and the plus
 * over the disc. Each key becomes part of the file names and a symbol in the metadata. In
 * NoEntries, the row at y 38 is a disc at x 35 with a dotted line from x 44 to 68.
 */
export const drawings: Record<string, string[]> = {
  AddColumn: [
    frame(10, 20, 52, 60),
    stroke('M10 35h52M36 20v60', line),
    stroke('M18 48h10M44 48h10M18 63h10M44 63h10', shade),
    stroke('M70 20h20v60H70z', accent, DASHED),
    disc(80, 50, 13, accent),
    stroke('M74 50h12M80 44v12', paper),
  ],
  ErrorScreen: [
    frame(12, 18, 76, 52),
    stroke('M50 70v12M34 82h32', line),
    disc(50, 44, 16, alarm),
    stroke('M44 38l12 12M56 38L44 50', paper),
  ],
  NoData: [
    frame(12, 18, 76, 64),
    stroke('M24 30v40h54', line),
    stroke('M33 63V52h8v11M48 63V38h8v25M63 63V46h8v17', accent, DASHED),
  ],
  NoEntries: [
    frame(22, 16, 56, 70),
    `<rect x="38" y="10" width="24" height="12" rx="4" fill="${accent}"/>`,
    ...[38, 53, 68].map((y) => disc(35, y, 3, shade) + stroke(`M44 ${y}h24`, accent, DASHED)),
  ],
  SimpleCheckMark: [
    disc(50, 50, 34, accent),
    stroke('M34 51l11 11 21-23', paper, ' stroke-width="6"'),
  ],
  SimpleError: [
    `<path d="M50 16l38 66H12z" fill="${paper}" stroke="${line}"/>`,
    stroke('M50 40v20', alarm, ' stroke-width="6"'),
    disc(50, 71, 3.5, alarm),
  ],
};
