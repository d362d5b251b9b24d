/*
 * Converts the dataset, feeds, properties and series of a classic chart into the forms that the
 * info engine takes. The builders can be called independently, but buildInfoSeries expects a
 * feeding of the form that buildInfoFeeding returns, and rows keyed by the same ids. The measure
 * names travel through both as the id MEASURE_NAMES. Properties are converted by an ordered run of
 * renames and moves, in which later steps rely on the names that earlier ones have set.
 */
import ObjectPath from '../../../../base/util/ObjectPath.ts';
import type CrosstableDataset from '../../../api/data/CrosstableDataset.ts';
import FlatTableDataset from '../../../api/data/FlatTableDataset.ts';
import CTB2TBConvertUtil from '../../../classic/data/utils/CTB2TBConvertUtil.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import AnalyticalType from '../feeds/AnalyticalType.ts';
import type FeedItem from '../feeds/FeedItem.ts';
import InfoChartIds from './InfoChartIds.ts';
import Utils from './Utils.ts';
import VizUtils from './VizUtils.ts';

export type InfoFeeding = Record<string, string[]>;
export type Series = Record<string, { name: string; seriesData: PropertyTree }>;

const MEASURE_NAMES = 'MeasureNamesDimension';

/** From where classic charts have a property to where info charts have it. */
const MOVES: readonly (readonly [from: string, to: string])[] = [
  ['dataLabel', 'plotArea.dataLabel'],
  ['background', 'plotArea.background'],
  ['plotArea.background.body.color', 'plotArea.background.color'],
  ['valueAxis.scale', 'plotArea.primaryScale'],
  ['valueAxis2.scale', 'plotArea.secondaryScale'],
  ['valueAxis2.gridline', 'plotArea.gridline'],
  ['valueAxis.gridline', 'plotArea.gridline'],
];

const AXES = ['valueAxis', 'valueAxis2', 'categoryAxis', 'categoryAxis2'];

const FORMATS = [
  'valueAxis.label.formatString',
  'valueAxis2.label.formatString',
  'plotArea.dataLabel.formatString',
  'tooltip.formatString',
];

/** Turns what classic charts are made of into what the info engine takes. */
const InfoChartUtil = {
  ...InfoChartIds,
  MEASURE_NAMES,

  buildInfoDataset: (dataset: CrosstableDataset): FlatTableDataset =>
    new FlatTableDataset(CTB2TBConvertUtil.crossTable2FlatTableData(dataset)),

  /** Names that the caller has added himself lead their feed. */
  buildInfoFeeding: (feeds: readonly FeedItem[], putsNamesFirst = false): InfoFeeding =>
    Object.fromEntries(
      feeds.map((feed) => {
        const ids: string[] = [];
        for (const value of feed.values() ?? []) {
          if (value.type() === AnalyticalType.MND) {
            // Inserts the id at the front if the names lead, and otherwise after the ids gathered
            // so far.
            ids.splice(putsNamesFirst ? 0 : ids.length, 0, MEASURE_NAMES);
          } else if (value.type() === AnalyticalType.HIERARCHY) {
            // A hierarchy is spread out into the ids of all levels that it shows.
            ids.push(...value.shownLevels().map((level) => level.id()));
          } else {
            ids.push(value.id());
          }
        }
        return [feed.id(), ids];
      }),
    ),

  buildInfoProperties(type: string, properties?: PropertyTree | null): PropertyTree {
    const result = Utils.clone(properties ?? {});
    const renameAxes = (axes: readonly string[] | undefined, names: readonly string[]) => {
      for (const [index, name] of names.entries()) {
        rename(result, axes?.[index], name);
      }
    };
    // The type's own axis names give way to the common ones first, because MOVES, AXES and FORMATS
    // look for these only.
    renameAxes(VizUtils.getCategoryAxis(type), ['categoryAxis', 'categoryAxis2']);
    renameAxes(VizUtils.getValueAxis(type), ['valueAxis', 'valueAxis2']);

    for (const [from, to] of MOVES) {
      move(result, from, to);
    }
    for (const axis of AXES) {
      rename(result[axis] ?? {}, 'axisline', 'axisLine');
    }
    // Comes after the renaming of axisline, which would otherwise replace the axisLine object and
    // lose the size just put there.
    for (const axis of AXES) {
      move(result, `${axis}.lineSize`, `${axis}.axisLine.size`);
    }
    for (const path of FORMATS) {
      // Takes the first format out of a list of lists: [['0.00'], ['0']] gives '0.00'. A plain
      // string or a flat list of strings is left alone.
      const first = [VizUtils._getProperty(result, path)].flat(1)[0];
      const format = Array.isArray(first) ? first[0] : undefined;
      if (typeof format === 'string') {
        ObjectPath.set(path, format, result);
      }
    }
    return result;
  },

  /** The series that the rows make, by their colours. Without colours there are none. */
  buildInfoSeries(feeding: InfoFeeding, rows: readonly PropertyTree[]): Series | null {
    const { regionColor, primaryValues: measures = [] } = feeding;
    if (!regionColor?.length) {
      return null;
    }
    const series = new Map<string, Series[string]>();
    const add = (name: string, seriesData: PropertyTree) => {
      // The first row with a name decides the data of its series; later ones are ignored.
      if (!series.has(name)) {
        series.set(name, { name, seriesData });
      }
    };
    const namesAt = regionColor.indexOf(MEASURE_NAMES);
    const colors = regionColor.filter((id) => id !== MEASURE_NAMES);

    // Only the measure names give colour here, so each measure that has a value in some row
    // becomes a series.
    if (colors.length === 0) {
      for (const id of measures.filter((one) => rows.some((row) => Utils.isExist(row[one])))) {
        add(id, { [MEASURE_NAMES]: id });
      }
      return Object.fromEntries(series);
    }
    for (const row of rows.filter((one) => measures.some((id) => Utils.isExist(one[id])))) {
      const data = Object.fromEntries(colors.map((id) => [id, row[id]]));
      const name = colors.length > 1 ? colors.map((id) => row[id]).join(' / ') : row[colors[0]];

      // With Country and the measure names as colours, the row { Country: 'FR', Sales: 5 } adds
      // "FR / Sales". It is enough that the row has the measure's key, even if its value is null.
      if (namesAt >= 0) {
        for (const id of measures.filter((one) => Object.hasOwn(row, one))) {
          add(`${name} / ${id}`, { ...data, [id]: row[id] });
        }
      } else if (name) {
        add(name, data);
      }
    }
    return Object.fromEntries(series);
  },
};

function rename(tree: PropertyTree, from: string | undefined, to: string): void {
  // Equal names must be skipped, as the delete would otherwise remove the property itself. A value
  // already under the new name is overwritten.
  if (from && from !== to && Object.hasOwn(tree, from)) {
    tree[to] = tree[from];
    delete tree[from];
  }
}

function move(tree: PropertyTree, from: string, to: string): void {
  // Skips absent values, so that no empty entries appear at the target.
  if (Utils.isExist(VizUtils._getProperty(tree, from))) {
    ObjectPath.set(to, VizUtils._removeProperty(tree, from), tree);
  }
}

export default InfoChartUtil;
