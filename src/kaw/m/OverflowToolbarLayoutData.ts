import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { OverflowToolbarPriority } from './library.ts';
import { ToolbarLayoutData } from './ToolbarLayoutData.ts';

/** When a control leaves its toolbar for the overflow area, and with which others. */
export class OverflowToolbarLayoutData extends ToolbarLayoutData {
  static {
    declareClass(this, 'kaw.m.OverflowToolbarLayoutData', {
      metadata: {
        library: 'kaw.m',
        properties: {
          /** The older way to say NeverOverflow (with false) and AlwaysOverflow. */
          moveToOverflow: { type: 'boolean', defaultValue: true, deprecated: true },
          stayInOverflow: { type: 'boolean', defaultValue: false, deprecated: true },
          priority: {
            type: 'kaw.m.OverflowToolbarPriority',
            group: 'Behavior',
            defaultValue: 'High',
          },
          /** Controls with the same number, other than 0, move together. */
          group: { type: 'int', group: 'Behavior', defaultValue: 0 },
          closeOverflowOnInteraction: { type: 'boolean', group: 'Behavior', defaultValue: true },
        },
      },
    });
  }

  constructor(...args: Arguments<OverflowToolbarLayoutData>) {
    super(...args);
  }

  /** The toolbar hears of a new priority even while invalidation is suppressed. */
  setPriority(priority: OverflowToolbarPriority | null | undefined): this {
    if (priority !== this.getPriority()) {
      this.setProperty('priority', priority, true).invalidate();
    }
    return this;
  }
}

export default OverflowToolbarLayoutData;
