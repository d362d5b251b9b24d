import Crosstable from '../../framework/chartmodel/CrosstableDataset.ts';
import type { CrosstableValue, InfoEntry } from '../../framework/chartmodel/datasetTypes.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';

/** `kaw.viz.api.data.CrosstableDataset`: groups of measures over up to two axes of dimensions. */
export class CrosstableDataset {
  /** By this the kinds of dataset are told apart. It goes with `destroy`, as does the table. */
  type: string | undefined = 'kaw.viz.api.data.CrosstableDataset';
  _CrosstableD = this._createTable();

  /** Nothing for anything but a saved cross table. */
  static fromJSON(form: unknown): CrosstableDataset | undefined {
    const table = Crosstable.fromJSON(form);
    return table && Object.assign(new CrosstableDataset(), { _CrosstableD: table });
  }

  /** Takes a copy of the value, and throws when it is not valid. Without one it answers a copy. */
  data(value?: CrosstableValue | null): CrosstableValue | undefined {
    if (value === null || value === undefined) {
      return this._CrosstableD.data();
    }
    this._CrosstableD.data(value);
    return undefined;
  }

  /** Applies copies of the infos, or answers copies of all or of those of one type. */
  info(
    given?: InfoEntry[] | { type: string; value: unknown } | string | null,
  ): InfoEntry[] | undefined {
    if (given === null || given === undefined) {
      return ObjectUtils.clone(this._CrosstableD.info());
    }
    if (typeof given === 'string') {
      return ObjectUtils.clone(this._CrosstableD.info(given));
    }
    this._CrosstableD.info(ObjectUtils.clone(given));
    return undefined;
  }

  hasFakeData(): boolean {
    return this._CrosstableD.hasFakeData();
  }

  toJSON(options?: { emptyDataset?: boolean }) {
    return this._CrosstableD.toJSON(options);
  }

  destroy(): void {
    Object.assign(this, { _CrosstableD: undefined, type: undefined });
  }

  protected _createTable(): Crosstable {
    return new Crosstable();
  }
}

export default CrosstableDataset;
