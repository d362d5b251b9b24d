/*
 * Declares the data point markers of area charts, shown by default as circles of size 8.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Area_marker extends BaseStructuredType {
  static {
    // The number property has no defaultValue, unlike the other three, so code that reads it
    // should not count on one from here.
    declareType(this, 'Area_marker', {
      properties: {
        visible: { type: 'boolean', defaultValue: true, deprecated: true },
        shape: { type: 'enum', defaultValue: 'circle' },
        size: { type: 'int', defaultValue: 8 },
        number: { type: 'int', deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Area_marker>) {
    super(...args);
  }
}
export default Area_marker;
