import type { Control } from '../../ui/core/Control.ts';
import { ToolbarLayoutData } from '../ToolbarLayoutData.ts';

const followed = new WeakSet<Control>();

/** A control that renders by itself writes its root anew, without the limits. */
const delegate = {
  onAfterRendering(this: Control): void {
    if (this.getDomRef()?.parentElement?.classList.contains('kawMTB')) {
      keepWidthLimits(this);
    }
  },
};

/** Gives a child of a toolbar the widths of its layout data, for as long as it stands in one. */
function keepWidthLimits(child: Control): void {
  const layoutData = child.getLayoutData();
  if (!(layoutData instanceof ToolbarLayoutData)) {
    return;
  }
  layoutData.applyProperties();
  if (!followed.has(child)) {
    followed.add(child);
    child.addDelegate(delegate, false, child);
  }
}

export default keepWidthLimits;
