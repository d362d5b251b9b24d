/*
 * Describes one column for a quadrant of the target filter: where its values are, how they are
 * titled and formatted, and how many are shown. It holds settings only; the filter finds a column
 * by its path.
 */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Element } from '../../../ui/core/Element.ts';
import { StringType } from '../../../ui/model/type/String.ts';
import storeType from './targetfilter/storeType.ts';
import './library.ts';

/** A column by whose values a target filter can filter. */
export class TargetFilterColumn extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.TargetFilterColumn', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        deprecated: true,
        properties: {
          path: { type: 'string', group: 'Misc' },
          title: { type: 'string', group: 'Misc' },
          /** How many values are shown at most. */
          length: { type: 'int', group: 'Misc', defaultValue: 10 },
          /** Formats the values; texts by default. */
          type: { type: 'any', group: 'Misc', defaultValue: null },
        },
      },
    });
  }

  constructor(...args: Arguments<TargetFilterColumn>) {
    super(...args);
  }

  override init(): void {
    // The metadata default is null, so the text type is set here, with an instance of its own for
    // each column.
    this.setType(new StringType());
  }

  setType(type: unknown, suppressInvalidate?: boolean): this {
    // Goes through the helper that the measure column uses too, so both store types alike.
    return storeType(this, type, suppressInvalidate);
  }
}
export default TargetFilterColumn;
