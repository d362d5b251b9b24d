/*
 * Draws the small SVG picture for a chart type's name. The path texts are put together once, when
 * the module loads, and kept in a table by type name. A call picks one outline from that table, or
 * a general one, and builds an svg element with a filled path and, where the outline has a second
 * part, a stroked one.
 */
import Selection from '../../../framework/common/svg/Selection.ts';

/** The outline of an icon, in a square of 16 units: what is filled, and what is drawn as a line. */
type Outline = [fill: string, line?: string];

/** "x y width height" for each bar. */
const bars = (...all: string[]): string =>
  all
    .map((one) => one.split(' '))
    .map(([x, y, width, height]) => `M${x} ${y}h${width}v${height}h-${width}z`)
    .join('');
/**
 * Two half circles, because an SVG arc that ends where it starts is not drawn. dot(8, 8, 3) starts
 * at x 5, goes 6 to the right and then 6 back.
 */
const dot = (x: number, y: number, radius: number): string =>
  `M${x - radius} ${y}a${radius} ${radius} 0 1 0 ${2 * radius} 0a${radius} ${radius} 0 1 0 ${-2 * radius} 0z`;

const AXES = 'M1.5 1v13.5H15';
/**
 * y grows downwards, so y and height of each bar add up to the same foot: 7 + 8, 3 + 12 and 9 + 6
 * are all 15.
 */
const COLUMNS = bars('2 7 3 8', '7 3 3 12', '12 9 3 6');
const BARS = bars('1 2 9 3', '1 7 13 3', '1 12 6 3');
const LINE = 'M1.5 12L6 6l4 4 4.5-7';
/**
 * The last arc is the outer circle. It ends .01 beside its start, since with equal end points it
 * would vanish, and the large-arc flag sends it the long way round.
 */
const GLOBE = 'M2 8h12M8 2c-4 4-4 8 0 12c4-4 4-8 0-12M8 2a6 6 0 1 0 .01 0';

const OUTLINES: Readonly<Record<string, Outline>> = {
  bar: [BARS],
  column: [COLUMNS],
  'stacked-bar': [bars('1 2 5 3', '7 2 4 3', '1 7 8 3', '10 7 5 3', '1 12 3 3', '5 12 3 3')],
  'stacked-column': [bars('2 10 3 5', '2 6 3 3', '7 8 3 7', '7 2 3 5', '12 11 3 4', '12 8 3 2')],
  'dual-bar': [bars('1 2 6 3', '9 2 4 3', '1 7 4 3', '9 7 6 3', '1 12 5 3', '9 12 3 3')],
  'dual-column': [bars('1 8 2 7', '4 4 2 11', '10 6 2 9', '13 10 2 5')],
  '3D-column': [COLUMNS, 'M2 7l1.5-2h3L5 7M7 3l1.5-2h3L10 3M12 9l1.5-2H16'],
  line: ['', LINE],
  area: ['M1 13L6 6l4 4 5-7v12H1z'],
  combination: [bars('2 9 3 6', '7 7 3 8', '12 10 3 5'), 'M2 6l5-3 4 2 4-4'],
  'dual-line': ['', `${LINE}M1.5 5l5 5 4-6 4 7`],
  'dual-combination': [bars('2 9 3 6', '7 7 3 8', '12 10 3 5'), 'M1 5h14M2 3l5-2 7 1'],
  pie: ['M7 2.5V9h6.5A6.5 6.5 0 1 1 7 2.5zM9 1a6 6 0 0 1 6 6H9z'],
  donut: ['', 'M8 2.5a5.5 5.5 0 1 0 .01 0M8 2.5v4M13 10l-3.5-1.5'],
  'pie-with-depth': ['M8 8V1a7 7 0 0 1 6 10zM7 8l4 4a5 5 0 1 1-4-9z'],
  'geo-bubble': [dot(8, 8, 3), GLOBE],
  'geo-choropleth': [bars('5 5 6 6'), GLOBE],
  'geo-pie': ['M8 8V4a4 4 0 0 1 4 4z', GLOBE],
  'geo-map': ['', 'M1.5 3l4-1.5 5 2 4-1.5v11l-4 1.5-5-2-4 1.5zM5.5 1.5v11M10.5 3.5v11'],
  scatter: [dot(5, 10, 1.3) + dot(8, 5, 1.3) + dot(12, 8, 1.3) + dot(13, 3, 1.3), AXES],
  bubble: [dot(5, 10, 2) + dot(10, 6, 3.5), AXES],
  'scatter-matrix': [
    dot(4, 4, 1) + dot(12, 4, 1) + dot(4, 12, 1),
    'M1.5 1.5h13v13h-13zM8 1v14M1 8h14',
  ],
  heatmap: [bars('1 1 4 4', '6 1 4 4', '11 6 4 4', '6 11 4 4', '1 11 4 4'), 'M1.5 1.5h13v13h-13z'],
  treemap: [bars('1 1 8 9', '10 1 5 5', '10 7 5 3', '1 11 5 4', '7 11 8 4')],
  table: [bars('1 2 14 3'), 'M1.5 2.5h13v11h-13zM1 9h14M6 5v9'],
  crosstab: [bars('1 2 14 3', '1 2 4 12'), 'M1.5 2.5h13v11h-13zM1 9h14M10 5v9'],
  number: ['', 'M3 5l2-2v10M9 4c3-2 5 1 3 4l-3 5h5'],
  boxplot: [bars('2 5 4 6', '10 3 4 7'), 'M4 1v14M12 1v13'],
  funnel: ['M1 2h14l-3 4H4zM5 7h6l-1 3H6zM6 11h4v3H6z'],
  network: [dot(3, 4, 2) + dot(13, 6, 2) + dot(6, 13, 2), 'M3 4l10 2-7 7z'],
  pc: ['', 'M3 1v14M8 1v14M13 1v14M3 4l5 7 5-8M3 11l5-6 5 7'],
  radar: ['M8 4l4 3-2 5H5L4 7z', 'M8 1l7 5-3 8H4L1 6z'],
  'tag-cloud': [bars('1 3 7 3', '9 4 5 2', '3 8 10 3', '1 13 4 2', '6 13 8 2')],
  tree: [bars('6 1 4 3', '1 11 4 3', '6 11 4 3', '11 11 4 3'), 'M8 4v7M3 11V7.5h10V11'],
  waterfall: [bars('1 9 2.5 6', '4.5 5 2.5 4', '8 2 2.5 3', '11.5 5 3 10')],
};

/** Of types from outside that bring no picture. */
const EXTENSION: Outline = [bars('2 9 3 5', '7 5 3 9'), 'M12 2v6M9 5h6'];

/** The picture of a chart type, in the colour of the text around it. */
function typeIcon(name: string | undefined): SVGElement {
  // An undefined or empty name skips the look-up and gets the general outline, as does a name like
  // "gauge" that has no entry.
  const [fill, line] = (name && OUTLINES[name]) || EXTENSION;
  const icon = Selection.create('svg', { viewBox: '0 0 16 16', width: 16, height: 16 });

  // Outlines made of lines only have an empty text here, which draws nothing.
  icon.append('path', { d: fill, fill: 'currentColor' });
  if (line) {
    // Comes second, so that lines lie over the filled shapes. Without the "none", SVG would fill
    // the area that the line encloses with black.
    icon.append('path', { d: line, fill: 'none', stroke: 'currentColor' });
  }
  return icon.node as SVGElement;
}

export default typeIcon;
