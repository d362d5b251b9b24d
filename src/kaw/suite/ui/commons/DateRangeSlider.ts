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

  handleChange(event: DateEvent): void {
    this._takeOver();
    this.fireChange(event.getParameters());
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
    return this._setDate(date, 'setMinDate', (day, granularity) => {
      const { isMinBeforeMax, areDaysSameBasedOnGranularity } = DateRangeSlider;
      return (
        isMinBeforeMax(day, this.getMax(), granularity) &&
        !areDaysSameBasedOnGranularity(this.getMin(), day, granularity)
      );
    });
  }

  setMax(date: Date): this {
    return this._setDate(date, 'setMaxDate', (day, granularity) => {
      const { isMinBeforeMax, areDaysSameBasedOnGranularity } = DateRangeSlider;
      return (
        isMinBeforeMax(this.getMin(), day, granularity) &&
        !areDaysSameBasedOnGranularity(this.getMax(), day, granularity)
      );
    });
  }

  setValue(date: Date): this {
    return this._setDate(date, 'setValueDate', (day, granularity) => {
      const slider = DateRangeSlider;
      return (
        slider.isValueBeforeOrEqualValue2(day, this.getValue2(), granularity) &&
        slider.isValueEqualOrAfterMin(this.getMin(), day, granularity) &&
        !slider.areDaysSameBasedOnGranularity(this.getValue(), day, granularity)
      );
    });
  }

  setValue2(date: Date): this {
    return this._setDate(date, 'setValue2Date', (day, granularity) => {
      const slider = DateRangeSlider;
      return (
        slider.isValueBeforeOrEqualValue2(this.getValue(), day, granularity) &&
        !slider.areDaysSameBasedOnGranularity(this.getValue2(), day, granularity) &&
        slider.isValue2EqualOrBeforeMax(day, this.getMax(), granularity)
      );
    });
  }

  private _setDate(
    date: Date,
    setter: 'setMinDate' | 'setMaxDate' | 'setValueDate' | 'setValue2Date',
    isAccepted: (day: Date, granularity: Granularity) => boolean,
  ): this {
    if (DateRangeUtils.isValidDate(date)) {
      const day = dates.inZone(date);
      if (isAccepted(day, this._sGranularity)) {
        const isEnd = setter === 'setMaxDate';
        DateRangeUtils[isEnd ? 'resetDateToEndOfDay' : 'resetDateToStartOfDay'](day);
        this._oDateRangeSliderInternal[setter](day);
        this._takeOver();
      }
    }
    return this;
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
