/*
 * Keeps a slider's value and its picture in step without rendering again. Presses, step keys and
 * typed text all end in setValue, which snaps to the step, holds to the limits, stores a changed
 * value and hands its text to setDomValue for the bar, handle and tooltip. Rendering prepares this
 * path: the value is settled and input fields are made before it, and the parts are measured and
 * filled after it. Tooltips are placed from the stored measures, so these are taken anew after
 * each rendering and at the start of each accepted press.
 */
import { Input } from '../../../m/Input.ts';
import { Slider } from '../../../m/Slider.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import type { EventDelegate } from '../../../ui/core/Element.ts';
import type { InvisibleText } from '../../../ui/core/InvisibleText.ts';
import Geometry from '../../../ui/dom/Geometry.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import NumberUtils from '../../framework/common/util/NumberUtils.ts';
import '../../library.ts';
import VizSliderBasicRenderer from './VizSliderBasicRenderer.ts';
import SliderMeasures, { type Measures } from './vizSlider/SliderMeasures.ts';
import { SliderPress } from './vizSlider/SliderPress.ts';
import { SliderTickmarks } from './vizSlider/SliderTickmarks.ts';

/** A slider to lay over a chart. Its tooltip follows the handle, and a move needs no rendering. */
export class VizSliderBasic extends Slider {
  static {
    declareClass(this, 'kaw.viz.zt5.controls.VizSliderBasic', {
      metadata: {
        library: 'kaw.viz',
        aggregations: {
          _inputFields: { type: 'kaw.m.Input', multiple: true, visibility: 'hidden' },
        },
      },
      renderer: VizSliderBasicRenderer,
    });
  }

  declare _press: SliderPress;
  declare _tickmarks: SliderTickmarks;
  declare _measures: Measures;
  /** Of the longest text in a tooltip, in pixels. */
  declare _textWidth: number;
  /** The first value may come before the limits and the step, so it is taken as it is. */
  declare _takesAnyValue: boolean;

  constructor(...args: Arguments<VizSliderBasic>) {
    super(...args);
  }

  override init(): void {
    super.init();
    this._press = new SliderPress(this);
    this._tickmarks = new SliderTickmarks(this);
    this._measures = SliderMeasures.UNKNOWN;
    this._textWidth = 0;
    this._takesAnyValue = true;
  }

  override exit(): void {
    super.exit();
    this._press.destroy();
    this._tickmarks.destroy();
  }

  // values

  override setValue(wanted: number, { snapValue = true } = {}): this {
    if (this._takesAnyValue) {
      this._takesAnyValue = false;
      return this.setProperty('value', wanted, true);
    }
    // A position that is not a number, as from a track of unknown width, leaves the value as it
    // was.
    if (Number.isFinite(wanted)) {
      const value = this._withinLimits(snapValue ? this._onStep(wanted) : wanted);
      if (value !== this.getValue()) {
        this.setProperty('value', value, true).setDomValue(this.toFixed(value));
      }
    }
    return this;
  }

  setDomValue(text: string): void {
    const handle = this.getDomRef('handle');
    // Before the first rendering there is nothing to update; onAfterRendering writes the stored
    // value later.
    if (!handle) {
      return;
    }
    const side = this._getStartSide();
    const percent = Math.max(this._getPercentOfValue(Number(text)), 0);
    const tooltipAt = SliderMeasures.placeTooltip(percent, this._measures);

    // The input, bar and tooltip container may each be absent, depending on what was rendered, so
    // each is optional here.
    this.getDomRef('input')?.setAttribute('value', text);
    this.getDomRef('progress')?.style.setProperty('width', `${percent}%`);
    this.getDomRef('TooltipsContainer')?.style.setProperty(side, `${tooltipAt}%`);
    handle.style[side] = `${percent}%`;
    handle.setAttribute('aria-valuenow', text);
    if (this.getShowAdvancedTooltip()) {
      this._showTooltip(0, text);
    } else if (this.getShowHandleTooltip()) {
      handle.title = text;
    }
  }

  /**
   * Steps count from the minimum, not from zero: with min 10 and step 5, 18 becomes 10 +
   * round(1.6) * 5 = 20.
   */
  _onStep(value: number): number {
    const [min, step] = [this.getMin(), this._getStep()];
    return min + Math.round((value - min) / step) * step;
  }

  /**
   * Runs after the snapping, which can overshoot: with min 0, max 10 and step 4, a wanted 10 snaps
   * to 12 and is brought back to 10. The maximum can thus be reached even when it lies on no step.
   */
  _withinLimits(value: number): number {
    return NumberUtils.valueInRange(Number(this.toFixed(value)), [this.getMin(), this.getMax()]);
  }

  /** A move of the user's that is complete in itself. */
  _commit(value: number): void {
    const before = this.getValue();
    // Compares what was stored, not what was asked for, so a step beyond a limit fires no events.
    if (this.setValue(value).getValue() !== before) {
      this._fireChangeAndLiveChange();
    }
  }

  // tooltips

  /** The suffixes of their ids. */
  _getTooltipNames(): string[] {
    return ['Tooltip'];
  }

  /** None while the tooltips are plain. */
  _getInputFields(): Input[] {
    return (this.getInputsAsTooltips() && this.getAggregation('_inputFields')) || [];
  }

  _showTooltip(index: number, text: string): void {
    const field = this._getInputFields()[index];

    if (field) {
      field.setWidth(`${this._textWidth + 2 * SliderMeasures.CHARACTER_WIDTH_PX}px`);
      // A field that already shows the text is left alone and keeps its value state.
      if (field.getValue() !== text) {
        field.setValue(text).setValueState('None');
      }
    } else {
      const tooltip = this.getDomRef(this._getTooltipNames()[index]);
      tooltip?.replaceChildren(text);
      tooltip?.style.setProperty('width', `${this._textWidth}px`);
    }
  }

  _createInputField(suffix: string, label: InvisibleText): Input {
    // The position among the tooltip names is the index that _takeTyped and _stepTooltip receive;
    // with its single tooltip, this class ignores it.
    const index = this._getTooltipNames().indexOf(suffix);
    const field = new Input(this.getId(suffix), {
      value: String(this.getMin()),
      type: 'Number',
      textAlign: 'Center',
      ariaLabelledBy: [label],
      change: () => {
        const value = this._readTyped(field.getValue());
        // Text without a number parses to NaN, which fails both comparisons, so the field turns to
        // Error and the slider keeps its value.
        const isAccepted = value >= this.getMin() && value <= this.getMax();

        field.setValueState(isAccepted ? 'None' : 'Error');
        if (isAccepted) {
          this._takeTyped(index, value);
        }
      },
    });
    const stepBy = (count: number) => (event: ControlEvent) => {
      event.preventDefault();
      this._stepTooltip(index, count);
    };

    return field.addEventDelegate({
      onkawup: stepBy(1),
      onkawdown: stepBy(-1),
      onfocusout: () => field.onChange(),
    });
  }

  _readTyped(text: string): number {
    return Number.parseFloat(text);
  }

  _takeTyped(_tooltip: number, value: number): void {
    // The second call matters when snapping leads back to the old value: at 20 with step 5, a
    // typed 21 becomes 20, setValue changes nothing, and the field would go on showing 21.
    this.setValue(value).setDomValue(this.toFixed(this.getValue()));
    this._fireChangeAndLiveChange();
  }

  _stepTooltip(_tooltip: number, count: number): void {
    this._commit(this.getValue() + count * this._getStep());
  }

  /** The tooltips are always there: no popup opens. */
  override onfocusin(): void {}

  // pointer and keys

  override _getInputDelegate(): EventDelegate {
    // Takes over just the paging, Home and End handlers; the step keys have their own methods
    // below.
    const { onkawpageup, onkawpagedown, onkawhome, onkawend } = super._getInputDelegate();
    return { onkawpageup, onkawpagedown, onkawhome, onkawend };
  }

  override ontouchstart(event: ControlEvent): void {
    const pressedAt = this._press.accept(event);
    const handle = this.getDomRef('handle');
    if (pressedAt === undefined || !handle) {
      return;
    }
    const before = this.getValue();
    const { x, width } = Geometry.boxOf(handle);
    // a handle that is taken keeps its place under the finger
    const grip = event.target === handle ? pressedAt - x - width / 2 : 0;
    const move = (clientX: number) => {
      const last = this.getValue();
      if (this.setValue(this._getValueAt(clientX - grip)).getValue() !== last) {
        this.fireLiveChange(this._getEventParameters());
      }
    };
    // Compares with the value at the press, so dragging from 20 to 40 and back fires live changes
    // but no final change.
    const end = () => this.getValue() !== before && this.fireChange(this._getEventParameters());

    // Must come before the first move, which places the tooltip from these measures.
    this._recalculateStyles();
    this._press.follow(event, handle, { move, end });
    // A press on the track jumps there at once, while one on the handle waits for movement.
    if (event.target !== handle) {
      move(pressedAt);
    }
  }

  /** Not a number while the slider's width is unknown. */
  _getValueAt(clientX: number): number {
    const track = this.getDomRef('inner');
    const box = track && Geometry.boxOf(track);
    // For a track at x 50 and 200 wide, a pointer at 100 gives 25 percent, or 75 when the slider
    // starts on the right.
    const percent = box?.width ? ((clientX - box.x) / box.width) * 100 : Number.NaN;

    return this._getValueOfPercent(this._getStartSide() === 'left' ? percent : 100 - percent);
  }

  override onkawincrease(event: ControlEvent): void {
    this._stepByKey(event, 1, true);
  }

  override onkawdecrease(event: ControlEvent): void {
    this._stepByKey(event, -1, true);
  }

  override onkawplus(event: ControlEvent): void {
    this._stepByKey(event, 1, false);
  }

  override onkawminus(event: ControlEvent): void {
    this._stepByKey(event, -1, false);
  }

  _stepByKey(event: ControlEvent, count: number, preventsDefault: boolean): void {
    // Keys pressed inside a tooltip's input field reach this element too, but that field steps the
    // value itself; without this check one key could count twice.
    if (event.srcControl === this && this.getEnabled()) {
      event.setMarked();
      if (preventsDefault) {
        event.preventDefault();
      }
      this._commit(this.getValue() + count * this._getStep());
    }
  }

  // rendering

  override onBeforeRendering(): void {
    const labels = this.getAggregation('_handlesLabels') ?? [];

    // Has to be cleared before the settling below, or setValue would take the value unchecked.
    this._takesAnyValue = false;
    if (!this._validateProperties()) {
      this._settleValues();
    }
    this._textWidth = SliderMeasures.longestTextWidth(this);
    // The fields are made once and kept for later renderings.
    if (this.getInputsAsTooltips() && this._getInputFields().length === 0) {
      for (const [index, name] of this._getTooltipNames().entries()) {
        this.addAggregation('_inputFields', this._createInputField(name, labels[index]), true);
      }
    }
  }

  override onAfterRendering(): void {
    // Measuring comes first because showing the value places the tooltip from the result.
    this._recalculateStyles();
    this._showValues();
    this._tickmarks.watch();
  }

  /** Moves them onto the steps and within the limits, now that those are all there. */
  _settleValues(): void {
    // Not idle, though it sets what is already there: a value of 120 under a maximum of 100
    // becomes 100.
    this.setValue(this.getValue());
  }

  _showValues(): void {
    this.setDomValue(this.toFixed(this.getValue()));
  }

  _recalculateStyles(): void {
    this._measures = SliderMeasures.of(this, this._textWidth);
  }
}

export default VizSliderBasic;
