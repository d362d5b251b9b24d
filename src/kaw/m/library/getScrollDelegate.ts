import { BaseObject } from '../../ui/base/BaseObject.ts';
import type { Control } from '../../ui/core/Control.ts';

interface Ancestor<Delegate> extends BaseObject {
  getParent?(): Ancestor<Delegate> | null;
  getScrollDelegate?(origin: Control): Delegate | undefined;
  /** Where a component is shown. */
  oContainer?: Ancestor<Delegate>;
}

/**
 * The scroll delegate of the nearest ancestor that has one; the control itself is never asked. The
 * search ends at a component, unless it is to go on with the component's container.
 */
function getScrollDelegate<Delegate>(
  control: Control | null | undefined,
  throughComponentContainer = false,
): Delegate | undefined {
  if (!control || !BaseObject.isObjectA(control, 'kaw.ui.core.Control')) {
    return undefined;
  }
  let ancestor = control.getParent() as Ancestor<Delegate> | null | undefined;
  while (ancestor && !ancestor.getScrollDelegate) {
    const isComponent = throughComponentContainer && ancestor.isA('kaw.ui.core.UIComponent');
    ancestor = isComponent ? ancestor.oContainer : ancestor.getParent?.();
  }
  return ancestor?.getScrollDelegate?.(control);
}

export default getScrollDelegate;
