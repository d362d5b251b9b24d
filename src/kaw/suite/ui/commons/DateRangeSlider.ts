import Log from '../../../base/Log.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import { DateRangeSliderInternal } from './DateRangeSliderInternal.ts';
import DateRangeSliderRenderer from './DateRangeSliderRenderer.ts';
import type { DateFormatter } from './daterange/formatRange.ts';
import granularities, { type Granularity } from './daterange/granularities.ts';
import DateRangeUtils from './util/DateRangeUtils.ts';
import dates from './util/dates.ts';
import './library.ts';

/** Settings of the inner slider that this one has for it. */
const PASSED_ON = [
  ...['width', 'enabled', 'editable', 'showBubbles', 'stepLabels', 'labels', 'totalUnits'],
  ...['pinGrip', 'pinGrip2'],
];

/** The inner slider's setter of each date. */
const SETTERS = {
  min: 'setMinDate',
  max: 'setMaxDate',
  value: 'setValueDate',
  value2: 'setValue2Date',
} as const;

type DateName = keyof typeof SETTERS;

/** Picks a range of days or months between two dates. */
export class DateRangeSlider extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.DateRangeSlider', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          min: { type: 'object', group: 'Data' },
          max: { type: 'object', group: 'Data' },
          value: { type: 'object', group: 'Data' },
          value2: { type: 'object', group: 'Data' },
          width: { type: 'kaw.ui.core.CSSSize', group: 'Appearance' },
          enabled: { type: 'boolean', defaultValue: true },
          editable: { type: 'boolean', defaultValue: true },
          /** Whether bubbles above the grips show their dates. */
          showBubbles: { type: 'boolean', group: 'Appearance', defaultValue: true },
          stepLabels: { type: 'boolean', group: 'Appearance', defaultValue: true },
          /** Texts below the rail, in place of its dates. */
          labels: { type: 'string[]', group: 'Appearance', defaultValue: [] },
          /** The parts into which ticks cut the rail; 0 leaves it to the slider. */
          totalUnits: { type: 'int', group: 'Appearance', defaultValue: 0 },
          pinGrip: { type: 'boolean', defaultValue: false },
          pinGrip2: { type: 'boolean', defaultValue: false },
        },
        aggregations: {
          _slider: {
            type: 'kaw.suite.ui.commons.DateRangeSliderInternal',
            multiple: false,
            visibility: 'hidden',
          },
        },
        events: {
          change: { parameters: { value: { type: 'object' }, value2: { type: 'object' } } },
          /** The user is moving a grip. */
          liveChange: { parameters: { value: { type: 'object' }, value2: { type: 'object' } } },
        },
      },
      renderer: DateRangeSliderRenderer,
    });
  }

  constructor(...args: Arguments<DateRangeSlider>) {
    super(...args);
  }

  declare _oDateRangeSliderInternal: DateRangeSliderInternal;
  declare _sGranularity: Granularity;
  /** Dates of the model that don't agree with the others yet. */
  declare _awaiting: Partial<Record<DateName, Date | null>>;
  declare _isFollowingModel: boolean;

  // the order of dates, of which only the days or months count

  static isMinBeforeMax(min: Date, max: Date, granularity: Granularity): boolean {
    return check(
      granularities[granularity].apart(min, max) > 0,
      `Min Date = ${min} should be before Max Date = ${max}`,
    );
  }

  static isValueEqualOrAfterMin(min: Date, value: Date, granularity: Granularity): boolean {
    return check(
      granularities[granularity].apart(min, value) >= 0,
      `Value Date = ${value} should be after or equal to Min Date = ${min}`,
    );
  }

  static isValue2EqualOrBeforeMax(value2: Date, max: Date, granularity: Granularity): boolean {
    return check(
      granularities[granularity].apart(value2, max) >= 0,
      `Value2 Date = ${value2} should be before or equal to Max Date = ${max}`,
    );
  }

  static isValueBeforeOrEqualValue2(value: Date, value2: Date, granularity: Granularity): boolean {
    return check(
      granularities[granularity].apart(value, value2) >= 0,
      `Value Date = ${value} should be before or equal to Value2 Date = ${value2}`,
    );
  }

  static areDaysSameBasedOnGranularity(
    first: Date,
    second: Date,
    granularity: Granularity,
  ): boolean {
    return granularities[granularity].apart(first, second) === 0;
  }

  /** Shows the dates of the inner slider as this one's own. */
  static setPropertiesBasedOnSliderInternal(slider: DateRangeSlider): void {
    slider._takeOver();
  }

  override init(): void {
    this._awaiting = {};
    this._isFollowingModel = false;
    const slider = new DateRangeSliderInternal(this.getId('dateRangeSliderInternal'));
    this._oDateRangeSliderInternal = slider;
    this.setAggregation('_slider', slider, true);
    this._takeOver();
    slider.attachChange((event) => this.handleChange(event));
    slider.attachLiveChange((event) => this.handleLiveChange(event));
  }

  /** Dates that come together are taken in an order in which none is refused for the others' sake. */
  override applySettings(settings?: Record<string, unknown> | null, scope?: object): this {
    const { min, max, value, value2, ...others } = settings ?? {};
    const isLater = (date: unknown, limit: Date) =>
      DateRangeUtils.isValidDate(date) && date.getTime() > limit.getTime();
    const limits = isLater(min, this.getMax()) ? { max, min } : { min, max };
    super.applySettings({ ...others, ...given(limits) }, scope);
    const values = isLater(value, this.getValue2()) ? { value2, value } : { value, value2 };
    return super.applySettings(given(values), scope);
  }

  /** The inner slider also tells of each step towards the dates of another record, which nobody has chosen. */
  handleChange(event: DateEvent): void {
    this._takeOver();
    if (!this._isFollowingModel) {
      this.fireChange(event.getParameters());
    }
  }

  /** While a grip is moving nothing may be rendered. */
  handleLiveChange(event: DateEvent): void {
    this._takeOver(true);
    this.fireLiveChange(event.getParameters());
  }

  private _takeOver(suppressInvalidate?: boolean): void {
    const slider = this._oDateRangeSliderInternal;
    this._sGranularity = slider._sGranularity;
    this.setProperty('min', slider.getMinDate(), suppressInvalidate);
    this.setProperty('max', slider.getMaxDate(), suppressInvalidate);
    this.setProperty('value', slider.getValueDate(), suppressInvalidate);
    this.setProperty('value2', slider.getValue2Date(), suppressInvalidate);
  }

  // dates: one that is out of order is refused, and one that changes nothing ignored

  setMin(date: Date): this {
    return this._setDate('min', date, (day, granularity) => {
      const { isMinBeforeMax, areDaysSameBasedOnGranularity } = DateRangeSlider;
      return (
        isMinBeforeMax(day, this.getMax(), granularity) &&
        !areDaysSameBasedOnGranularity(this.getMin(), day, granularity)
      );
    });
  }

  setMax(date: Date): this {
    return this._setDate('max', date, (day, granularity) => {
      const { isMinBeforeMax, areDaysSameBasedOnGranularity } = DateRangeSlider;
      return (
        isMinBeforeMax(this.getMin(), day, granularity) &&
        !areDaysSameBasedOnGranularity(this.getMax(), day, granularity)
      );
    });
  }

  setValue(date: Date): this {
    return this._setDate('value', date, (day, granularity) => {
      const slider = DateRangeSlider;
      return (
        slider.isValueBeforeOrEqualValue2(day, this.getValue2(), granularity) &&
        slider.isValueEqualOrAfterMin(this.getMin(), day, granularity) &&
        !slider.areDaysSameBasedOnGranularity(this.getValue(), day, granularity)
      );
    });
  }

  setValue2(date: Date): this {
    return this._setDate('value2', date, (day, granularity) => {
      const slider = DateRangeSlider;
      return (
        slider.isValueBeforeOrEqualValue2(this.getValue(), day, granularity) &&
        !slider.areDaysSameBasedOnGranularity(this.getValue2(), day, granularity) &&
        slider.isValue2EqualOrBeforeMax(day, this.getMax(), granularity)
      );
    });
  }

  private _setDate(
    name: DateName,
    date: Date,
    isAccepted: (day: Date, granularity: Granularity) => boolean,
  ): this {
    if (this.isPropertyBeingUpdated(name) && !this._isFollowingModel) {
      this._awaiting[name] = DateRangeUtils.isValidDate(date) ? date : null;
      this._followModel();
    } else if (DateRangeUtils.isValidDate(date)) {
      const day = dates.inZone(date);
      if (isAccepted(day, this._sGranularity)) {
        DateRangeUtils[name === 'max' ? 'resetDateToEndOfDay' : 'resetDateToStartOfDay'](day);
        this._oDateRangeSliderInternal[SETTERS[name]](day);
        this._takeOver();
      }
    }
    return this;
  }

  // bound dates

  /**
   * The dates of another record come one by one, and its range may lie wholly beside the last one: they are taken
   * when they agree. Those that still don't when the slider renders are taken or refused one by one.
   */
  private _followModel(isLast = false): void {
    const min = this._awaiting.min ?? this.getMin();
    const max = this._awaiting.max ?? this.getMax();
    // a record without a range leaves the whole rail free
    const { value = this.getValue(), value2 = this.getValue2() } = this._awaiting;
    const settings = { min, max, value: value ?? min, value2: value2 ?? max };
    const days = [min, settings.value, settings.value2, max].map((date) => dates.inZone(date));
    const { apart } = granularities[this._sGranularity];
    const areInOrder = days.slice(1).every((day, index) => apart(days[index], day) >= 0);

    if (isLast || (areInOrder && apart(days[0], days[3]) > 0)) {
      const names = Object.keys(this._awaiting) as DateName[];
      this._awaiting = {};
      this._isFollowingModel = true;
      try {
        this.applySettings(Object.fromEntries(names.map((name) => [name, settings[name]])));
      } finally {
        this._isFollowingModel = false;
      }
    } else {
      this.invalidate();
    }
  }

  /** What the slider makes of the model's dates is for show: only the user changes them there. */
  override updateModelProperty(name: string, value: unknown, oldValue: unknown): void {
    if (!this._isFollowingModel) {
      super.updateModelProperty(name, value, oldValue);
    }
  }

  setMonthGranularity(): this {
    if (DateRangeUtils.numberOfMonthsApart(this.getMin(), this.getMax()) < 1) {
      Log.error(
        'DateRangeSlider.setMonthGranularity(): Max Date should be 1 month after Min Date.',
      );
      return this;
    }
    return this._setGranularity('setMonthGranularity');
  }

  setDayGranularity(): this {
    return this._setGranularity('setDayGranularity');
  }

  private _setGranularity(setter: 'setMonthGranularity' | 'setDayGranularity'): this {
    const slider = this._oDateRangeSliderInternal;
    slider[setter]();
    if (slider.getDomRef()) {
      slider.rerender();
    }
    this._takeOver();
    return this;
  }

  // settings of the inner slider

  /** Writes all dates in place of the usual formats. */
  setDateFormat(formatter?: DateFormatter): this {
    this._oDateRangeSliderInternal.setDateFormat(formatter);
    return this;
  }

  override setProperty(name: string, value: unknown, suppressInvalidate?: boolean): this {
    super.setProperty(name, value, suppressInvalidate);
    if (PASSED_ON.includes(name)) {
      this._oDateRangeSliderInternal.applySettings({ [name]: this.getProperty(name) });
    }
    return this;
  }

  override onBeforeRendering(): void {
    if (Object.keys(this._awaiting).length > 0) {
      this._followModel(true);
    }
    this._oDateRangeSliderInternal.setTooltip(this.getTooltip_AsString() ?? null);
  }
}
export default DateRangeSlider;

interface DateEvent {
  getParameters(): { value?: unknown; value2?: unknown };
}

function given(settings: Record<string, unknown>): Record<string, unknown> {
  return Object.fromEntries(Object.entries(settings).filter(([, value]) => value !== undefined));
}

function check(isRight: boolean, message: string): boolean {
  if (!isRight) {
    Log.error(`DateRangeSlider: ${message}`);
  }
  return isRight;
}
