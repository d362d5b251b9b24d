/*
 * Fits the tick marks to the slider's width shortly after each rendering and again at each resize.
 * Calling watch first drops the former timer and resize registration, so repeated renderings don't
 * pile them up; destroy does the same at the end.
 */
import type { Slider } from '../../../../m/Slider.ts';
import TICKMARKS from '../../../../m/slider/tickmarks.ts';
import ResizeHandler from '../../../../ui/core/ResizeHandler.ts';

/** Hides the tick marks and labels of a slider that have no room at its present width. */
export class SliderTickmarks {
  private readonly _slider: Slider;
  private _timer: ReturnType<typeof setTimeout> | undefined;
  private _resizeId: string | undefined;

  constructor(slider: Slider) {
    this._slider = slider;
  }

  /** After each rendering. */
  watch(): void {
    this.destroy();
    if (this._slider.getEnableTickmarks()) {
      this._timer = setTimeout(() => {
        this._resizeId = ResizeHandler.register(this._slider, () => this._fit());
        this._fit();
      }, 0);
    }
  }

  destroy(): void {
    clearTimeout(this._timer);
    ResizeHandler.deregister(this._resizeId);
    this._resizeId = undefined;
  }

  private _fit(): void {
    const slider = this._slider;
    const scale = slider._getUsedScale();
    const strip = slider.getDomRef()?.querySelector<HTMLElement>('.kawMSliderTickmarks');
    const width = strip?.offsetWidth;
    // A strip without width, such as one that isn't displayed, keeps its marks as they are.
    if (!scale || !strip || !width) {
      return;
    }
    const { SMALL, WITH_LABEL } = TICKMARKS.MIN_SIZE;
    const ticks = strip.querySelectorAll<HTMLElement>('.kawMSliderTick');
    const labels = strip.querySelectorAll<HTMLElement>('.kawMSliderTickLabel');
    // The second label's offset in percent is the gap between labels: 25% of 400 pixels gives 100.
    // At least two labels are needed.
    const distance = (width * Number.parseFloat(labels[1].style[slider._getStartSide()])) / 100;
    const hidden = scale.getHiddenTickmarksLabels(width, labels.length, distance, WITH_LABEL);

    ticks.forEach(({ style }) => {
      // The ticks share one average width, so they show or hide together.
      style.visibility = width / ticks.length >= SMALL ? '' : 'hidden';
    });
    labels.forEach(({ style }, index) => {
      style.display = hidden[index] ? 'none' : 'inline-block';
    });
  }
}

export default SliderTickmarks;
