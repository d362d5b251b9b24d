import Base from '../../../api/data/CrosstableDataset.ts';
import type { CrosstableValue } from '../../../framework/chartmodel/datasetTypes.ts';
import Crosstable from '../../data/CrosstableDataset.ts';

/** The public cross table of classic charts, which can stand for one without data while it is drawn. */
export class CrosstableDataset extends Base {
  declare _CrosstableD: Crosstable;

  /** Nothing for anything but a saved cross table. */
  static override fromJSON(form: unknown): CrosstableDataset | undefined {
    const table = Crosstable.fromJSON(form);
    return table && Object.assign(new CrosstableDataset(), { _CrosstableD: table });
  }

  get _crosstableDataset(): Crosstable {
    return this._CrosstableD;
  }

  set _crosstableDataset(table: Crosstable) {
    this._CrosstableD = table;
  }

  cleanDataset(): void {
    this._CrosstableD.cleanDataset();
  }

  fillEmptyDataset(): CrosstableValue | undefined {
    return this._CrosstableD.fillEmptyDataset();
  }

  /** Reads whether the table counts as empty, or says so; new data and new infos decide afresh. */
  emptyDataset(): boolean;
  emptyDataset(isEmpty: boolean): void;
  emptyDataset(...given: [boolean?]): boolean | undefined {
    if (given.length === 0) {
      return this._CrosstableD.isEmptyDataset();
    }
    this._CrosstableD._emptyDataset = Boolean(given[0]);
    return undefined;
  }

  protected override _createTable(): Crosstable {
    return new Crosstable();
  }
}

export default CrosstableDataset;
