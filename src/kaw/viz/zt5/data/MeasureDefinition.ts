import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { ColumnDefinition } from './ColumnDefinition.ts';

/** A column of numbers. */
export class MeasureDefinition extends ColumnDefinition {
  static {
    declareClass(this, 'kaw.viz.zt5.data.MeasureDefinition', {
      metadata: {
        library: 'kaw.viz',
        properties: {
          /** Its group of measures in a cross table. */
          group: { type: 'int', defaultValue: 1 },
          format: { type: 'any', defaultValue: null },
          /** The least and the greatest value. */
          range: { type: 'any[]', defaultValue: [] },
          unit: { type: 'string', defaultValue: null },
        },
      },
    });
  }

  declare _unitPath: string | undefined;

  constructor(...args: Arguments<MeasureDefinition>) {
    super(...args);
  }

  /** Where each row has its unit. All rows have to agree on it. */
  _setUnitBinding(path: string | undefined): void {
    this._unitPath = path;
    this.invalidate();
  }

  _getUnitBinding(): string | undefined {
    return this._unitPath;
  }
}

export default MeasureDefinition;
