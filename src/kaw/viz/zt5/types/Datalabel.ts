/*
 * Declares the settings of the data labels, which are hidden by default. Just three of the
 * eighteen properties are current: visible, hideWhenOverlap and formatString.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

/** The values beside the data points. */
export class Datalabel extends BaseStructuredType {
  static {
    // The other fifteen are deprecated, among them the flags that tell the kind of chart, such as
    // isDonut and isStackMode, and those for the place of a label. Their defaults still describe
    // one consistent state: a plain value label, inside, in a vertical chart. The type of
    // formatString is a list but its default is null, so check for null before taking an entry
    // from it.
    declareType(this, 'Datalabel', {
      properties: {
        visible: { type: 'boolean', defaultValue: false },
        hideWhenOverlap: { type: 'boolean', defaultValue: true },
        isDonut: { type: 'boolean', defaultValue: false, deprecated: true },
        type: { type: 'string', defaultValue: 'value', deprecated: true },
        automaticInOutside: { type: 'boolean', defaultValue: true, deprecated: true },
        showZero: { type: 'boolean', defaultValue: true, deprecated: true },
        isGeoChart: { type: 'boolean', defaultValue: false, deprecated: true },
        isBubbleChart: { type: 'boolean', defaultValue: false, deprecated: true },
        isStackMode: { type: 'boolean', defaultValue: false, deprecated: true },
        isPercentMode: { type: 'boolean', defaultValue: false, deprecated: true },
        positionPreference: { type: 'boolean', defaultValue: false, deprecated: true },
        outsideVisible: { type: 'boolean', defaultValue: true, deprecated: true },
        outsidePosition: { type: 'enum', defaultValue: 'up', deprecated: true },
        paintingMode: { type: 'enum', defaultValue: 'rectCoordinate', deprecated: true },
        position: { type: 'enum', defaultValue: 'inside', deprecated: true },
        orientation: { type: 'enum', defaultValue: 'vertical', deprecated: true },
        respectShapeWidth: { type: 'boolean', defaultValue: false, deprecated: true },
        formatString: { type: 'any[]', defaultValue: null },
      },
    });
  }

  constructor(...args: Arguments<Datalabel>) {
    super(...args);
  }
}
export default Datalabel;
