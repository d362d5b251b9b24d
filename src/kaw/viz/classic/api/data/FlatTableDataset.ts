import Base from '../../../api/data/FlatTableDataset.ts';
import type { FlatTableOptions } from '../../../framework/chartmodel/FlatTableDataset.ts';
import FlatTable from '../../data/FlatTableDataset.ts';

/** The public flat table of classic charts. */
export class FlatTableDataset extends Base {
  declare _FlatTableD: FlatTable;

  /** For anything but a saved flat table, the dataset that is answered holds no table. */
  static override fromJSON(form: unknown, options?: FlatTableOptions): FlatTableDataset {
    return Object.assign(new FlatTableDataset(), {
      _FlatTableD: FlatTable.fromJSON(form, options),
    });
  }

  protected override _createTable(...given: ConstructorParameters<typeof FlatTable>): FlatTable {
    return new FlatTable(...given);
  }
}

export default FlatTableDataset;
