import Log from '../../../base/Log.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import type { EventDelegate } from '../../../ui/core/Element.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import Keys from '../../../ui/events/KeyCodeTable.ts';
import NumberUtils from '../../framework/common/util/NumberUtils.ts';
import VizRangeSliderRenderer from './VizRangeSliderRenderer.ts';
import { VizSliderBasic } from './VizSliderBasic.ts';
import { RangeDisplay } from './vizSlider/RangeDisplay.ts';

/** The chart under a range slider, which knows what its positions stand for. */
export interface ParentFrame {
  _getTooltipContent(low: number, high: number, side: 'start' | 'end'): string;
}

/** In place of a handle's index: the bar between them, which moves both. */
const BOTH = -1;
const LEAST_DISTANCE = 1;
/** A page key, or an arrow key with a modifier, moves by this share of the way. */
const LONG_STEPS = 10;
const SIDEWAYS: unknown[] = [Keys.ARROW_LEFT, Keys.ARROW_RIGHT];

/** A slider with two handles over a chart's plot, which shades what lies outside its range. */
export class VizRangeSlider extends VizSliderBasic {
  static {
    declareClass(this, 'kaw.viz.zt5.controls.VizRangeSlider', {
      metadata: {
        library: 'kaw.viz',
        properties: {
          /** The start may lie above the end. */
          range: { type: 'float[]', group: 'Data', defaultValue: [0, 100] },
          showStartEndLabel: { type: 'boolean', defaultValue: true },
          showPercentageLabel: { type: 'boolean', defaultValue: true },
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: '100%' },
          left: { type: 'kaw.ui.core.CSSSize', defaultValue: '0px' },
          top: { type: 'kaw.ui.core.CSSSize', defaultValue: '0px' },
        },
      },
      renderer: VizRangeSliderRenderer,
    });
  }

  declare _display: RangeDisplay;
  declare _parentFrame: ParentFrame | undefined;

  constructor(...args: Arguments<VizRangeSlider>) {
    super(...args);
  }

  override init(): void {
    super.init();
    this._display = new RangeDisplay(this);
  }

  override exit(): void {
    super.exit();
    this._display.destroy();
    this._parentFrame = undefined;
  }

  setParentFrame(frame: ParentFrame): this {
    this._parentFrame = frame;
    return this;
  }

  /** The axis of a chart runs from the left in every language. */
  override _getStartSide(): 'left' | 'right' {
    return this._parentFrame ? 'left' : super._getStartSide();
  }

  // values

  /** Until the first rendering the ends are taken as they are. */
  setRange(ends: readonly number[] | null | undefined): this {
    const range = (ends ?? [this.getMin(), this.getMax()]).map((end) =>
      this._adjustRangeValue(end),
    );

    if (range.length === 2 && range.every(Number.isFinite)) {
      this.setProperty('range', range, true).setProperty('value', range[0], true);
      this._showValues();
    }
    return this;
  }

  /** The value is the start of the range. */
  override setValue(value: number): this {
    return this._updateHandle(0, value);
  }

  _updateHandle(index: number, value: number): this {
    return this.setRange(this.getRange().with(index, value));
  }

  _adjustRangeValue(value: number): number {
    return this._takesAnyValue ? value : this._withinLimits(this._onStep(value));
  }

  /** Moves a handle up to the other one, or both up to a limit, from where they were. */
  _moveFrom(from: readonly number[], index: number, distance: number): void {
    if (index === BOTH) {
      const room = [this.getMin() - Math.min(...from), this.getMax() - Math.max(...from)];
      this.setRange(from.map((end) => end + NumberUtils.valueInRange(distance, room)));
      return;
    }
    const other = from[1 - index];
    // never less than a step, or snapping would put both on one spot
    const gap = Math.ceil(LEAST_DISTANCE / this._getStep()) * this._getStep();
    const isLower = from[index] === other ? index === 0 : from[index] < other;
    const wanted = from[index] + distance;

    this.setRange(
      from.with(index, isLower ? Math.min(wanted, other - gap) : Math.max(wanted, other + gap)),
    );
  }

  override _getValues(): number[] {
    return this.getRange();
  }

  override _getEventParameters(): { value: number; range: number[] } {
    return { value: this.getValue(), range: [...this.getRange()] };
  }

  // handles and tooltips

  override _getHandleIds(): string[] {
    return [this.getId('handle1'), this.getId('handle2')];
  }

  _getHandles(): HTMLElement[] {
    return this._getHandleIds().flatMap((id) => document.getElementById(id) ?? []);
  }

  override _getHandleLabelKeys(): string[] {
    return ['RANGE_SLIDER_LEFT_HANDLE', 'RANGE_SLIDER_RIGHT_HANDLE', 'RANGE_SLIDER_RANGE_HANDLE'];
  }

  override _getTooltipNames(): string[] {
    return ['LeftTooltip', 'RightTooltip'];
  }

  override _readTyped(text: string): number {
    return text.trim() ? Number(text) : Number.NaN;
  }

  /** A typed value may pass the other end. The focus goes along to the field that shows it then. */
  override _takeTyped(tooltip: number, value: number): void {
    const index = this._display.partnerOf(tooltip);

    this._updateHandle(index, value);
    if (this._display.partnerOf(index) !== tooltip) {
      this._getInputFields()[1 - tooltip].focus();
    }
    this._fireChangeAndLiveChange();
  }

  override _stepTooltip(tooltip: number, count: number): void {
    this._moveFrom(this.getRange(), this._display.partnerOf(tooltip), count * this._getStep());
    this._fireChangeAndLiveChange();
  }

  // pointer and keys

  override _getInputDelegate(): EventDelegate {
    return {};
  }

  /** A handle or the bar is dragged; a press beside them fetches the closer handle. */
  override ontouchstart(event: ControlEvent): void {
    const pressedAt = this._press.accept(event);
    if (pressedAt === undefined) {
      return;
    }
    this._recalculateStyles();
    const before = this.getRange();
    const pressed = this._getValueAt(pressedAt);
    const handles = this._getHandles();
    const isOnBar = event.target === this.getDomRef('progress');
    const isOnPart = isOnBar || handles.includes(event.target);
    // by the place, since handles that are close cover each other
    const index = isOnBar ? BOTH : closerOf(before, pressed);
    const origin = isOnPart ? pressed : before[index];
    const isOnOneSpot = before[0] === before[1];
    const move = (clientX: number) => {
      const distance = this._getValueAt(clientX) - origin;
      // between handles on one spot, the direction chooses
      this._moveFrom(before, isOnOneSpot ? Number(distance > 0) : index, distance);
    };
    const end = () => String(before) !== String(this.getRange()) && this._fireChangeAndLiveChange();

    this._press.follow(event, handles[index] ?? event.target, { move, end });
    if (!isOnPart) {
      move(pressedAt);
    }
  }

  override _stepByKey(event: ControlEvent, count: number): void {
    this._moveByKey(event, count * this._getStep());
  }

  override onkawincreasemodifiers(event: ControlEvent): void {
    this._leapByKey(event, 1);
  }

  override onkawdecreasemodifiers(event: ControlEvent): void {
    this._leapByKey(event, -1);
  }

  override onkawpageup(event: ControlEvent): void {
    this._leapByKey(event, 1);
  }

  override onkawpagedown(event: ControlEvent): void {
    this._leapByKey(event, -1);
  }

  override onkawhome(event: ControlEvent): void {
    this._moveByKey(event, this.getMin() - this.getMax());
  }

  override onkawend(event: ControlEvent): void {
    this._moveByKey(event, this.getMax() - this.getMin());
  }

  _leapByKey(event: ControlEvent, sign: number): void {
    const longStep = Math.max((this.getMax() - this.getMin()) / LONG_STEPS, this._getStep());
    if (!event.altKey && this._moveByKey(event, sign * longStep)) {
      event.stopPropagation();
    }
  }

  /** Answers whether the key was the slider's: those in a tooltip's field are not. */
  _moveByKey(event: ControlEvent, distance: number): boolean {
    const isOwn = event.srcControl === this && this.getEnabled();
    // the names of these keys' events follow the direction of writing
    const isReversed =
      SIDEWAYS.includes(event.which) && this._getStartSide() !== super._getStartSide();

    if (isOwn) {
      event.setMarked();
      event.preventDefault();
      this._moveFrom(
        this.getRange(),
        this._getHandles().indexOf(event.target),
        isReversed ? -distance : distance,
      );
      this._fireChangeAndLiveChange();
    }
    return isOwn;
  }

  // rendering

  override _settleValues(): void {
    const [range, min, max] = [this.getRange(), this.getMin(), this.getMax()];

    if (range.some((end) => end < min || end > max)) {
      const text = `Warning: Property wrong range: [${range}] not in the range: [${min},${max}]`;
      Log.warning(text, String(this));
    }
    this.setRange(range);
  }

  override _showValues(): void {
    if (this.getDomRef()) {
      this._display.update();
    }
  }
}

export default VizRangeSlider;

/** Of handles on one spot, the one on the side of the value. */
function closerOf([start, end]: readonly number[], value: number): number {
  const isAboveMiddle = value > (start + end) / 2;
  return Number(start > end ? !isAboveMiddle : isAboveMiddle);
}
