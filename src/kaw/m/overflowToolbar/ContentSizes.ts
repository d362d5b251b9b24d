/** The widths that the children of an overflow toolbar need, in pixels. They are measured once, and kept. */
import type { Control } from '../../ui/core/Control.ts';
import Device from '../../ui/Device.ts';
import Rem from '../../ui/dom/Rem.ts';
import type { OverflowToolbar } from '../OverflowToolbar.ts';
import widths from '../shared/widths.ts';
import { ToolbarLayoutData } from '../ToolbarLayoutData.ts';
import shrinking from '../toolbar/shrinking.ts';
import priorities from './priorities.ts';

/** In rem. What takes the room that the others leave is of no use with less. */
const LEAST_REST = 8;

export class ContentSizes {
  /** What all children need, with the overflow button where that is there in any case. */
  total = 0;
  overflowButton = 0;
  isValid = false;
  /** Some child has a relative width, so the sizes hold for one width of the toolbar only. */
  dependsOnToolbar = false;

  private readonly toolbar: OverflowToolbar;
  private readonly sizes = new WeakMap<Control, number>();
  private toolbarOnly = 0;

  constructor(toolbar: OverflowToolbar) {
    this.toolbar = toolbar;
  }

  of(child: Control): number {
    return this.sizes.get(child) ?? 0;
  }

  /** Measures all children, and tells the toolbar's listeners what that has changed. */
  measure(root: HTMLElement): void {
    const { toolbar, total: oldTotal, toolbarOnly: oldToolbarOnly } = this;
    const children = toolbar.getContent();
    const sum = (controls: Control[]) => controls.reduce((size, child) => size + this.of(child), 0);
    const always = children.filter((child) => priorities.of(child) === 'AlwaysOverflow');

    for (const child of children) {
      this.sizes.set(child, child.getVisible() ? (neededWidth(child, root) ?? this.of(child)) : 0);
    }
    this.overflowButton = this.measureButton();
    this.dependsOnToolbar = children.some(hasRelativeWidth);
    this.toolbarOnly = sum(children.filter((child) => priorities.of(child) === 'NeverOverflow'));
    this.total = sum(children) - sum(always) - (Device.system.phone ? 1 : 0);
    if (always.some((child) => child.getVisible())) {
      this.total += this.overflowButton;
    }
    this.isValid = true;

    if (this.toolbarOnly !== oldToolbarOnly) {
      toolbar.fireEvent('_minWidthChange', {
        minWidth: this.toolbarOnly && this.toolbarOnly + this.overflowButton,
      });
    }
    if (this.total !== oldTotal) {
      toolbar.fireEvent('_contentSizeChange', {
        contentSize: this.total + widths.paddings(root) + 1,
      });
    }
  }

  /** Its hidden copy is there even while the button is not. */
  private measureButton(): number {
    const element = this.toolbar._getOverflowButtonClone().getDomRef();
    return (element && widths.outer(element)) || this.overflowButton;
  }
}

/** Null where the child is not in the toolbar, or its width is unknown. */
function neededWidth(child: Control, root: HTMLElement): number | null {
  const element = child.getDomRef();
  if (!element || !root.contains(element)) {
    return null;
  }
  if (child.isA('kaw.m.ToolbarSpacer')) {
    return shrinking.getOrigWidth(child) ? widths.outer(element) : widths.margins(element);
  }
  if (shrinking.takesTheRest(child)) {
    return Rem.toPx(LEAST_REST) + widths.margins(element);
  }
  const minimum = isShrinkable(child) ? minWidthOf(element) : 0;
  return minimum ? minimum + widths.margins(element) : widths.outer(element) || null;
}

function isShrinkable(child: Control): boolean {
  const data = child.getLayoutData();
  return (
    child.isA('kaw.m.Breadcrumbs') || (data instanceof ToolbarLayoutData && data.getShrinkable())
  );
}

function minWidthOf(element: HTMLElement): number {
  const { minWidth } = getComputedStyle(element);
  return minWidth.endsWith('em')
    ? Rem.toPx(minWidth)
    : minWidth.endsWith('px')
      ? Number.parseFloat(minWidth)
      : 0;
}

function hasRelativeWidth(child: Control): boolean {
  const width = shrinking.getOrigWidth(child);
  return !!width && shrinking.isRelativeWidth(width);
}

export default ContentSizes;
