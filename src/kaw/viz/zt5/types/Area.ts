/*
 * Declares the settings of the area chart: the shared series properties with two more, and four
 * parts, of which animation is the one not deprecated.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

/** Areas below the lines from value to value. */
export class Area extends BaseStructuredType {
  static {
    // The shared series members are spread first, so mode or formatRules here would replace a
    // shared entry of the same name.
    declareType(this, 'Area', {
      properties: {
        ...sharedMembers.series,
        mode: { type: 'enum', defaultValue: 'comparison', deprecated: true },
        formatRules: { type: 'object[]' },
      },
      parts: {
        toolTip: { deprecated: true },
        animation: {},
        marker: { deprecated: true },
        hoverline: { deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Area>) {
    super(...args);
  }
}
export default Area;
