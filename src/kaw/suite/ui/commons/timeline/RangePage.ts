/** The page of the filter dialog on which a time range is chosen: periods on a slider, or two dates. */
import Log from '../../../../base/Log.ts';
import { FlexBox } from '../../../../m/FlexBox.ts';
import { Label } from '../../../../m/Label.ts';
import { RangeSlider } from '../../../../m/RangeSlider.ts';
import { ResponsiveScale } from '../../../../m/ResponsiveScale.ts';
import { Select } from '../../../../m/Select.ts';
import { ZT5Date } from '../../../../ui/core/date/ZT5Date.ts';
import { Item } from '../../../../ui/core/Item.ts';
import type { TimelineGroupType } from '../library.ts';
import type { Timeline } from '../Timeline.ts';
import { TimelineRenderManagerTimestamp } from '../TimelineRenderManagerTimestamp.ts';
import dates from '../util/dates.ts';
import getText from '../util/getText.ts';
import { StringSliderTooltip } from '../util/StringSliderTooltip.ts';
import withTexts from '../util/withTexts.ts';
import marks from './marks.ts';
import periods, { type DateBounds } from './periods.ts';

/**
 * The select builds its items from this list, and its change handler looks the type up by the
 * selected index, so the order of both is this one. 'None' stands for two free dates instead of
 * whole periods.
 */
const TYPES = [
  ['Year', 'TIMELINE_YEAR'],
  ['Quarter', 'TIMELINE_QUARTER'],
  ['Month', 'TIMELINE_MONTH'],
  ['Day', 'TIMELINE_DAY'],
  ['None', 'TIMELINE_CUSTOM_RANGE'],
] as const;

const COMPONENT = 'kaw.suite.ui.commons.Timeline';

export class RangePage {
  private readonly timeline: Timeline;
  private readonly objects: Timeline['_objects'];
  /**
   * Hears after each change on the page, by the user or by code, whether a range is set that
   * narrows the timeline.
   */
  private readonly report: (isNarrowed: boolean) => void;
  /**
   * What one step of the slider means. It has to be set before labels, positions or ranges are
   * worked out, as all of them read it.
   */
  private type: TimelineGroupType = 'Month';
  /** Of the data at the time when the page was shown. */
  private bounds: DateBounds = boundsOfNow();
  /** Until then, the page only shows the range in force, as well as its steps allow. */
  private isChanged = false;

  constructor(timeline: Timeline, report: (isNarrowed: boolean) => void) {
    this.timeline = timeline;
    this.objects = timeline._objects;
    this.report = report;
    this.registerControls();
  }

  /**
   * Fills the page twice: at once with the bounds already known, or the present moment if there
   * are none, and again through widen() when the full bounds have been read. If that reading
   * fails, the first bounds stay in use.
   */
  show(): void {
    const { rangeType = 'Month', startDate, endDate } = this.timeline._filters;
    const isCustom = rangeType === 'None' && !!startDate && !!endDate;
    // The picker gets dates if they were chosen as such. A range of whole periods goes to the
    // slider instead, and the picker is emptied.
    this.objects
      .getObject('TimestampFilterPicker')
      .setDates(isCustom ? startDate : null, isCustom ? endDate : null);
    this.objects.getObject('TimeFilterSelect').setSelectedKey(rangeType);
    this.type = rangeType;
    this.span(this.timeline._binding.findDateBounds() ?? boundsOfNow(), startDate, endDate);
    // Has to follow span(), which sets the flag by way of selectType() and onChange(). Left set,
    // it would make confirm() write back a range that nobody has touched, rounded to whole
    // periods.
    this.isChanged = false;
    this.timeline._binding.readDateBounds().then(
      (bounds) => this.widen(bounds),
      () => Log.warning('The time range offers only the dates that were read.', '', COMPONENT),
    );
  }

  /** The range in force stays, or what the user has chosen meanwhile. */
  private widen(bounds: DateBounds | undefined): void {
    // The answer may come after the timeline has been destroyed, when its controls must no longer
    // be used.
    if (bounds && !this.timeline.bIsDestroyed) {
      // Remembered because span() sets the flag, and put back below so that new bounds alone do
      // not count as a change.
      const { isChanged } = this;
      const { startDate, endDate } = this.timeline._filters;
      // getRange() runs before span() replaces the bounds, since slider positions count from the
      // old start. With months from March, position 2 is May; once the data turns out to begin in
      // January, the same May becomes position 4.
      this.span(bounds, ...(isChanged ? (this.getRange() ?? []) : [startDate, endDate]));
      this.isChanged = isChanged;
    }
  }

  private span(bounds: DateBounds, startDate?: Date, endDate?: Date): void {
    this.bounds = bounds;
    // Comes first, as it sets the slider's maximum for the new bounds and resets it to the full
    // range, which would undo a range set earlier.
    this.selectType(this.type);
    if (startDate && endDate && this.type !== 'None') {
      const range = [startDate, endDate].map((date) => this.positionOf(date));
      this.objects.getObject('TimeRangeSlider').setRange(range);
    }
    // Corrects what onChange() has just reported from the slider while it still stood at its full
    // range.
    this.report(!!startDate);
  }

  /**
   * Keeps the type and drops the range. This counts as a change, so a following confirm() clears
   * the dates of the filters.
   */
  reset(): void {
    this.objects.getObject('TimestampFilterPicker').clearDates();
    this.selectType(this.type);
  }

  /** Makes the page's range that of the filters, and answers whether the user has changed it. */
  confirm(): boolean {
    // An untouched range is left alone, because the slider may show it less exactly than the
    // filters hold it.
    if (this.isChanged) {
      const [startDate, endDate] = this.getRange() ?? [];
      // Without a range both dates are undefined, and Object.assign copies that too, so the former
      // dates do not survive.
      Object.assign(this.timeline._filters, { startDate, endDate, rangeType: this.type });
    }
    return this.isChanged;
  }

  /** None where it leaves nothing out. */
  private getRange(): (Date | undefined)[] | undefined {
    const { type, bounds } = this;
    if (type === 'None') {
      const picker = this.objects.getObject('TimestampFilterPicker');
      const [start, end] = [picker.getStartDate(), picker.getEndDate()];
      // A side left open is filled from the data's bounds: a start alone reaches to bounds.max.
      return start || end ? [start ?? bounds.min, end ?? bounds.max] : undefined;
    }
    // The highest slider position, one less than the number of periods: 5 for January to June by
    // month.
    const last = periods.count(type, bounds);
    const [lower, upper] = this.objects.getObject('TimeRangeSlider').getRange();
    // to the end of the last period: what happens there later belongs to it, too
    const end =
      upper < last
        ? periods.add(type, bounds.min, upper, 'up')
        : periods.add(type, bounds.max, 0, 'up');
    // With last at 5, positions 1 and 3 give the start of February to the end of April, while 0
    // and 5 cover everything and give no range.
    return lower > 0 || upper < last
      ? [periods.add(type, bounds.min, lower, 'down'), end]
      : undefined;
  }

  /**
   * Counts the periods from the first one to the date, kept between 0 and the slider's maximum.
   * With data from January to June, a date in August lands on 5, the last month, instead of 7.
   */
  private positionOf(date: Date): number {
    const { type, bounds } = this;
    // Both dates are put to midnight, so that their times of day have no part in the count.
    const [min, max] = [bounds.min, date].map((each) => dates.inZone(each));
    min.setHours(0, 0, 0, 0);
    max.setHours(0, 0, 0, 0);
    return Math.max(0, Math.min(periods.count(type, { min, max }), periods.count(type, bounds)));
  }

  /**
   * Sets up the page for a type, whether chosen by the user or applied by span() and reset().
   * Earlier slider positions are dropped, as they would mean other periods under the new type.
   */
  private selectType(type: TimelineGroupType): void {
    const last = periods.count(type, this.bounds);
    const picker = this.objects.getObject('TimestampFilterPicker');
    // Set before the slider and onChange(), since getLabel() and getRange() read it from here.
    this.type = type;

    this.objects
      .getObject('TimeRangeSlider')
      .setVisible(type !== 'None')
      .setMin(0)
      .setMax(last)
      .setRange([0, last])
      .toggleStyleClass(marks.of('RangeFilterNoDiff'), last === 0)
      .invalidate();
    picker.setVisible(type === 'None');
    // Periods can be confirmed at any time, dates as far as the picker finds them valid. Switching
    // back to periods thus frees a button that a wrong date had disabled.
    this.enableConfirming(type !== 'None' || picker.isValid());
    this.onChange();
  }

  private enableConfirming(isEnabled: boolean): void {
    this.objects.getObject('FilterContent')._getDialog().getBeginButton()?.setEnabled(isEnabled);
  }

  /**
   * Also runs when code sets up the page, which is why show() and widen() put isChanged right
   * afterwards.
   */
  private onChange(): void {
    this.isChanged = true;
    this.report(!!this.getRange());
  }

  /**
   * Formats by the page's own type, which may differ from the one the timeline is grouped by.
   */
  private getLabel(position: string | number): string {
    const date = periods.add(this.type, this.bounds.min, Number(position));
    return String(this.timeline._formatGroupBy(date, this.type).title ?? '');
  }

  /**
   * Hands over functions that make the controls when they are asked for, so they can fetch one
   * another whatever the order of registration.
   */
  private registerControls(): void {
    const { timeline, objects } = this;

    objects.register(
      'TimestampFilterPicker',
      () =>
        new TimelineRenderManagerTimestamp(timeline.getId(), {
          dateChanged: (event) => {
            this.enableConfirming(event.getSource().isValid());
            this.onChange();
          },
        }),
    );
    objects.register('RangeTypeLbl', () =>
      withTexts(new Label(timeline.getId('rangeTypeLbl')), {
        text: () => `${getText('TIMELINE_GROUP_BY_PERIOD')}:`,
      }),
    );
    objects.register('TimeFilterSelect', () =>
      new Select(timeline.getId('timeFilterSelect'), {
        ariaLabelledBy: objects.getObject('RangeTypeLbl'),
        items: TYPES.map(([key, textKey]) => withTexts(new Item({ key }), { text: textKey })),
        change: (event) => this.selectType(TYPES[event.getSource().getSelectedIndex()][0]),
      }).addStyleClass(marks.of('RangeSelect')),
    );
    objects.register('TimeRangeSlider', () => this.createSlider());
    objects.register('RangeTypePanel', () =>
      new FlexBox(timeline.getId('rangeTypePanel'), {
        items: [objects.getObject('RangeTypeLbl'), objects.getObject('TimeFilterSelect')],
      })
        .addStyleClass(marks.of('RangeFilterPanel'))
        .addStyleClass(marks.of('RangeFilterPanelShadowed')),
    );
    // The picker is not an item itself; its two panels are placed here one by one.
    objects.register('RangePanel', () =>
      new FlexBox(`${timeline.getId()}rangePanel`, {
        direction: 'Column',
        items: [
          objects.getObject('RangeTypePanel'),
          objects.getObject('TimeRangeSlider'),
          objects.getObject('TimestampFilterPicker').getTimestampPanelRadio(),
          objects.getObject('TimestampFilterPicker').getTimestampPanelPicker(),
        ],
      }).addStyleClass(marks.of('RangePage')),
    );
  }

  /**
   * Scale and both tooltips share one label function. It reads type and bounds at each call, so
   * the texts follow a new type without a new slider.
   */
  private createSlider(): RangeSlider {
    const getLabel = (position: string | number) => this.getLabel(position);
    return new RangeSlider(this.timeline.getId('timeRangeSlider'), {
      enableTickmarks: true,
      visible: false,
      showAdvancedTooltip: true,
      step: 1,
      scale: Object.assign(new ResponsiveScale(), { getLabel }),
      customTooltips: [false, true].map(
        (fetchValue2) => new StringSliderTooltip({ mapFunction: getLabel, fetchValue2 }),
      ),
      change: () => this.onChange(),
    }).addStyleClass(marks.of('RangeFilter'));
  }
}

export default RangePage;

/**
 * Both ends are the same moment, which leaves the slider with the single position 0.
 */
function boundsOfNow(): DateBounds {
  const now = ZT5Date.getInstance();
  return { min: now, max: now };
}
