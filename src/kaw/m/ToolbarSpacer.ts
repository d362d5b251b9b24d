/*
 * Defines a toolbar gap that has a single property, its width, and leaves the markup to its
 * renderer. It accepts layout data except the kind made for toolbars.
 */
import Log from '../base/Log.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import type { LayoutData } from '../ui/core/LayoutData.ts';
import { ToolbarLayoutData } from './ToolbarLayoutData.ts';
import ToolbarSpacerRenderer from './ToolbarSpacerRenderer.ts';

/** A gap in a toolbar. Without a width it takes all the room that is left. */
export class ToolbarSpacer extends Control {
  static {
    declareClass(this, 'kaw.m.ToolbarSpacer', {
      metadata: {
        library: 'kaw.m',
        properties: {
          width: { type: 'kaw.ui.core.CSSSize', group: 'Appearance', defaultValue: '' },
        },
      },
      renderer: ToolbarSpacerRenderer,
    });
  }

  constructor(...args: Arguments<ToolbarSpacer>) {
    super(...args);
  }

  override setLayoutData(layoutData: LayoutData | null | undefined): this {
    // A `ToolbarLayoutData` is logged and dropped before it reaches the base class, so layout data
    // set earlier stays. Null, undefined and other kinds of layout data fail this test and are
    // passed on.
    if (layoutData instanceof ToolbarLayoutData) {
      Log.warning(
        'kaw.m.ToolbarLayoutData should not be set in the layoutData aggregation of kaw.m.ToolbarSpacer',
      );
      return this;
    }
    return super.setLayoutData(layoutData);
  }
}

export default ToolbarSpacer;
