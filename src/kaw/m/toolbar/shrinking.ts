/** Which children of a toolbar may get narrower than they would like to be. */
import type { Control } from '../../ui/core/Control.ts';
import { ToolbarLayoutData } from '../ToolbarLayoutData.ts';

const RELATIVE = /^([-+]?[\d.]+%|auto|inherit|)$/i;
const CLASS = 'kawMTBShrinkItem';

const shrinking = {
  CLASS,

  /** No width at all is relative too. */
  isRelativeWidth(width: string): boolean {
    return RELATIVE.test(width);
  },

  /** The width that a control asks for; empty where it doesn't. */
  getOrigWidth(control: Control & { getWidth?(): string | null }): string {
    return control.getWidth?.() ?? '';
  },

  /** As wide as the toolbar, next to others: that is the room which they leave. */
  takesTheRest(control: Control): boolean {
    const width = shrinking.getOrigWidth(control);
    return width === '100%' && wantsToShrink(control, width);
  },

  /** Gives a child that may shrink the style class, and answers whether it may. Markup is left alone. */
  checkShrinkable(control: Control, shrinkClass = CLASS): boolean | undefined {
    if (control.isA('kaw.ui.core.HTML')) {
      return undefined;
    }
    const width = shrinking.getOrigWidth(control);
    if (control.isA('kaw.m.ToolbarSpacer')) {
      return shrinking.isRelativeWidth(width);
    }
    const shrinks = shrinking.isRelativeWidth(width) && wantsToShrink(control, width);
    control.toggleStyleClass(shrinkClass, shrinks);
    return shrinks;
  },
};

function wantsToShrink(control: Control, width: string): boolean {
  const layoutData = control.getLayoutData();
  if (layoutData instanceof ToolbarLayoutData) {
    return layoutData.getShrinkable();
  }
  return (
    width.indexOf('%') > 0 ||
    control.isA('kaw.ui.core.IShrinkable') ||
    control.getDomRef()?.firstChild?.nodeType === Node.TEXT_NODE
  );
}

export default shrinking;
