import type { Cell, MeasureSet } from '../datasetTypes.ts';
import DataContainer from './DataContainer.ts';

/** One measure of a cross table: its values by position on the second axis, then on the first. */
export class MeasureValues extends DataContainer<MeasureSet['infos']> {
  readonly _values: Cell[][];

  constructor(name: string, values: Cell[][]) {
    super(name);
    this._values = values;
  }

  getValues(): Cell[][] {
    return this._values;
  }
}

export default MeasureValues;
