/*
 * Builds nested objects whose keys spell out property paths, with an empty object at the end of
 * each path. addDefaultProperties feeds the paths listed for a chart type through addProperty,
 * which extends the given tree in place.
 */
import isForbiddenName from '../../../../base/util/isForbiddenName.ts';

type FilterTree = { [name: string]: FilterTree };

const OF_AXES = [
  'valueAxis.layout.maxWidth',
  'plotArea.primaryScale.autoMaxValue',
  'plotArea.primaryScale.autoMinValue',
  'categoryAxis.layout.maxWidth',
];

const OF_BARS = [
  ...OF_AXES,
  'plotArea.dataLabel.renderer',
  'categoryAxis.labelRenderer',
  'plotArea.markerRenderer',
];

const PATHS: Readonly<Record<string, readonly string[]>> = {
  'viz/bubble': [
    'plotArea.maxBubbleHeight',
    'plotArea.maxBubbleWidth',
    'plotArea.maxPriValue',
    'plotArea.maxSecValue',
    'plotArea.minBubbleHeight',
    'plotArea.minBubbleWidth',
    'plotArea.minSecValue',
    'plotArea.minPriValue',
  ],
  'viz/geobubble': ['plotArea.maxValue', 'plotArea.minValue'],
  'info/donut': [
    'plotArea.highlight.highlightContext',
    'plotArea.highlight.unhighlightSliceColor',
    'plotArea.applyUnhighlightSliceColor',
    'plotArea.dataLabel.renderer',
    'plotArea.sliceRenderer',
    'plotArea.highlight.contextInfos',
  ],
  'info/bar': OF_BARS,
  'info/column': OF_BARS,
  'info/line': [
    ...OF_AXES,
    'plotArea.markerRenderer',
    'plotArea.dataLabel.renderer',
    'categoryAxis.labelRenderer',
    'plotArea.lineRenderer',
  ],
  'info/horizontal_line': [
    ...OF_AXES,
    'plotArea.dataLabel.renderer',
    'categoryAxis.labelRenderer',
    'plotArea.lineRenderer',
  ],
};

/** Trees of names, which say which properties are not part of a chart's settings. */
const PropertyFilterUtil = {
  addProperty<Tree extends FilterTree | undefined>(tree: Tree, path?: string): Tree | FilterTree {
    const names = path?.split('.') ?? [];
    // Checked before anything is added, so a path with one forbidden name leaves no part of itself
    // behind.
    if (names.length === 0 || names.some(isForbiddenName)) {
      return tree;
    }
    const root: FilterTree = tree ?? {};
    let level = root;
    for (const name of names) {
      // Shared beginnings are reused: plotArea.maxValue and plotArea.minValue give { plotArea: {
      // maxValue: {}, minValue: {} } }. Only own keys count, so inherited names are not followed.
      level = Object.hasOwn(level, name) ? level[name] : (level[name] = {});
    }
    return root;
  },

  addDefaultProperties<Tree extends FilterTree | undefined>(tree: Tree, type: string): Tree {
    // A type without a list still gets interaction.behaviorType.
    const own = Object.hasOwn(PATHS, type) ? PATHS[type] : [];
    for (const path of [...own, 'interaction.behaviorType']) {
      PropertyFilterUtil.addProperty(tree, path);
    }
    // The tree that was passed in, extended; undefined stays undefined.
    return tree;
  },
};

export default PropertyFilterUtil;
