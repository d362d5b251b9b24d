/*
 * Shows a slider's value as a text that a mapping function makes of it. Rendering pulls the value
 * from the parent slider through getStringValue, while sliderValueChanged is handed the new value
 * and updates the page directly. Both ways use the same conversion, so the text stays alike.
 */
import '../library.ts';
import { RangeSlider } from '../../../../m/RangeSlider.ts';
import { Slider } from '../../../../m/Slider.ts';
import { SliderTooltipBase } from '../../../../m/SliderTooltipBase.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import StringSliderTooltipRenderer from './StringSliderTooltipRenderer.ts';

/** The tooltip of a slider's handle that shows a text in place of the number. */
export class StringSliderTooltip extends SliderTooltipBase {
  static {
    declareClass(this, 'kaw.suite.ui.commons.util.StringSliderTooltip', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          /** From the slider's value to the text. */
          mapFunction: { type: 'any' },
          /** Shows the upper end of a range. */
          fetchValue2: { type: 'boolean', defaultValue: false },
        },
      },
      renderer: StringSliderTooltipRenderer,
    });
  }

  constructor(...args: Arguments<StringSliderTooltip>) {
    super(...args);
  }

  /**
   * Null where the parent is no slider; the renderer then writes nothing.
   */
  getStringValue(): string | null {
    const slider = this.getParent();
    if (slider instanceof RangeSlider && this.getFetchValue2()) {
      return this._toText(slider.getValue2());
    }
    return slider instanceof Slider ? this._toText(slider.getValue()) : null;
  }

  /**
   * Nothing happens before the first rendering. The text goes in as a text node, so markup in it
   * is not interpreted.
   */
  override sliderValueChanged(value: number): void {
    this.getDomRef()?.replaceChildren(this._toText(value));
  }

  _toText(value: number): string {
    // Without a function the number itself is shown, 5 as "5".
    return String((this.getMapFunction() ?? String)(value));
  }
}

export default StringSliderTooltip;
