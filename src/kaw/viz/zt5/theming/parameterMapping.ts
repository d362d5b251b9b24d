/** Which theme parameter gives its value to which chart properties. A number in a path is a place in a list. */

const AXES = ['categoryAxis', 'categoryAxis2', 'valueAxis', 'valueAxis2', 'timeAxis'];
/**
 * Kept apart from AXES because it takes title, label, gridline and shadow paths but no axis
 * colour: kawUiChartAxisColor gets its axes from AXES.
 */
const POLAR_AXIS = 'plotArea.polarAxis';
/**
 * The two value axes are left out, so the hover and pressed parameters name no shadow colour for
 * them.
 */
const SELECTING_AXES = ['categoryAxis', 'categoryAxis2', 'timeAxis', POLAR_AXIS];
const LEGENDS = ['legend', 'sizeLegend'];
const SCROLLBARS = ['plotArea.scrollbar', 'legend.scrollbar'];

/**
 * Puts the same path after each owner and keeps the owners' order: under(['legend', 'sizeLegend'],
 * 'title.style') gives 'legend.title.style' and 'sizeLegend.title.style'. The results can serve as
 * owners again, as TITLES and LABELS do below.
 */
const under = (owners: string[], path: string) => owners.map((owner) => `${owner}.${path}`);

/**
 * Nine paths: the chart title, five axes, two legends and the polar axis. They stop at the style
 * so that the mapping can append 'color' or 'fontFamily'.
 */
const TITLES = ['title.style', ...under([...AXES, ...LEGENDS, POLAR_AXIS], 'title.style')];
const LABELS = [
  ...under([...AXES, ...LEGENDS, POLAR_AXIS], 'label.style'),
  'plotArea.callout.label.style',
  'plotArea.dataLabel.style',
];
/** These take the colour of their slice. */
const DONUT_CENTER = under(
  ['plotArea.highlight.centerName', 'plotArea.highlight.centerValue'],
  'style',
);
/** These stand out against their cell. */
const CELL_NAMES = 'plotArea.dimensionLabel.style';

/**
 * Parameter names count from 1 but list places from 0: with length 8, kawUiChartPalettePrimary1
 * goes to place 0 and kawUiChartPalettePrimary8 to place 7.
 */
function palette(name: string, path: string, length: number): Record<string, string> {
  return Object.fromEntries(
    Array.from({ length }, (_, index) => [`${name}${index + 1}`, `${path}.${index}`]),
  );
}

/**
 * A value is one path or a list of paths, so a reader has to accept both. The font goes to
 * DONUT_CENTER and CELL_NAMES as well, but the label colour does not; moving those paths into
 * LABELS would colour them too.
 */
const mapping: Record<string, string | string[]> = {
  kawUiChartBackgroundColor: [
    'general.background.color',
    'plotArea.background.color',
    'plotArea.referenceLine.defaultStyle.label.background',
  ],
  kawUiChartGapColor: 'plotArea.dataPoint.stroke.color',
  kawUiChartFontFamily: under([...TITLES, ...LABELS, ...DONUT_CENTER, CELL_NAMES], 'fontFamily'),
  kawUiChartTitleColor: [...under(TITLES, 'color'), 'interaction.keyboard.color'],
  kawUiChartLabelColor: [
    ...under(LABELS, 'color'),
    'timeAxis.label.style.parentColor',
    'plotArea.referenceLine.defaultStyle.label.color',
  ],
  kawUiChartAxisColor: [
    ...under(AXES, 'color'),
    'plotArea.dataLabel.line.color',
    'plotArea.callout.line.color',
    'plotArea.linkline.color',
    'plotArea.referenceLine.defaultStyle.color',
  ],
  kawUiChartGridlineColor: under(['plotArea.gridline', POLAR_AXIS], 'color'),
  kawUiChartTargetColor: 'plotArea.target.valueColor',
  kawUiChartLabelHoverBackground: under([...SELECTING_AXES, 'legend'], 'hoverShadow.color'),
  kawUiChartLabelPressedBackground: under([...SELECTING_AXES, 'legend'], 'mouseDownShadow.color'),
  kawUiChartLabelSelectedHoverBackground: 'legend.hoverSelectedShadow.color',
  kawUiChartScrollBarThumbColor: under(SCROLLBARS, 'thumb.fill'),
  kawUiChartScrollBarTrackColor: under(SCROLLBARS, 'track.fill'),
  kawUiChartScrollBarThumbHoverColor: under(SCROLLBARS, 'thumb.hoverFill'),

  kawUiChartTooltipBackgroundColor: [
    'tooltip.background.color',
    'tooltip.closeButton.backgroundColor',
  ],
  kawUiChartTooltipBorderColor: ['tooltip.background.borderColor', 'tooltip.separationLine.color'],
  kawUiChartTooltipLabelColor: [
    'tooltip.bodyDimensionLabel.color',
    'tooltip.bodyMeasureLabel.color',
    'tooltip.closeButton.borderColor',
  ],
  kawUiChartTooltipValueColor: [
    'tooltip.bodyDimensionValue.color',
    'tooltip.bodyMeasureValue.color',
    'tooltip.footerLabel.color',
  ],

  ...palette('kawUiChartPaletteQualitativeHue', 'plotArea.colorPalette', 12),
  ...palette('kawUiChartPalettePrimary', 'plotArea.primaryValuesColorPalette', 8),
  ...palette('kawUiChartPaletteSecondary', 'plotArea.secondaryValuesColorPalette', 8),
  kawUiChartPaletteSemanticGood: [
    'plotArea.dataPoint.color.positive',
    'plotArea.gap.positiveColor',
  ],
  kawUiChartPaletteSemanticBad: ['plotArea.dataPoint.color.negative', 'plotArea.gap.negativeColor'],
  kawUiChartPaletteSemanticNeutral: [
    'plotArea.dataPoint.color.total',
    'plotArea.defaultOthersStyle.color',
  ],
  kawUiChartPaletteSequentialNeutralLight2: [
    'plotArea.highlight.unhighlightSliceColor',
    'plotArea.forecastColor.0',
  ],
};

/** By path, the chart types for which it is not set: these have colours of their own. */
const exclude: Record<string, string[]> = Object.fromEntries(
  Object.values(palette('', 'plotArea.colorPalette', 12)).map((path) => [
    path,
    ['info/heatmap|info/treemap', '*bullet', '*dual*'],
  ]),
);

// each of two value axes has the colour of its series
exclude['valueAxis.color'] = exclude['valueAxis2.color'] = ['*dual*'];

/**
 * The keys differ: mapping goes by parameter name, exclude by single property path. So the entry
 * for valueAxis.color leaves out that one path of kawUiChartAxisColor and says nothing of
 * categoryAxis.color. The palette length 12 stands in both objects and has to change in both, or a
 * thirteenth colour would have no exclusion. Both value axis keys hold the same array, so changing
 * it in place through one changes the other.
 */
export default { mapping, exclude };
