/*
 * Rewrites the label and value lists of an adapter whenever properties are set. The adapter has to
 * be given first: setting it transforms nothing, and properties set without one are merely stored.
 * Each run restores the lists, keeps their rows if a reduction is enabled, and then bins or
 * samples.
 */
import LangManager from '../../../framework/common/lang/LangManager.ts';
import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';
import type MultiAxesDataAdapter from '../../data/MultiAxesDataAdapter.ts';
import type { FeedValueCell, ValueCell } from '../../data/types.ts';
import binMembers from './binMembers.ts';
import OriginalRows from './OriginalRows.ts';
import sampleValues, { type Sampling } from './sampleValues.ts';

interface TransformProperties {
  autoBinning: { enable?: boolean | null; binNumber: number };
  dataSampling: { enable?: boolean | null } & Sampling;
}

/**
 * Reduces a chart's data in place, before the other modules read it: it sums up small members or thins
 * dense points. Every change of the properties starts from the data as it first came.
 */
export class DataTransform {
  private readonly _properties: TransformProperties;
  private readonly _othersLabel = LangManager.get('IDS_AUTOBINNINGOTHERS');
  private _data: MultiAxesDataAdapter | undefined = undefined;

  constructor(manifest: { props(_: null): object }) {
    this._properties = manifest.props(null) as TransformProperties;
  }

  /** The data changes only with the properties that follow. */
  data(): MultiAxesDataAdapter | undefined;
  data(adapter: MultiAxesDataAdapter): this;
  data(...given: [MultiAxesDataAdapter?]): MultiAxesDataAdapter | undefined | this {
    // The arguments are counted rather than compared, so data(undefined) clears the adapter
    // instead of reading it.
    if (given.length === 0) {
      return this._data;
    }
    this._data = given[0];
    return this;
  }

  properties(): TransformProperties;
  properties(values: object): this;
  properties(values?: object | null): TransformProperties | this {
    if (values === undefined) {
      return this._properties;
    }
    ObjectUtils.extend(true, this._properties, values);
    if (this._data) {
      this._transform(this._data);
    }
    return this;
  }

  parent(): void {}

  destroy(): void {
    this._data = undefined;
  }

  private _transform(adapter: MultiAxesDataAdapter): void {
    const { autoBinning, dataSampling } = this._properties;
    const lists = listsOf(adapter);

    // Restoring must come before keeping, or rows that are already reduced would be kept as the
    // originals. With both reductions off, this step alone brings the full data back.
    lists.forEach(OriginalRows.restore);
    if (autoBinning.enable || dataSampling.enable) {
      lists.forEach(OriginalRows.keep);
    }
    // Binning takes precedence: where both are enabled, no sampling is done.
    if (autoBinning.enable) {
      binMembers(adapter, autoBinning.binNumber, this._othersLabel);
    } else if (dataSampling.enable) {
      sampleValues(adapter, dataSampling);
    }
  }
}

/** All lists of labels and of values. */
function listsOf(adapter: MultiAxesDataAdapter): (FeedValueCell[] | ValueCell[])[] {
  // An entry of an analysis axis has one list of rows, but the rows of a measure entry are lists
  // themselves and are opened one level further. Two measure entries with three such lists each
  // add six.
  return [
    ...adapter.getAnalysisAxisDataByIdx().flatMap(({ values }) => values.map(({ rows }) => rows)),
    ...adapter
      .getMeasureValuesGroupDataByIdx()
      .flatMap(({ values }) => values.flatMap(({ rows }) => rows)),
  ];
}

export default DataTransform;
