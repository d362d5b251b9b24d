/*
 * Names the column that holds the counts and the type that formats them. The target filter binds
 * its total to this path and type, and needs this element before it can bind at all.
 */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Element } from '../../../ui/core/Element.ts';
import { IntegerType } from '../../../ui/model/type/Integer.ts';
import storeType from './targetfilter/storeType.ts';
import './library.ts';

/** The column in which the service counts the rows that have a value. */
export class TargetFilterMeasureColumn extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.TargetFilterMeasureColumn', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        deprecated: true,
        properties: {
          path: { type: 'string', group: 'Misc' },
          /** Formats the counts; whole numbers by default. */
          type: { type: 'any', group: 'Misc', defaultValue: null },
        },
      },
    });
  }

  constructor(...args: Arguments<TargetFilterMeasureColumn>) {
    super(...args);
  }

  override init(): void {
    // With grouping, 1234567 is shown as 1,234,567 in an English locale. A type set by the
    // application replaces this one.
    this.setType(new IntegerType({ groupingEnabled: true }));
  }

  setType(type: unknown, suppressInvalidate?: boolean): this {
    return storeType(this, type, suppressInvalidate);
  }
}
export default TargetFilterMeasureColumn;
