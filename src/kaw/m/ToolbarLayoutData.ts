import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Element } from '../ui/core/Element.ts';
import { LayoutData } from '../ui/core/LayoutData.ts';
import './library.ts';

/** Whether a control may shrink in its toolbar, and how far. */
export class ToolbarLayoutData extends LayoutData {
  static {
    declareClass(this, 'kaw.m.ToolbarLayoutData', {
      metadata: {
        library: 'kaw.m',
        properties: {
          shrinkable: { type: 'boolean', group: 'Behavior', defaultValue: false },
          minWidth: { type: 'kaw.ui.core.CSSSize', group: 'Dimension', defaultValue: null },
          maxWidth: { type: 'kaw.ui.core.CSSSize', group: 'Dimension', defaultValue: null },
        },
      },
    });
  }

  constructor(...args: Arguments<ToolbarLayoutData>) {
    super(...args);
  }

  /** The style of the control's root element; an empty record while there is none. */
  getParentStyle(): { minWidth?: string; maxWidth?: string } {
    const control = this.getParent();
    return (control instanceof Element && control.getDomRef()?.style) || {};
  }

  applyProperties(): this {
    const style = this.getParentStyle();
    style.minWidth = this.getMinWidth() ?? '';
    style.maxWidth = this.getMaxWidth() ?? '';
    return this;
  }
}

export default ToolbarLayoutData;
