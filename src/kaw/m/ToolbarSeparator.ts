/*
 * Defines a separator whose markup comes from its renderer and which may move into the overflow
 * area of a toolbar. Its overflow configuration lets it go there and changes its look by one style
 * class for the time of the stay.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import type { OverflowToolbarConfig } from './overflowToolbar/configs.ts';
import ToolbarSeparatorRenderer from './ToolbarSeparatorRenderer.ts';
import './library.ts';

/** A line between the controls of a toolbar. In the overflow area it lies across. */
export class ToolbarSeparator extends Control {
  static readonly CLASSNAME_OVERFLOW_TOOLBAR = 'kawMTBSeparatorOverflowToolbar';

  static {
    declareClass(this, 'kaw.m.ToolbarSeparator', {
      metadata: { library: 'kaw.m', interfaces: ['kaw.m.IOverflowToolbarContent'] },
      renderer: ToolbarSeparatorRenderer,
    });
  }

  constructor(...args: Arguments<ToolbarSeparator>) {
    super(...args);
  }

  getOverflowToolbarConfig(): OverflowToolbarConfig {
    const name = ToolbarSeparator.CLASSNAME_OVERFLOW_TOOLBAR;
    return {
      canOverflow: true,
      // The two callbacks mirror each other: the class added on the way in must be the one removed
      // on the way out, hence the shared constant.
      onBeforeEnterOverflow: (control) => control.addStyleClass(name),
      onAfterExitOverflow: (control) => control.removeStyleClass(name),
    };
  }
}

export default ToolbarSeparator;
