import type { PropertyBindingInfo } from '../../../ui/base/bindingRecords.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Element } from '../../../ui/core/Element.ts';
import '../../library.ts';
import rowReader, { type RowReader } from './rowReader.ts';

const PER_ROW = ['value', 'displayValue'];

/** What measures and dimensions share: a name, and a value that is read from each row of a dataset. */
export class ColumnDefinition extends Element {
  static {
    declareClass(this, 'kaw.viz.zt5.data.ColumnDefinition', {
      metadata: {
        library: 'kaw.viz',
        abstract: true,
        properties: {
          value: { type: 'any', defaultValue: null },
          /** Feeds name the column by this, unless it has an identity. */
          name: { type: 'string', defaultValue: null },
          identity: { type: 'string', defaultValue: null },
        },
      },
    });
  }

  constructor(...args: Arguments<ColumnDefinition>) {
    super(...args);
  }

  _getAdapter(): RowReader {
    return rowReader(this, 'value');
  }

  /** What is meant for the rows gets no live binding: its formatter would be called without a row. */
  override _bindProperty(name: string, info: PropertyBindingInfo): void {
    if (PER_ROW.includes(name)) {
      this.invalidate();
    } else {
      super._bindProperty(name, info);
    }
  }
}

export default ColumnDefinition;
