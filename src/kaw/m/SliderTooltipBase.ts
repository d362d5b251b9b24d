import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import type { Slider } from './Slider.ts';
import SliderTooltipBaseRenderer from './SliderTooltipBaseRenderer.ts';

/** Shows the value of one handle of a slider, and follows it without being rendered again. */
export class SliderTooltipBase extends Control {
  static {
    declareClass(this, 'kaw.m.SliderTooltipBase', {
      metadata: { library: 'kaw.m' },
      renderer: SliderTooltipBaseRenderer,
    });
  }

  constructor(...args: Arguments<SliderTooltipBase>) {
    super(...args);
  }

  declare fValue: number | undefined;

  /** For subclasses to give: the text that stands for a value on the slider's handles. */
  getLabel?(value: string | number, slider: Slider): string;

  getValue(): number {
    return this.fValue ?? 0;
  }

  setValue(value: number): this {
    this.fValue = value;
    this.sliderValueChanged(value);
    return this;
  }

  /** Subclasses update their element here. */
  sliderValueChanged(_value: number): void {}
}
export default SliderTooltipBase;
