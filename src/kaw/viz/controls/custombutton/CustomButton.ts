/*
 * Puts a pressable icon into the element of the control and turns its clicks into events for the
 * host. The configuration decides at construction whether there is a button and what its first
 * title is; icon and title can be set later by chained calls.
 */
import GlobalConfig from '../common/config/GlobalConfig.ts';
import CSSConst from '../common/constants/CSSConst.ts';
import type { UIConfig } from '../common/records.ts';
import className from '../common/utils/className.ts';
import createPart from '../common/utils/createPart.ts';
import pressable from '../common/utils/pressable.ts';
import VizControlBase from '../common/VizControlBase.ts';
import CustomButtonEvent from './CustomButtonEvent.ts';

/** A button of one icon in the header of a chart's frame. */
export class CustomButton extends VizControlBase {
  static {
    className(this, 'kaw.viz.controls.custombutton.CustomButton');
  }

  private readonly _icon$ = createPart('', 'span');

  constructor(element: HTMLElement | JQuery<HTMLElement>, uiConfig?: UIConfig) {
    super(
      element,
      uiConfig ?? GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_CUSTOMBUTTON),
    );
    const { visible, title } = this._uiConfig;
    // The icon element still exists then, but outside the document, so setIcon and setTitle can be
    // called without showing anything.
    if (visible === false) {
      return;
    }
    const button$ = pressable(createPart(`${CSSConst.CUSTOMBUTTON_PREFIX}button`))
      .append(this._icon$)
      .on('click', () => {
        // Measured at the click, so the event carries the place where the button is then, relative
        // to the document.
        const { left = 0, top = 0 } = button$.offset() ?? {};
        const { CLICK_CUSTOM_BUTTON } = CustomButtonEvent;
        this._dispatchEvent(new CustomButtonEvent(CLICK_CUSTOM_BUTTON, this, { left, top }));
      })
      .appendTo(this._dom$);
    if (title) {
      this.setTitle(title);
    }
  }

  setIcon(classes?: string): this {
    // Undefined leaves the icon alone, while an empty string removes its classes.
    if (classes !== undefined) {
      this._icon$.attr('class', classes);
    }
    return this;
  }

  setTitle(text?: string): this {
    if (text !== undefined) {
      // The parent is the button, which gets the title as its label because the icon has no text.
      this._icon$.attr('title', text).parent().attr('aria-label', text);
    }
    return this;
  }
}
export default CustomButton;
