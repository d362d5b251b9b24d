/*
 * Lists the points of a dataset, so that a selection can be held against the whole. A cross table
 * has its cells gathered over all measures into one point per pair of axis members, a flat table
 * gives a point per row, and other kinds or no dataset give none.
 */
import type CrosstableDataset from '../../../api/data/CrosstableDataset.ts';
import type FlatTableDataset from '../../../api/data/FlatTableDataset.ts';
import type { ChartData, DataPoint } from '../chartContents.ts';
import DatasetType from '../constants/DatasetType.ts';
import VizUtils from '../utils/VizUtils.ts';

/** A point for each combination of members that has a value, with the values of all measures. */
function drawnPoints(dataset: ChartData | null): DataPoint[] {
  switch (dataset && VizUtils.getDatasetType(dataset)) {
    case DatasetType.CrosstableDataset:
      return pointsOfCells(dataset as CrosstableDataset);
    case DatasetType.FlatTableDataset:
      return (dataset as FlatTableDataset).table().map((data) => ({ data }));
    default:
      return [];
  }
}

export default drawnPoints;

function pointsOfCells(dataset: CrosstableDataset): DataPoint[] {
  const measures = (dataset.data()?.measureValuesGroup ?? []).flatMap((group) => group.data);
  const points = new Map<string, DataPoint>();

  for (const { name, values } of measures) {
    // The outer index is the member on axis 2, the inner one that on axis 1.
    for (const [dii_a2, line] of values.entries()) {
      for (const [dii_a1, value] of line.entries()) {
        if (value !== null && value !== undefined) {
          // Measures meet in this key: Sales and Cost at members 0 and 1 both use "0 1", so the
          // second adds its value to the data of the first.
          const key = `${dii_a1} ${dii_a2}`;
          const data = { ...points.get(key)?.data, [name]: value };
          points.set(key, { ctx: { dii_a1, dii_a2 }, data });
        }
      }
    }
  }
  return [...points.values()];
}
