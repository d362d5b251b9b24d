/*
 * Declares the settings of a line chart: the shared series properties with some of its own, and
 * parts for what has a type beside it, such as Line_marker.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

/** Lines from value to value. */
export class Line extends BaseStructuredType {
  static {
    // The shared series properties are spread first, so an entry below wins over one of the same
    // name.
    declareType(this, 'Line', {
      properties: {
        ...sharedMembers.series,
        width: { type: 'int', defaultValue: 2 },
        showGroupDetail: { type: 'boolean', defaultValue: false, deprecated: true },
        formatRules: { type: 'object[]' },
      },
      parts: {
        toolTip: { deprecated: true },
        animation: {},
        marker: {},
        hoverline: { deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Line>) {
    super(...args);
  }
}
export default Line;
