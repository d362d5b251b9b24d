/**
 * The styles of an item that has no element around it belong on its own root, which its own renderer
 * writes: they are added after each of its renderings.
 */
import type { Control } from '../../ui/core/Control.ts';
import { FlexItemData } from '../FlexItemData.ts';

const followed = new WeakSet<Control>();

const delegate = {
  onAfterRendering(this: Control): void {
    const layoutData = this.getLayoutData();
    const root = this.getDomRef();
    const box = this.getParent() as { getRenderType?(): string } | null;
    if (root && layoutData instanceof FlexItemData && box?.getRenderType?.() === 'Bare') {
      layoutData.setFlexItemStyles({
        style: (name, value) => root.style.setProperty(name, String(value)),
      });
    }
  },
};

const BareItemStyles = {
  follow(item: Control): void {
    if (item.getLayoutData() && !followed.has(item)) {
      followed.add(item);
      item.addDelegate(delegate, false, item);
    }
  },
};

export default BareItemStyles;
