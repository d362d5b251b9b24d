/** In which order the children of a toolbar leave it. */
import type { Control } from '../../ui/core/Control.ts';
import type { OverflowToolbarPriority } from '../library.ts';
import Controls from '../OverflowToolbarAssociativePopoverControls.ts';
import { OverflowToolbarLayoutData } from '../OverflowToolbarLayoutData.ts';

/** Children that leave together, with the highest of their priorities. */
export interface Entry {
  controls: Control[];
  priority: OverflowToolbarPriority;
}

const LEAVING_ORDER: OverflowToolbarPriority[] = ['Disappear', 'Low', 'High'];

const priorities = {
  /** A control that can't overflow stays, whatever its layout data says. */
  of(control: Control): OverflowToolbarPriority {
    const data = layoutDataOf(control);
    if (!Controls.getControlConfig(control)?.canOverflow || data?.getMoveToOverflow() === false) {
      return 'NeverOverflow';
    }
    return data?.getStayInOverflow() ? 'AlwaysOverflow' : (data?.getPriority() ?? 'High');
  },

  /** The children that may move: the lowest priority first, and within one priority from the end. */
  inLeavingOrder(children: Control[]): Entry[] {
    const entries = new Map<number | Control, Entry>();
    for (const control of [...children].reverse()) {
      const priority = priorities.of(control);
      if (rank(priority) < 0) {
        continue;
      }
      const key = layoutDataOf(control)?.getGroup() || control;
      const entry = entries.get(key) ?? { controls: [], priority };
      entry.controls.push(control);
      entry.priority = LEAVING_ORDER[Math.max(rank(entry.priority), rank(priority))];
      entries.set(key, entry);
    }
    return [...entries.values()].sort((a, b) => rank(a.priority) - rank(b.priority));
  },

  /** A text that changes when layout data changes what a layout would do. */
  describe(children: Control[]): string {
    const describeChild = (control: Control) => {
      const data = layoutDataOf(control);
      return [
        priorities.of(control),
        data?.getGroup(),
        data?.getShrinkable(),
        data?.getMinWidth(),
        data?.getMaxWidth(),
      ];
    };
    return children.map(describeChild).join(';');
  },

  closesOverflow(control: Control): boolean {
    return layoutDataOf(control)?.getCloseOverflowOnInteraction() ?? true;
  },
};

function rank(priority: OverflowToolbarPriority): number {
  return LEAVING_ORDER.indexOf(priority);
}

function layoutDataOf(control: Control): OverflowToolbarLayoutData | undefined {
  const data = control.getLayoutData();
  return data instanceof OverflowToolbarLayoutData ? data : undefined;
}

export default priorities;
