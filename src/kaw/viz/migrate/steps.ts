/*
 * Builds, once at load, the chain of conversions that a saved chart document runs through. The
 * tables pair old property paths with actions for each scope, and the migrator factories turn them
 * into rules, which a step applies in table order. The migration looks up a step by the document's
 * version, runs it, and repeats with the version that the step sets. The last entry's end version
 * counts as the current one.
 */
import CSSMigrator from './CSSMigrator.ts';
import completeCSSModel from './completeCSSModel.ts';
import versionMigrator, { type MigrationStep } from './migrator/versionMigrator.ts';
import PropertyMigrator, { type PropertyAction, type PropertyModel } from './PropertyMigrator.ts';
import scaleMigrator from './scaleMigrator.ts';

/** What changed in chart documents from version to version. */

const TRELLIS_TYPES = [
  'column',
  'bar',
  'line',
  'bubble',
  'scatter',
  'stacked_column',
  'stacked_bar',
  'dual_column',
  'dual_line',
  'dual_bar',
  '100_stacked_column',
  '100_stacked_bar',
  'combination',
  'donut',
  'pie',
  'horizontal_line',
  'dual_horizontal_line',
  'horizontal_combination',
  'dual_stacked_column',
  '100_dual_stacked_column',
  '100_dual_stacked_bar',
  'dual_stacked_bar',
].map((type) => `info/trellis_${type}`);

/**
 * A document without a version counts as 4.0.16 and skips this table, which serves 4.0.12 up to
 * but excluding 4.0.16.
 */
const donutHighlight = forScopes(
  ['info/donut'],
  moves('plotArea', 'plotArea.highlight', [
    'highlightIndex',
    'unhighlightSliceColor',
    'contextInfos',
    'highlightContext',
    'centerRenderer',
    'centerName',
    'centerValue',
  ]),
);

const trellisGrid = forScopes(
  TRELLIS_TYPES,
  moves('plotArea.cellGrid', 'plotArea.grid.line', ['color', 'size', 'visible']),
);

/**
 * Order matters within a scope. "background.direction" is renamed before "background" moves, so
 * the new name travels along; afterwards its old path would find nothing. A size in "axisline"
 * arrives before "lineSize" and therefore wins.
 */
const commonPaths: PropertyModel = {
  all: { properties: { 'general.thumbnailMode': rename('interaction.noninteractiveMode') } },
  common: {
    properties: {
      'categoryAxis.hoverShadowMouseDown.color': rename('categoryAxis.mouseDownShadow.color'),
      'tooltip.separationLine.borderBottomColor': rename('tooltip.separationLine.color'),
      dataLabel: rename('plotArea.dataLabel'),
      'categoryAxis.axisline': rename('categoryAxis.axisLine'),
      'categoryAxis.lineSize': rename('categoryAxis.axisLine.size'),
      'valueAxis.scale': rename('plotArea.primaryScale'),
      'valueAxis.gridline': rename('plotArea.gridline'),
      'background.direction': rename('background.gradientDirection'),
      background: rename('plotArea.background'),
      'tooltip.formatString': { action: 'changeFormatString' },
      'plotArea.dataLabel.formatString': { action: 'changeFormatString' },
      'legend.formatString': { action: 'changeFormatString' },
    },
  },
};

/**
 * A plain style such as { color: 'red' } under "lineStyle" becomes others.properties.line.color.
 * Where "lineStyle" and "line.style" set the same property there, the first listed wins.
 */
const seriesStyles = forScopes(['all'], {
  'plotArea.lineStyle': {
    action: 'migrateSeriesStyle',
    to: 'plotArea.seriesStyle',
    subProp: 'line',
  },
  'plotArea.line.style': {
    action: 'migrateSeriesStyle',
    to: 'plotArea.seriesStyle',
    subProp: 'line',
  },
  'plotArea.areaStyle': {
    action: 'migrateSeriesStyle',
    to: 'plotArea.seriesStyle',
    subProp: 'area',
  },
});

/**
 * Scopes match the whole type, so the trellis variants need their own entries.
 */
const sliceRenderer = forScopes(
  ['info/pie', 'info/trellis_pie', 'info/trellis_donut', 'info/donut'],
  {
    'plotArea.sliceRenderer': rename('plotArea.markerRenderer'),
  },
);

/** In ascending order, each beginning where the one before ends. */
const steps: readonly MigrationStep[] = [
  versionMigrator('4.0.12', '4.0.16', PropertyMigrator.factory(donutHighlight)),
  versionMigrator('4.0.16', '5.0.0'),
  versionMigrator('5.0.0', '5.1.0', PropertyMigrator.factory(trellisGrid)),
  versionMigrator('5.1.0', '5.11.0', CSSMigrator.factory(completeCSSModel({}))),
  // the paths come first, since a range at "valueAxis.scale" is to become a scale too
  versionMigrator('5.11.0', '5.16.0', PropertyMigrator.factory(commonPaths), scaleMigrator),
  versionMigrator('5.16.0', '5.30.0', PropertyMigrator.factory(seriesStyles)),
  versionMigrator('5.30.0', '6.0.0'),
  versionMigrator('6.0.0', '6.10.0', PropertyMigrator.factory(sliceRenderer)),
];

/**
 * The scopes share one properties object, so changing it for one would change it for the others.
 */
function forScopes(
  scopes: readonly string[],
  properties: Record<string, PropertyAction>,
): PropertyModel {
  return Object.fromEntries(scopes.map((scope) => [scope, { properties }]));
}

/**
 * Nothing moves if a value other than a record blocks the new path.
 */
function rename(to: string): PropertyAction {
  return { action: 'rename', to };
}

/**
 * Renames single members, so others under the old record stay: "plotArea.cellGrid.color" becomes
 * "plotArea.grid.line.color".
 */
function moves(from: string, to: string, names: readonly string[]): Record<string, PropertyAction> {
  return Object.fromEntries(names.map((name) => [`${from}.${name}`, rename(`${to}.${name}`)]));
}

export default steps;
