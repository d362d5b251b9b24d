import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { Control } from '../ui/core/Control.ts';
import RenderState from '../ui/core/rendering/RenderState.ts';
import opensKeyboard from '../ui/dom/opensKeyboard.ts';
import { Popover } from './Popover.ts';
import PopoverRenderer from './PopoverRenderer.ts';

/** The overflow area of a toolbar. It shows controls that stay children of the toolbar. */
export class OverflowToolbarAssociativePopover extends Popover {
  static {
    declareClass(this, 'kaw.m.OverflowToolbarAssociativePopover', {
      metadata: { library: 'kaw.m' },
      renderer: PopoverRenderer,
    });
  }

  constructor(...args: Arguments<OverflowToolbarAssociativePopover>) {
    super(...args);
  }

  declare _shown: Control[];

  override init(): void {
    super.init();
    this._shown = [];
    this.setShowHeader(false).setShowArrow(false).setHorizontalScrolling(false);
    this.setPlacement('VerticalPreferredBottom').addStyleClass('kawMOTAPopover');
  }

  /** The elements of those that leave go at once, since the toolbar is about to write them again. */
  setAssociatedContent(controls: Control[]): this {
    const { _shown: former } = this;
    if (controls.length === former.length && controls.every((each, at) => each === former[at])) {
      // a rendering would close what they have opened
      return this;
    }
    for (const control of former.filter((each) => !controls.includes(each))) {
      const element = control.getDomRef();
      if (element && this.getDomRef()?.contains(element)) {
        element.remove();
        RenderState.leaveOut(control);
      }
    }
    this._shown = controls;
    this.invalidate();
    return this;
  }

  override _getAllContent(): Control[] {
    return this._shown.filter((control) => !control.isDestroyed());
  }

  /** The keyboard of a phone would cover the other controls before the user has chosen one. */
  override _getInitialFocusDomRef(): HTMLElement | null {
    const first = super._getInitialFocusDomRef();
    return opensKeyboard(first) ? this.getDomRef() : first;
  }
}

export default OverflowToolbarAssociativePopover;
