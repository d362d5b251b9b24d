import Localization from '../../base/i18n/Localization.ts';
import decimals from '../../m/shared/decimals.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Control } from '../core/Control.ts';
import ResizeHandler from '../core/ResizeHandler.ts';
import RangeSliderRenderer from './RangeSliderRenderer.ts';
import { RangeSliderInput } from './rangeSlider/RangeSliderInput.ts';
import './library.ts';

/** Picks a range of numbers with two grips, of which the first never passes the second. */
export class RangeSlider extends Control {
  static {
    declareClass(this, 'kaw.ui.commons.RangeSlider', {
      metadata: {
        library: 'kaw.ui.commons',
        properties: {
          width: { type: 'kaw.ui.core.CSSSize', group: 'Appearance' },
          enabled: { type: 'boolean', defaultValue: true },
          editable: { type: 'boolean', defaultValue: true },
          vertical: { type: 'boolean', group: 'Appearance', defaultValue: false },
          min: { type: 'float', group: 'Data', defaultValue: 0 },
          max: { type: 'float', group: 'Data', defaultValue: 100 },
          value: { type: 'float', group: 'Data', defaultValue: 0 },
          value2: { type: 'float', group: 'Data', defaultValue: 100 },
          /** What a key moves by, and to whose multiples grips go. */
          smallStepWidth: { type: 'float', defaultValue: 1 },
          /** The parts into which ticks cut the rail. */
          totalUnits: { type: 'int', group: 'Appearance', defaultValue: 0 },
          /** Whether the ticks have texts. */
          stepLabels: { type: 'boolean', group: 'Appearance', defaultValue: false },
          /** The texts of the ticks, in place of their numbers. */
          labels: { type: 'string[]', group: 'Appearance', defaultValue: [] },
          /** Whether bubbles above the grips tell where they are, in sliders that have such. */
          showBubbles: { type: 'boolean', group: 'Appearance', defaultValue: false },
          /** A pinned grip is marked, and is below the other one where both meet. */
          pinGrip: { type: 'boolean', defaultValue: false },
          pinGrip2: { type: 'boolean', defaultValue: false },
        },
        associations: {
          ariaDescribedBy: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'ariaDescribedBy',
          },
        },
        events: {
          change: { parameters: { value: { type: 'any' }, value2: { type: 'any' } } },
          liveChange: { parameters: { value: { type: 'any' }, value2: { type: 'any' } } },
        },
      },
      renderer: RangeSliderRenderer,
    });
  }

  constructor(...args: Arguments<RangeSlider>) {
    super(...args);
  }

  /** The elements of the grips, while the slider is rendered. */
  declare oGrip: HTMLElement | null;
  declare oGrip2: HTMLElement | null;
  /** The grip that was moved last. */
  declare oMovingGrip: HTMLElement | null;
  declare _input: RangeSliderInput;
  declare _resizeId: string | undefined;

  override init(): void {
    this._input = new RangeSliderInput(this);
    this.addDelegate(this._input.delegate);
  }

  override exit(): void {
    this._input.destroy();
    ResizeHandler.deregister(this._resizeId);
  }

  override onAfterRendering(): void {
    ResizeHandler.deregister(this._resizeId);
    const isSecond = !!this.oMovingGrip && this.oMovingGrip === this.oGrip2;
    this.oGrip = this.getDomRef('grip');
    this.oGrip2 = this.getDomRef('grip2');
    this.oMovingGrip = isSecond ? this.oGrip2 : this.oGrip;
    if (this.oGrip) {
      this._resizeId = ResizeHandler.register(this, () => this._fit());
      this._fit();
    }
  }

  private _fit(): void {
    this._placeGrips();
    this._fitTexts();
  }

  /** Where there is no room for all texts, only those at the ends show. */
  private _fitTexts(): void {
    const root = this.getDomRef();
    const texts = [...(root?.querySelectorAll<HTMLElement>('.kawUiSliText') ?? [])];
    const boxes = texts.map((text) => text.getBoundingClientRect());
    const isCrowded = boxes.slice(1).some((box, index) => areClose(box, boxes[index]));
    for (const text of texts.slice(1, -1)) {
      text.style.visibility = isCrowded ? 'hidden' : '';
    }
  }

  // what subclasses follow

  /** Moves a grip to a value, which is at so many pixels from the left. */
  changeGrip(value: number, left: number, grip: HTMLElement): void {
    this.setProperty(grip === this.oGrip ? 'value' : 'value2', value, true);
    grip.style.left = `${left}px`;
    this._placeHighlight();
  }

  fireLiveChangeForGrip(_grip: HTMLElement, value: number, former: number): void {
    if (value !== former) {
      this.fireLiveChange(this._getEventParameters());
    }
  }

  /** Tells assistive technology where the grip that has just moved is. */
  setAriaState(): void {
    const value = this.oMovingGrip === this.oGrip2 ? this.getValue2() : this.getValue();
    this._writeAriaState(String(value));
  }

  /** A grip is also a limit of the other one. */
  _writeAriaState(text: string): void {
    const isFirst = this.oMovingGrip === this.oGrip;
    const value = isFirst ? this.getValue() : this.getValue2();
    this.oMovingGrip?.setAttribute('aria-valuetext', text);
    this.oMovingGrip?.setAttribute('aria-valuenow', String(value));
    if (isFirst) {
      this.oGrip2?.setAttribute('aria-valuemin', text);
    } else {
      this.oGrip?.setAttribute('aria-valuemax', text);
    }
  }

  _getEventParameters(): { value: unknown; value2: unknown } {
    return { value: this.getValue(), value2: this.getValue2() };
  }

  // moving

  _canMove(): boolean {
    return this.getEnabled() && this.getEditable();
  }

  /** A move of the user's, to the nearest step that the other grip leaves free. */
  _moveGrip(grip: HTMLElement, wanted: number): void {
    const isFirst = grip === this.oGrip;
    const former = isFirst ? this.getValue() : this.getValue2();
    const [lowest, highest] = isFirst
      ? [this.getMin(), this.getValue2()]
      : [this.getValue(), this.getMax()];
    const value = Math.max(lowest, Math.min(this._snap(wanted), highest));
    this.oMovingGrip = grip;
    if (value !== former) {
      this.changeGrip(value, this._getLeft(value), grip);
      this.setAriaState();
      this.fireLiveChangeForGrip(grip, value, former);
    }
  }

  private _snap(value: number): number {
    const [min, step] = [this.getMin(), this.getSmallStepWidth()];
    const onStep = min + Math.round((value - min) / step) * step;
    return step > 0 ? decimals.round(onStep, decimals.countOf(step, min)) : value;
  }

  // places

  /** In pixels from the left end of the rail, also from right to left. */
  _getLeft(value: number): number {
    const range = this.getMax() - this.getMin();
    const share = range > 0 ? (value - this.getMin()) / range : 0;
    const width = this.getDomRef('bar')?.offsetWidth ?? 0;
    return Math.round((Localization.getRTL() ? 1 - share : share) * width);
  }

  _placeGrips(): void {
    const { oGrip, oGrip2 } = this;
    if (oGrip && oGrip2) {
      oGrip.style.left = `${this._getLeft(this.getValue())}px`;
      oGrip2.style.left = `${this._getLeft(this.getValue2())}px`;
      this._placeHighlight();
    }
  }

  private _placeHighlight(): void {
    const highlight = this.getDomRef('hili');
    const ends = [this._getLeft(this.getValue()), this._getLeft(this.getValue2())];
    if (highlight) {
      highlight.style.left = `${Math.min(...ends)}px`;
      highlight.style.width = `${Math.abs(ends[1] - ends[0])}px`;
    }
  }

  override getFocusDomRef(): HTMLElement | null {
    return this.getDomRef('grip');
  }
}
export default RangeSlider;

/** In a page that has sizes. */
function areClose(a: DOMRect, b: DOMRect): boolean {
  const gap = 4;
  return (
    a.width > 0 &&
    a.left < b.right + gap &&
    b.left < a.right + gap &&
    a.top < b.bottom + gap &&
    b.top < a.bottom + gap
  );
}
