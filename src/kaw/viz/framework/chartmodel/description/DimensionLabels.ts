import type { InfoRow } from '../datasetTypes.ts';
import type { DimensionValue } from '../types.ts';
import DataContainer from './DataContainer.ts';

/** One dimension of an analysis axis: its label at each position. */
export class DimensionLabels extends DataContainer<InfoRow> {
  readonly _type: string;
  readonly _values: DimensionValue[];

  constructor(name: string, type: string, values: DimensionValue[]) {
    super(name);
    this._type = type;
    this._values = values;
  }

  getType(): string {
    return this._type;
  }

  getValues(): DimensionValue[] {
    return this._values;
  }

  /** What the label at the position is shown as, where that is not the label itself. */
  textAt(position: number): string | undefined {
    const custom = this.infos()?.[position]?.customlabel as
      | { type?: string; val?: string }
      | undefined;
    return custom?.type === 'string' ? custom.val : undefined;
  }
}

export default DimensionLabels;
