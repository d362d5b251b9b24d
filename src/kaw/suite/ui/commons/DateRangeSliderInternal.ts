/*
 * Turns a numeric range slider into one for dates. The rail starts at position 0, which stands for
 * _dMinDate, and the maximum and both grips are stored as whole steps from there, in days or
 * months depending on the granularity. Getters compute dates from positions and setters do the
 * reverse, so whatever changes the first date or the granularity must read the old dates first and
 * then count them again. Labels, bubbles, tooltips and events are all derived from these dates.
 */
import Localization from '../../../base/i18n/Localization.ts';
import { Label } from '../../../m/Label.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { RangeSlider } from '../../../ui/commons/RangeSlider.ts';
import DateRangeSliderInternalRenderer from './DateRangeSliderInternalRenderer.ts';
import type { DateFormatter } from './daterange/formatRange.ts';
import granularities, { type Granularity } from './daterange/granularities.ts';
import DateRangeUtils from './util/DateRangeUtils.ts';
import dates from './util/dates.ts';
import './library.ts';

/**
 * A new rail reaches from this many days ago to today, with the grips at both ends.
 */
const DAYS = 365;
const DEFAULT_UNITS = 4;

/** Brings the middle of a bubble, in pixels, over that of its grip. */
const BUBBLE_SHIFT = 41;

/** Picks two dates. Its positions are days or months, counted from the first date of the rail. */
export class DateRangeSliderInternal extends RangeSlider {
  static {
    declareClass(this, 'kaw.suite.ui.commons.DateRangeSliderInternal', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          stepLabels: { type: 'boolean', group: 'Appearance', defaultValue: true },
          showBubbles: { type: 'boolean', group: 'Appearance', defaultValue: true },
        },
        aggregations: {
          _bubbles: { type: 'kaw.m.Label', multiple: true, visibility: 'hidden' },
        },
      },
      renderer: DateRangeSliderInternalRenderer,
    });
  }

  constructor(...args: Arguments<DateRangeSliderInternal>) {
    super(...args);
  }

  declare _sGranularity: Granularity;
  declare _dMinDate: Date;
  declare _oDateFormat: DateFormatter | undefined;
  /** Whether the texts of the rail are dates that the slider picks itself. */
  declare _bUsingDefaultLabels: boolean;
  /**
   * Both bubbles stay undefined if showBubbles is off during init, hence the optional calls in
   * _writeBubbles.
   */
  declare _oBubble: Label | undefined;
  declare _oBubble2: Label | undefined;

  /** The dates of the rail's ticks, which become its texts. */
  static createRailLabels(slider: DateRangeSliderInternal): string[] {
    const [min, max, units] = [slider.getMin(), slider.getMax(), slider.getTotalUnits()];
    // With positions 0 to 365 and 4 units the step is 91.25, which puts the five labels at 0, 91,
    // 183, 274 and 365.
    const step = (max - min) / units;
    const labels = Array.from({ length: units + 1 }, (_, index) => {
      const position = Math.min(Math.round(min + index * step), max);
      return slider.getFormattedDate(slider._getDateAt(position));
    });
    // Set directly, because setLabels would take these texts for the application's own and stop
    // renewing them.
    slider.setProperty('labels', labels);
    return labels;
  }

  /** Bubbles follow their grips for as long as they would not overlap. */
  static repositionBubbles(slider: DateRangeSliderInternal): void {
    const bubbles = [slider.getDomRef('bubble'), slider.getDomRef('bubble2')];
    const [first, second] = [slider.oGrip, slider.oGrip2].map((grip) => leftOf(grip));
    const width = Math.round(bubbles[0]?.offsetWidth ?? 0);
    // Bubbles that have no position yet are placed even if they overlap; otherwise they would have
    // none at all.
    const isNew = bubbles.every((bubble) => Number.isNaN(leftOf(bubble)));
    // With a width of 80, grips at 100 and 200 put the bubbles at 59 and 159 pixels. Grips at 100
    // and 170 are too close, so the bubbles stay where they were and only their texts change. From
    // right to left the second grip is the left one, which the last condition covers.
    if (first + width < second || isNew || (Localization.getRTL() && second + width < first)) {
      bubbles[0]?.style.setProperty('left', `${first - BUBBLE_SHIFT}px`);
      bubbles[1]?.style.setProperty('left', `${second - BUBBLE_SHIFT}px`);
    }
    slider._writeBubbles();
  }

  override init(): void {
    super.init();
    this.setProperty('smallStepWidth', 1, true);
    // Granularity and first date come before the positions and labels, which are computed from
    // them.
    this._sGranularity = 'day';
    this._dMinDate = DateRangeUtils.incrementDateByIndex(dates.inZone(new Date()), -DAYS);
    if (!this.getTotalUnits()) {
      this.setProperty('totalUnits', DEFAULT_UNITS, true);
    }
    this._setPositions(DAYS, 0, DAYS);
    this._bUsingDefaultLabels = this.getStepLabels() && !this.getLabels()?.length;
    this._createDefaultLabels();
    if (this.getShowBubbles()) {
      this._oBubble = this._createBubble('bubbleTxt');
      this._oBubble2 = this._createBubble('bubbleTxt2');
      this._writeBubbles();
    }
  }

  override _placeGrips(): void {
    // The bubbles are aligned with the left style of the grips, so the grips have to be placed
    // first.
    super._placeGrips();
    if (this.getShowBubbles() && this.oGrip) {
      DateRangeSliderInternal.repositionBubbles(this);
    }
  }

  // dates

  getMinDate(): Date {
    return dates.copy(this._dMinDate);
  }

  /** Grips that are before it move there. */
  setMinDate(date: Date): this {
    // Read before the first date changes, because the positions would mean other dates afterwards.
    const ends = [this.getMaxDate(), this.getValueDate(), this.getValue2Date()];
    this._dMinDate = dates.inZone(date);
    // Moving the first date 10 days on turns a maximum of 365 into 355 and grips at 5 and 300 into
    // -5 and 290; the clamp then lifts -5 to 0.
    const [max, ...values] = ends.map((end) => this._getPosition(end));
    return this._setRail(max, values, (value) => Math.max(value, 0));
  }

  getMaxDate(): Date {
    // The maximum and the second value are given as the end of their day or month, the first value
    // as the start, so the range includes both outer steps.
    return this._getEndAt(this.getMax());
  }

  /** Grips that are behind it move there. */
  setMaxDate(date: Date): this {
    // The first date stays, so positions keep their meaning here and only grips beyond the new
    // maximum are pulled back.
    const values = [this.getValueDate(), this.getValue2Date()];
    const max = this._getPosition(dates.inZone(date));
    return this._setRail(
      max,
      values.map((value) => this._getPosition(value)),
      (value) => Math.min(value, max),
    );
  }

  getValueDate(): Date {
    const date = this._getDateAt(this.getValue());
    granularities[this._sGranularity].toStart(date);
    return date;
  }

  setValueDate(date: Date): this {
    // The date is not compared with the rail or the other grip; DateRangeSlider does that before
    // it calls. The change event is fired even if the position stays the same.
    this.setProperty('value', this._getPosition(dates.inZone(date)), true);
    this.fireChange(this._getEventParameters());
    return this;
  }

  getValue2Date(): Date {
    return this._getEndAt(this.getValue2());
  }

  setValue2Date(date: Date): this {
    this.setProperty('value2', this._getPosition(dates.inZone(date)), true);
    this.fireChange(this._getEventParameters());
    return this;
  }

  getDateRange(): { valueDate: Date; value2Date: Date } {
    return { valueDate: this.getValueDate(), value2Date: this.getValue2Date() };
  }

  setDayGranularity(): this {
    return this._setGranularity('day');
  }

  setMonthGranularity(): this {
    return this._setGranularity('month');
  }

  /** The range grows to whole months when they become its steps. */
  private _setGranularity(granularity: Granularity): this {
    // The getters convert with the granularity in force, so the dates are taken before it
    // switches. Going back from months to days thus keeps the whole months.
    const ends = [this.getMaxDate(), this.getValueDate(), this.getValue2Date()];
    this._sGranularity = granularity;
    const [max, value, value2] = ends.map((end) => this._getPosition(end));
    this._setPositions(max, value, value2);
    if (granularity === 'month') {
      DateRangeUtils.resetDateToStartOfMonth(this._dMinDate);
    }
    this._createDefaultLabels();
    this.fireChange(this._getEventParameters());
    return this;
  }

  private _setRail(max: number, values: number[], clamp: (value: number) => number): this {
    const clamped = values.map(clamp);
    this._setPositions(max, clamped[0], clamped[1]);
    this._createDefaultLabels();
    // Moving an end of the rail is silent by itself; the event is fired only if a grip had to move
    // with it.
    if (clamped.some((value, index) => value !== values[index])) {
      this.fireChange(this._getEventParameters());
    }
    return this;
  }

  private _setPositions(max: number, value: number, value2: number): void {
    // Rail ends are written before the grips, and the minimum is 0 whatever the first date is.
    for (const [name, position] of Object.entries({ min: 0, max, value, value2 })) {
      this.setProperty(name, position, true);
    }
  }

  private _getPosition(date: Date): number {
    // Dates before the first one give negative positions, which setMinDate relies on for its
    // clamping.
    return granularities[this._sGranularity].apart(this._dMinDate, date);
  }

  _getDateAt(position: number): Date {
    // Callers change the result in place with toStart or toEnd, so it must not be _dMinDate
    // itself.
    return granularities[this._sGranularity].move(this._dMinDate, Math.round(position));
  }

  private _getEndAt(position: number): Date {
    const date = this._getDateAt(position);
    granularities[this._sGranularity].toEnd(date);
    return date;
  }

  // texts

  getFormattedDate(date: Date): string {
    // A formatter that was set takes precedence over the format of the granularity.
    return (this._oDateFormat ?? granularities[this._sGranularity]).format(date);
  }

  /** Writes all dates in place of the usual formats. */
  setDateFormat(formatter?: DateFormatter): this {
    this._oDateFormat = formatter;
    this._createDefaultLabels();
    this._writeBubbles();
    this.invalidate();
    return this;
  }

  onlocalizationChanged(): void {
    // Setting the same formatter again rewrites labels and bubbles and has the slider rendered
    // anew.
    this.setDateFormat(this._oDateFormat);
  }

  /** Without texts of its own the rail shows dates. */
  override setLabels(labels: string[]): this {
    // An empty list or null brings the dates back, as the call below then overwrites what was just
    // stored.
    this._bUsingDefaultLabels = !labels?.length;
    this.setProperty('labels', labels);
    this._createDefaultLabels();
    return this;
  }

  override setTotalUnits(units: number): this {
    // Zero or less falls back to 4 units, which also keeps createRailLabels from dividing by zero.
    this.setProperty('totalUnits', units > 0 ? units : DEFAULT_UNITS);
    this._createDefaultLabels();
    return this;
  }

  private _createDefaultLabels(): void {
    if (this._bUsingDefaultLabels) {
      DateRangeSliderInternal.createRailLabels(this);
    }
  }

  private _createBubble(part: string): Label {
    const bubble = new Label(this.getId(part), { wrapping: true, textAlign: 'Center' });
    bubble.addStyleClass('kawSuiteUiCommonsDateRangeSliderBubbleLblTxt');
    this.addAggregation('_bubbles', bubble, true);
    return bubble;
  }

  private _writeBubbles(): void {
    this._oBubble?.setText(this.getFormattedDate(this.getValueDate()));
    this._oBubble2?.setText(this.getFormattedDate(this.getValue2Date()));
  }

  // moves of the user's

  override changeGrip(value: number, left: number, grip: HTMLElement): void {
    super.changeGrip(value, left, grip);
    // Written after the inherited step, so that the tooltip ends up with the date.
    grip.title = this.getFormattedDate(this._getDateAt(value));
  }

  override fireLiveChangeForGrip(grip: HTMLElement, value: number, former: number): void {
    // A grip that is still on the same day or month causes no event and leaves the bubbles alone.
    if (value !== former) {
      if (this.getShowBubbles()) {
        DateRangeSliderInternal.repositionBubbles(this);
      }
      super.fireLiveChangeForGrip(grip, value, former);
    }
  }

  override setAriaState(): void {
    // The state describes the grip being moved; whenever that isn't the first one, the second date
    // is used.
    const isFirst = this.oMovingGrip === this.oGrip;
    const date = isFirst ? this.getValueDate() : this.getValue2Date();
    this._writeAriaState(this.getFormattedDate(date));
  }

  override _getEventParameters(): { value: Date; value2: Date } {
    // Replaces numeric positions by dates in the events, whose parameters DateRangeSlider passes
    // on unchanged.
    return { value: this.getValueDate(), value2: this.getValue2Date() };
  }
}
export default DateRangeSliderInternal;

/** As the element's own style has it; no number where there is none. */
function leftOf(element: HTMLElement | null): number {
  return Number.parseFloat(element?.style.left ?? '');
}
