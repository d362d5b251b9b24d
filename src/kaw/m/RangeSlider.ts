import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import RangeSliderRenderer from './RangeSliderRenderer.ts';
import { Slider } from './Slider.ts';

/** A slider with two handles, which picks the range from `value` to `value2`. */
export class RangeSlider extends Slider {
  static {
    declareClass(this, 'kaw.m.RangeSlider', {
      metadata: {
        library: 'kaw.m',
        properties: { value2: { type: 'float', group: 'Data', defaultValue: 100 } },
      },
      renderer: RangeSliderRenderer,
    });
  }

  constructor(...args: Arguments<RangeSlider>) {
    super(...args);
  }

  /** The lower end first, whichever property holds it. */
  getRange(): number[] {
    return [this.getValue(), this.getValue2()].sort((a, b) => a - b);
  }

  setRange([first, second]: number[]): this {
    this._setValues([Math.min(first, second), Math.max(first, second)]);
    return this;
  }

  override _getValues(): number[] {
    return this.getRange();
  }

  override _setValues([lower, upper]: number[], suppressInvalidate?: boolean): void {
    this.setProperty('value', lower, suppressInvalidate);
    this.setProperty('value2', upper, suppressInvalidate);
  }

  /** Each end stays in its property, so that a move of the user's tells a model where both are. */
  override _settle(): void {
    super._settle();
    this._settleProperty('value2');
  }

  override _getHandleIds(): string[] {
    return [this.getId('handle1'), this.getId('handle2')];
  }

  override _getHandleLabelKeys(): string[] {
    return ['RANGE_SLIDER_LOWER_HANDLE', 'RANGE_SLIDER_UPPER_HANDLE'];
  }

  override _getEventParameters(): { value: number; range: number[] } {
    return { value: this.getValue(), range: this.getRange() };
  }
}
export default RangeSlider;
