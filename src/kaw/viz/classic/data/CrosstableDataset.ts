import Base, { type NamedCell } from '../../framework/chartmodel/CrosstableDataset.ts';
import type {
  CrosstableContext,
  CrosstableValue,
  DatasetJSON,
  LabelSet,
} from '../../framework/chartmodel/datasetTypes.ts';
import Infos from '../../framework/chartmodel/info/Infos.ts';
import CrosstableHandler from './info/CrosstableHandler.ts';

/** What stands in for the members of an axis that has none, and for the values there. */
const PLACEHOLDER = { label: '', value: 1 };

/**
 * The cross table of classic charts. It knows an empty table: one without members on the first axis.
 * Such a table can be filled with placeholders to be drawn, and is still read and saved as empty.
 */
export class CrosstableDataset extends Base {
  /** Set by each description of a value, and by the public dataset that has filled the table. */
  _emptyDataset = false;
  protected override readonly _infoHandlers = CrosstableHandler;

  override data(): CrosstableValue | undefined;
  override data(value: CrosstableValue): this;
  override data(value?: CrosstableValue): CrosstableValue | undefined | this {
    if (value !== undefined) {
      return super.data(value);
    }
    const copy = super.data();
    return copy && this._emptyDataset ? Infos.empty(copy) : copy;
  }

  /** Another value without axes and without groups is ignored. */
  override init(value: CrosstableValue | null | undefined): void {
    const hasParts = Boolean(value?.analysisAxis || value?.measureValuesGroup);

    if (hasParts || value === this._value) {
      super.init(value);
    }
    if (hasParts) {
      this._emptyDataset = this.getAnalysisAxisByIdx(0)?.validate() === 0;
    }
  }

  isEmptyDataset(): boolean {
    return this._emptyDataset;
  }

  /** Gives empty axes one member, with values to match, in the table's own value, and answers that. */
  fillEmptyDataset(): CrosstableValue | undefined {
    const [columns, rows] = [1, 2].map((index) => {
      const sets = this._value?.analysisAxis?.find((axis) => axis.index === index)?.data ?? [];
      return fillLabels(sets);
    });

    for (const set of this._value ? Infos.measureSets(this._value) : []) {
      if (set.values.every((cells) => cells.length === 0)) {
        set.values = Array.from({ length: rows }, () => Array(columns).fill(PLACEHOLDER.value));
        delete set.infos;
      }
    }
    return this._value;
  }

  /** Takes all values and side data out of the value, by default the table's own. */
  cleanDataset(value = this._value): void {
    if (value) {
      Infos.empty(value);
    }
  }

  override toJSON(options?: { emptyDataset?: boolean }): DatasetJSON<CrosstableValue | undefined> {
    return super.toJSON(this._emptyDataset ? { emptyDataset: true } : options);
  }

  protected override _valueAt(context: CrosstableContext): NamedCell[] | null {
    return super._valueAt({ path: { ...context.path, ...context.source } });
  }

  /** A label tells its own dimension only, and only where several are stacked on its axis. */
  protected override _labelsAt(context: CrosstableContext): NamedCell[] | null {
    if (context.type !== 'Dimension' || !this.getAnalysisAxisByIdx(0)) {
      return super._labelsAt(context);
    }
    const { aa = 0, di = 0, dii = 0 } = context.path;
    const dimensions = this.getAnalysisAxisByIdx(aa)?.getDimensionLabels() ?? [];

    return dimensions.length > 1 && dimensions[di] ? [this._labelOf(dimensions[di], dii)] : [];
  }
}

/** Answers the number of members that the axis has then. */
function fillLabels(sets: LabelSet[]): number {
  for (const set of sets.filter(({ values }) => values.length === 0)) {
    set.values = [PLACEHOLDER.label];
    delete set.infos;
  }
  return sets[0]?.values.length ?? 1;
}

export default CrosstableDataset;
