/*
 * Brings the handles, tooltips, progress bar and ARIA attributes of a slider in line with its
 * current range. Each update sorts and clamps the two ends, settles which handle has the lower
 * one, and then draws handles, tooltips and bar in that order. The tooltip texts are kept for the
 * announcement, which runs later on a timer and reads the range afresh. The slider's parts must be
 * rendered before an update, and destroy has to be called to stop a pending announcement.
 */
import getText from '../../../../m/shared/getText.ts';
import type { VizRangeSlider } from '../VizRangeSlider.ts';
import SliderMeasures from './SliderMeasures.ts';

const ARIA_DELAY = 100;
const OVERLAP = 'kawMSliderHandleOverlap';

/**
 * Writes the range of a rendered range slider into its parts. The left tooltip and label always tell
 * the lower end, so they change handles when the start passes the end.
 */
export class RangeDisplay {
  private readonly _slider: VizRangeSlider;
  /** Of the lower and of the higher end. */
  private _texts = ['', ''];
  private _isSwapped = false;
  private _ariaTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(slider: VizRangeSlider) {
    this._slider = slider;
  }

  /** From a handle to its tooltip and label, and back. */
  partnerOf(index: number): number {
    // Swapping 0 and 1 undoes itself, so one formula serves both directions.
    return this._isSwapped ? 1 - index : index;
  }

  update(): void {
    const [start, end] = this._slider.getRange();
    // The handles may have crossed: a range of [80, 20] gives low 20 and high 80.
    const low = Math.max(Math.min(start, end), this._slider.getMin());
    const high = Math.min(Math.max(start, end), this._slider.getMax());

    // Equal ends don't tell which handle is the lower one, so the former assignment stays while
    // the handles meet.
    if (start !== end) {
      this._isSwapped = start > end;
    }
    this._drawHandles();
    this._fillTooltips(low, high);
    this._drawRange(low, high);

    // a screen reader is told where a handle comes to rest, not of each step on the way
    clearTimeout(this._ariaTimer);
    // Each update restarts the wait, so of several within 100 ms of each other only the last is
    // announced.
    this._ariaTimer = setTimeout(() => this._announce(), ARIA_DELAY);
  }

  destroy(): void {
    clearTimeout(this._ariaTimer);
  }

  private _drawHandles(): void {
    const slider = this._slider;
    const range = slider.getRange();
    const input = slider.getDomRef('input');

    input?.setAttribute('value', String(slider.getValue()));
    slider._getHandles().forEach((handle, index) => {
      const field = slider._getInputFields()[this.partnerOf(index)];

      // The handle itself names, in data-range-val, the attribute of the input that takes its
      // value.
      input?.setAttribute(handle.getAttribute('data-range-val')!, String(range[index]));
      handle.style[slider._getStartSide()] = `${slider._getPercentOfValue(range[index])}%`;
      handle.classList.toggle(OVERLAP, range[0] === range[1]);
      if (slider.getShowHandleTooltip()) {
        handle.title = String(range[index]);
      }
      if (field) {
        handle.setAttribute('aria-controls', field.getId());
      }
    });
  }

  private _fillTooltips(low: number, high: number): void {
    const slider = this._slider;
    // an empty range at an end of the chart would name nothing
    const [from, to] = [low === 100 && high === 100 ? 99 : low, low === 0 && high === 0 ? 1 : high];
    const frame = slider._parentFrame;

    // Without a frame, or without content from it, the number itself is the text.
    this._texts = [
      frame?._getTooltipContent(from, to, 'start') ?? String(from),
      frame?._getTooltipContent(from, to, 'end') ?? String(to),
    ];
    const longest = Math.max(...this._texts.map(({ length }) => length));

    // Both tooltips get the room of the longer text: 10 characters count as 80 pixels. This must
    // be set before the styles are recalculated and _drawRange reads the measures.
    slider._textWidth = longest * SliderMeasures.CHARACTER_WIDTH_PX;
    this._texts.forEach((text, index) => {
      slider._showTooltip(index, text);
    });
    slider._recalculateStyles();
  }

  private _drawRange(low: number, high: number): void {
    const slider = this._slider;
    const [from, to] = [low, high].map((value) => slider._getPercentOfValue(value));
    const startSide = slider._getStartSide();
    const endSide = startSide === 'left' ? 'right' : 'left';
    const [before, after] = SliderMeasures.placeTooltips(from, to, slider._measures);
    const place = (part: string, percents: Record<string, number>) => {
      for (const [name, percent] of Object.entries(percents)) {
        slider.getDomRef(part)?.style.setProperty(name, `${percent}%`);
      }
    };

    // These are insets from both sides: a range from 20% to 70% leaves 20 before the bar and 30
    // after it, and centres the label at 45.
    place('progress', { [startSide]: from, [endSide]: 100 - to });
    place('leftMock', { [endSide]: 100 - from });
    place('rightMock', { [startSide]: to });
    place('label', { [startSide]: (from + to) / 2 });
    // Four halves are the full width of two tooltips side by side.
    place('TooltipsContainer', {
      [startSide]: before,
      [endSide]: after,
      'min-width': 4 * slider._measures.tooltipHalf,
    });
    slider.getDomRef('label')?.replaceChildren(`${Math.round(to - from)}%`);
  }

  private _announce(): void {
    const slider = this._slider;
    const range = slider.getRange();
    // The ends may be crossed, hence the absolute difference.
    const width = Number(slider.toFixed(Math.abs(range[1] - range[0])));
    const suffix = slider.getShowPercentageLabel() ? `. Range Width is ${width}%` : ' ';
    const texts = slider.getShowStartEndLabel() ? this._texts : ['', ''];
    const labels = slider.getAggregation('_handlesLabels') ?? [];
    const bar = slider.getDomRef('progress');
    const whole = slider.getShowStartEndLabel()
      ? getText('RANGE_SLIDER_RANGE_ANNOUNCEMENT', ...texts)
      : '';

    slider._getHandles().forEach((handle, index) => {
      const own = this.partnerOf(index);
      const labelIds = [...slider.getAriaLabelledBy(), labels[own].getId()];

      handle.setAttribute('aria-labelledby', labelIds.join(' '));
      // The value goes by handle, but label and text go by the end it stands for: at [80, 20] the
      // first handle has the value 80 and the text of the higher end.
      handle.setAttribute('aria-valuenow', String(range[index]));
      handle.setAttribute('aria-valuetext', texts[own] + suffix);
    });
    bar?.setAttribute('aria-valuenow', range.join('-'));
    bar?.setAttribute('aria-valuetext', whole + suffix);
  }
}

export default RangeDisplay;
