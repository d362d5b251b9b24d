/*
 * Builds small datasets and the feeds that go with them, for tests of charts and frames. Tables
 * and feeds belong together by their names: the fields Country and Revenue in the data are the
 * analysis objects country and revenue in the feeds.
 */
import CrosstableDataset from '../../../../src/kaw/viz/api/data/CrosstableDataset.ts';
import FlatTableDataset from '../../../../src/kaw/viz/api/data/FlatTableDataset.ts';
import AnalysisObject from '../../../../src/kaw/viz/controls/common/feeds/AnalysisObject.ts';
import FeedItem from '../../../../src/kaw/viz/controls/common/feeds/FeedItem.ts';

/** The revenue of countries, which are called C0, C1 and so on. */
export function salesTable(values: readonly number[], measure = 'revenue'): FlatTableDataset {
  // The measure changes only the id of the field; its name stays Revenue. Thus the values 5 and 7
  // give the rows C0, 5 and C1, 7.
  return new FlatTableDataset({
    metadata: {
      fields: [
        { id: 'country', name: 'Country', semanticType: 'Dimension' },
        { id: measure, name: 'Revenue', semanticType: 'Measure' },
      ],
    },
    data: values.map((value, index) => [`C${index}`, value]),
  });
}

/** The same as classic charts take it. */
export function salesCrosstable(values: readonly number[]): CrosstableDataset {
  const dataset = new CrosstableDataset();
  // With a single axis the values form one row, so 1 and 2 become [[1, 2]]. No values give no row
  // at all rather than an empty one.
  dataset.data({
    analysisAxis: [
      { index: 1, data: [{ name: 'Country', values: values.map((_, index) => `C${index}`) }] },
    ],
    measureValuesGroup: [
      { index: 1, data: [{ name: 'Revenue', values: values.length > 0 ? [[...values]] : [] }] },
    ],
  });
  return dataset;
}

/**
 * These two objects are shared by the results of countryFeeds, which makes new feed items with
 * each call. A change to one of them would show in other tests of the same file.
 */
export const country = new AnalysisObject('country', 'Country', 'dimension');
export const revenue = new AnalysisObject('revenue', 'Revenue', 'measure');

/** The feeds of a bar or a slice for each country. */
export function countryFeeds(kind?: 'pie'): FeedItem[] {
  // A pie takes the same two fields under other feed ids.
  return kind
    ? [
        new FeedItem('sectorColor', 'Dimension', [country]),
        new FeedItem('sectorSize', 'Measure', [revenue]),
      ]
    : [
        new FeedItem('axisLabels', 'Dimension', [country]),
        new FeedItem('primaryValues', 'Measure', [revenue]),
      ];
}
