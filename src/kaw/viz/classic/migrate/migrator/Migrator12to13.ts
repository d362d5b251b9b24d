/*
 * Gives the rules for one version step as plain data: properties of donut charts move one level
 * deeper, as plotArea.centerName does to plotArea.highlight.centerName.
 */
import type { VersionModel } from '../BaseMigrator.ts';

/**
 * Each name serves for both the old and the new path.
 */
const highlighting = [
  'highlightIndex',
  'unhighlightSliceColor',
  'contextInfos',
  'highlightContext',
  'centerRenderer',
  'centerName',
  'centerValue',
];

/** The highlighting of a donut became a group of its own. */
const Migrator12to13: VersionModel = {
  fromVersion: '4.0.12',
  toVersion: '4.0.13',
  charts: {
    'info/donut': {
      properties: Object.fromEntries(
        highlighting.map((name) => [
          `plotArea.${name}`,
          { action: 'rename', to: `plotArea.highlight.${name}` },
        ]),
      ),
    },
  },
};

export default Migrator12to13;
