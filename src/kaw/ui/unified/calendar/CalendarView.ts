import '../library.ts';
import '../../core/CalendarType.ts';
import type CalendarType from '../../../base/i18n/date/CalendarType.ts';
import Formatting from '../../../base/i18n/Formatting.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { Event } from '../../base/Event.ts';
import { Control } from '../../core/Control.ts';
import { ItemNavigation } from '../../core/delegate/ItemNavigation.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import type { Calendar } from '../Calendar.ts';
import { DateRangeItem } from '../DateRangeItem.ts';
import { DayDate } from '../DayDate.ts';
import CalendarUtils from './CalendarUtils.ts';
import { ViewPointer } from './ViewPointer.ts';

/**
 * A grid of days, months or years to choose from: what the views of a calendar share. A view that
 * stands alone has selected dates of its own; one in a calendar works on those of the calendar.
 */
export class CalendarView extends Control {
  static {
    declareClass(this, 'kaw.ui.unified.calendar.CalendarView', {
      metadata: {
        abstract: true,
        library: 'kaw.ui.unified',
        properties: {
          intervalSelection: { type: 'boolean', defaultValue: false },
          /** Without it, the configured calendar. */
          primaryCalendarType: { type: 'kaw.ui.core.CalendarType', defaultValue: null },
          /** Shown beside the primary one. */
          secondaryCalendarType: { type: 'kaw.ui.core.CalendarType', defaultValue: null },
        },
        aggregations: {
          selectedDates: { type: 'kaw.ui.unified.DateRangeItem', singularName: 'selectedDate' },
        },
        associations: {
          ariaLabelledBy: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'ariaLabelledBy',
          },
        },
        events: {
          /** The user has completed a choice. */
          select: {},
        },
      },
      renderer: null,
    });
  }

  declare _calendar: Calendar | undefined;
  declare _oMinDate: DayDate;
  declare _oMaxDate: DayDate;
  declare _oItemNavigation: ItemNavigation | undefined;
  declare _pointer: ViewPointer;

  constructor(...args: Arguments<CalendarView>) {
    super(...args);
  }

  override init(): void {
    this._oMinDate = CalendarUtils._minDate();
    this._oMaxDate = CalendarUtils._maxDate();
    this._pointer = new ViewPointer(this);
    this.addDelegate(this._pointer);
  }

  override exit(): void {
    this._oItemNavigation?.destroy();
  }

  setPrimaryCalendarType(calendarType: CalendarType | null | undefined): this {
    this.setProperty('primaryCalendarType', calendarType);
    return this._setLimits(this._oMinDate, this._oMaxDate);
  }

  /** Another language can begin the week with another day. */
  onlocalizationChanged(): void {
    this.invalidate();
  }

  override getFocusDomRef(): HTMLElement | null {
    const root = this.getDomRef();
    return (root && this._oItemNavigation?.getFocusedDomRef()) ?? root;
  }

  // what a view adds

  /** The user has moved the focus to an item, or has pressed the mouse on the one that has it. */
  _onItemFocus(_index: number, _event: ControlEvent): void {}

  /** A key would lead out of the grid. */
  _handleBorderReached(_event: ControlEvent): void {}

  /** Answers whether a press of the mouse has ended with this. */
  _onMouseRelease(_event: ControlEvent): boolean {
    return false;
  }

  /** A finger has been lifted where it went down. */
  _onFingerTap(_event: ControlEvent): void {}

  // what it can rely on

  _getPrimaryCalendarType(): CalendarType {
    return this.getPrimaryCalendarType() ?? Formatting.getCalendarType();
  }

  /** None where it would repeat the primary one. */
  _getSecondaryCalendarType(): CalendarType | null {
    const type = this.getSecondaryCalendarType();
    return type === this._getPrimaryCalendarType() ? null : type;
  }

  _setLimits(min: DayDate, max: DayDate): this {
    this._oMinDate = this._toDay(min);
    this._oMaxDate = this._toDay(max);
    return this;
  }

  /** A new day in the view's calendar; by default today. */
  _toDay(date?: Date | DayDate | null): DayDate {
    return DayDate.from(date, this._getPrimaryCalendarType());
  }

  _getSelectedDates(): DateRangeItem[] {
    return (this._calendar ?? this).getSelectedDates();
  }

  /** Renders nothing. */
  _addSelectedItem(item = new DateRangeItem()): DateRangeItem {
    (this._calendar ?? this).addAggregation('selectedDates', item, true);
    return item;
  }

  _getItemElements(): HTMLElement[] {
    return this._oItemNavigation?.getItemDomRefs() ?? [];
  }

  /** -1 for what lies in no item. */
  _indexOfItem(target: HTMLElement): number {
    return this._getItemElements().findIndex((item) => item.contains(target));
  }

  /** Points the keys at the items that are in the document now. */
  _initItemNavigation(columns: number, disablingKeys: ('alt' | 'meta')[]): ItemNavigation {
    const root = this.getDomRef();
    const items = [
      ...(root?.querySelectorAll<HTMLElement>('.kawUiCalItem:not(.kawUiCalDummy)') ?? []),
    ];
    this._oItemNavigation ??= this._createItemNavigation();
    return this._oItemNavigation
      .updateReferences(root, items)
      .setColumns(columns, true)
      .setPageSize(items.length)
      .setDisabledModifiers({
        kawnext: disablingKeys,
        kawprevious: disablingKeys,
        kawhome: disablingKeys,
        kawend: disablingKeys.slice(-1),
      });
  }

  _createItemNavigation(): ItemNavigation {
    const navigation = new ItemNavigation().setCycling(false).setHomeEndColumnMode(true, true);
    const onFocus = (fired: Event) => {
      const event: ControlEvent | undefined = fired.getParameter('event');
      const isRepeated = fired.getId() === 'FocusAgain' && event?.type !== 'mousedown';
      if (event && !isRepeated && !event.isMarked('delayedMouseEvent')) {
        this._onItemFocus(fired.getParameter('index'), event);
      }
    };
    navigation.attachEvent('AfterFocus', onFocus);
    navigation.attachEvent('FocusAgain', onFocus);
    navigation.attachEvent('BorderReached', (fired: Event) =>
      this._handleBorderReached(fired.getParameter('event')),
    );
    this.addDelegate(navigation);
    return navigation;
  }
}

export default CalendarView;
