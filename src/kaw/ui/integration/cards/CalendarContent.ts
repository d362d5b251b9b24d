import type { CalendarAppointmentInCard } from '../../../f/CalendarAppointmentInCard.ts';
import { CalendarInCard } from '../../../f/CalendarInCard.ts';
import { CalendarPlaceholder } from '../../../f/cards/loading/CalendarPlaceholder.ts';
import { PlanningCalendarInCardLegend } from '../../../f/PlanningCalendarInCardLegend.ts';
import { Button } from '../../../m/Button.ts';
import { FlexBox } from '../../../m/FlexBox.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import followLanguage from '../../core/followLanguage.ts';
import type { ListBinding } from '../../model/ListBinding.ts';
import { DateRangeItem } from '../../unified/DateRangeItem.ts';
import type { DayDate } from '../../unified/DayDate.ts';
import type { StaticConfiguration } from '../manifest.ts';
import applyManifestValues from '../util/applyManifestValues.ts';
import BindingHelper from '../util/BindingHelper.ts';
import BindingResolver from '../util/BindingResolver.ts';
import cardText from '../util/cardText.ts';
import type { DataProvider } from '../util/DataProvider.ts';
import Utils from '../util/Utils.ts';
import { BaseContent } from './BaseContent.ts';
import CalendarContentRenderer from './CalendarContentRenderer.ts';
import bindSections from './calendar/bindSections.ts';
import dayAgenda from './calendar/dayAgenda.ts';
import describeCalendar from './calendar/describeCalendar.ts';
import type { CalendarSection } from './calendar/sections.ts';
import toDate from './calendar/toDate.ts';

/**
 * The content of calendar cards: a month with a legend, and the appointments of the selected day. The
 * actions "MonthChange" and "DateChange" tell the host what is shown, so that it can load that data.
 */
export class CalendarContent extends BaseContent {
  static {
    declareClass(this, 'kaw.ui.integration.cards.CalendarContent', {
      metadata: {
        library: 'kaw.ui.integration',
        properties: {
          visibleAppointmentsCount: { type: 'int', defaultValue: 2 },
          /** Without it, a standard text. */
          noAppointmentsText: { type: 'string', defaultValue: '' },
          use12HourFormat: { type: 'boolean', defaultValue: false },
        },
        aggregations: {
          /** Of all days. */
          appointments: { type: 'kaw.f.CalendarAppointmentInCard', singularName: 'appointment' },
          _moreButton: { type: 'kaw.m.Button', multiple: false, visibility: 'hidden' },
        },
      },
      renderer: CalendarContentRenderer,
    });
  }

  declare _configuration: CalendarSection;
  declare _oCalendar: CalendarInCard;
  declare _oLegend: PlanningCalendarInCardLegend;
  /** The time of the selected date that the host has been told of last. */
  declare _announcedTime: number | undefined;

  constructor(...args: Arguments<CalendarContent>) {
    super(...args);
  }

  override init(): void {
    super.init();
    this._oLegend = new PlanningCalendarInCardLegend(this.getId('legend'), {
      columnWidth: '7.5rem',
      standardItems: [],
    });
    this._oCalendar = new CalendarInCard(this.getId('navigation'), {
      legend: this._oLegend,
      startDateChange: () => this._handleStartDateChange(),
      select: () => this._handleSelect(),
    });
    const items = [this._oCalendar, this._oLegend];
    this.setAggregation('_content', new FlexBox(this.getId('wrapper'), { items }));
  }

  /** Selects that day and shows its month. */
  changeDate(date: Date): void {
    const selected = new DateRangeItem().setStartDate(date);
    this._oCalendar.destroySelectedDates().addSelectedDate(selected);
    this._handleSelect();
  }

  /** The first action that is attached must not make the content ready while the rest is still to come. */
  override applyConfiguration(): void {
    const { item, specialDate, legendItem, date } = this.getParsedConfiguration();
    this.awaitEvent('_calendarBuilt');
    if (item) {
      bindSections.appointments(this, item);
    }
    if (specialDate) {
      bindSections.specialDates(this, specialDate);
    }
    if (legendItem) {
      bindSections.legend(this, legendItem);
    }
    this._applyOptions(this.getParsedConfiguration());
    if (date) {
      const startDate = BindingHelper.formattedProperty(date, toDate);
      this._oCalendar.addSelectedDate(applyManifestValues(new DateRangeItem(), { startDate }));
    }
    // a date that is bound waits for the data
    if (!BindingHelper.isBindingInfo(date)) {
      this._announceNewDate();
    }
    super.applyConfiguration();
    this.fireEvent('_calendarBuilt');
  }

  override onDataChanged(): void {
    this._announceNewDate();
    this._setParameters();
    this.invalidate();
  }

  override onBeforeRendering(): void {
    super.onBeforeRendering();
    this._setParameters();
  }

  /** Who turns the months goes on where they are while an extension loads the next one. */
  override isLoading(): boolean {
    return super.isLoading() && !this._holdsFocus();
  }

  /**
   * Whether an empty agenda means a free day: its data is there, and it isn't read as that of the month in view. Who
   * hurries through the months gets the data of earlier ones first.
   */
  _isDayKnown(): boolean {
    return !super.isLoading() && !this._findProvider()?._loading && this._isDayInView();
  }

  _findProvider(): DataProvider | undefined {
    return this._data.getProvider() ?? this.getCardInstance().getDataProvider();
  }

  _isDayInView(): boolean {
    return !!this._oCalendar._months.find(this._getDay());
  }

  override createLoadingPlaceholder(section: CalendarSection): CalendarPlaceholder {
    const maxLegendItems = BindingResolver.resolveValue(section.maxLegendItems, this, '/', true);
    return new CalendarPlaceholder({
      minItems: this.getCardInstance().getContentMinItems(this.getConfiguration()) ?? 2,
      maxLegendItems: Utils.toCount(maxLegendItems) ?? 2,
    })
      .setItem(section.item?.template ?? {})
      .setLegendItem(section.legendItem?.template ?? {});
  }

  override getStaticConfiguration(): StaticConfiguration {
    return describeCalendar(this);
  }

  _applyOptions(section: CalendarSection): void {
    const countOf = (value: unknown) => BindingHelper.formattedProperty(value, Utils.toCount);
    applyManifestValues<CalendarContent>(this, {
      visibleAppointmentsCount: countOf(section.maxItems),
      use12HourFormat: section.use12HourFormat,
      noAppointmentsText: section.noItemsText,
    });
    applyManifestValues(this._oLegend, {
      visibleLegendItemsCount: countOf(section.maxLegendItems),
    });
    applyManifestValues(this._oCalendar, { calendarWeekNumbering: section.calendarWeekNumbering });

    const actions = section.moreItems?.actions;
    if (actions) {
      const button = new Button();
      followLanguage(button, () => button.setText(cardText('CARDS_CALENDAR_MORE')));
      this.setAggregation('_moreButton', button);
      this.getActions()?.attach({ area: 'Content', actions, control: this, actionControl: button });
    }
  }

  _getSelectedDate(): Date | undefined {
    return this._oCalendar.getSelectedDates()[0]?.getStartDate() ?? undefined;
  }

  /** The selected one; without one, the first of the month. */
  _getDay(): DayDate {
    return this._oCalendar._toDay(this._getSelectedDate() ?? this._oCalendar.getStartDate());
  }

  /** In the order of the data. None beside another month, where they would be read as those of a day there. */
  _getAppointmentsOfDay(): CalendarAppointmentInCard[] {
    return this._isDayInView() ? dayAgenda.ofDay(this.getAppointments(), this._getDay()) : [];
  }

  override _getEntries(): ListBinding | undefined {
    return (
      this.getBinding<ListBinding>('appointments') ??
      this._oCalendar.getBinding<ListBinding>('specialDates')
    );
  }

  /** Days then look free that are not. */
  override isCut(): boolean {
    const limit = this.getCardInstance().getModelSizeLimit();
    const lists = [this._getEntries(), this._oCalendar.getBinding<ListBinding>('specialDates')];
    return lists.some((list) => list && list.getLength() > limit);
  }

  _countVisible(ofDay: CalendarAppointmentInCard[]): number {
    return Math.min(ofDay.length, this.getVisibleAppointmentsCount());
  }

  /** Tells the card how many appointments the day has, and how many there is room for. */
  _setParameters(): void {
    const model = this.getCardInstance()?.getModel('parameters');
    const ofDay = this._getAppointmentsOfDay();
    const counts = { '/visibleItems': this._countVisible(ofDay), '/allItems': ofDay.length };
    for (const [path, count] of Object.entries(counts)) {
      if (model && model.getProperty(path) !== count) {
        model.setProperty(path, count);
      }
    }
  }

  /** The manifest's date when it is there, and again when its data has given another. */
  _announceNewDate(): void {
    const time = this._getSelectedDate()?.getTime();
    if (time !== undefined && time !== this._announcedTime) {
      this._handleSelect();
    }
  }

  /** Shows the selected day. Its month is told too where the host doesn't know it. */
  _handleSelect(): void {
    const selectedDate = this._getSelectedDate();
    if (!selectedDate) {
      return;
    }
    const calendar = this._oCalendar;
    const isNewMonth = this._announcedTime === undefined || !calendar._months.find(this._getDay());
    this._announcedTime = selectedDate.getTime();
    calendar.displayDate(selectedDate);
    this._setParameters();
    this.invalidate();

    const card = this.getCardInstance();
    const provider = this._findProvider();
    const former = provider?._loading;
    this.getActions()?.fireAction(this, 'DateChange', { selectedDate });
    if (isNewMonth) {
      this._handleStartDateChange();
    }
    if (provider && provider._loading !== former) {
      // until the data is there that an extension asks for now, the day would look free in an app
      card._filters.reportWithData(provider.whenLoaded());
    } else {
      card._reportChange();
    }
  }

  /** Tells the first and the last day of the grid, which begins and ends with other months. */
  _handleStartDateChange(): void {
    const months = this._oCalendar._months;
    const days = months.getAll()[0]._getDaysFor(months.getShown().start);
    this.invalidate();
    this.getActions()?.fireAction(this, 'MonthChange', {
      firstDate: days[0].toLocalJSDate(),
      lastDate: days.at(-1)!.toLocalJSDate(),
    });
    this.getCardInstance()._reportChange();
  }
}

export default CalendarContent;
