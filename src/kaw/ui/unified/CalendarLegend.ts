/*
 * Builds the entries of a legend and lets focus on one of them filter the days of a calendar.
 * Standard entries are made from a list of names, apart from the entries in `items`, and are
 * rebuilt when that list is set. After each rendering the elements of both kinds, standard ones
 * first, go to a single item navigation. Its focus events lead from a position to an entry, and
 * from there to a type and colour for the calendar whose id is in `_calendarId`. The calendar
 * writes that id while it prepares its own rendering, so until then focus filters nothing.
 */
import Log from '../../base/Log.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import type { Event } from '../base/Event.ts';
import { Control } from '../core/Control.ts';
import { ItemNavigation } from '../core/delegate/ItemNavigation.ts';
import { Element } from '../core/Element.ts';
import followLanguage from '../core/followLanguage.ts';
import type { Calendar } from './Calendar.ts';
import { CalendarLegendItem } from './CalendarLegendItem.ts';
import CalendarLegendRenderer from './CalendarLegendRenderer.ts';
import getText from './getText.ts';
import library, { type CalendarDayType, type StandardCalendarLegendItem } from './library.ts';

/**
 * The keys serve three ends: they are the default of `standardItems`, the names that its setter
 * accepts, and the last part of the ids of the standard entries.
 */
const STANDARD_TEXTS: Record<StandardCalendarLegendItem, string> = {
  Today: 'LEGEND_TODAY',
  Selected: 'LEGEND_SELECTED',
  WorkingDay: 'LEGEND_WORKING_DAY',
  NonWorkingDay: 'LEGEND_NON_WORKING_DAY',
};

/** Explains the colours of a calendar's days. While an entry has the focus, only its days are marked. */
export class CalendarLegend extends Control {
  static {
    declareClass(this, 'kaw.ui.unified.CalendarLegend', {
      metadata: {
        library: 'kaw.ui.unified',
        properties: {
          standardItems: { type: 'string[]', defaultValue: Object.keys(STANDARD_TEXTS) },
          columnWidth: { type: 'kaw.ui.core.CSSSize', defaultValue: '120px' },
        },
        aggregations: {
          items: { type: 'kaw.ui.unified.CalendarLegendItem', singularName: 'item' },
          _standardItems: { type: 'kaw.ui.unified.CalendarLegendItem', visibility: 'hidden' },
        },
        defaultAggregation: 'items',
      },
      renderer: CalendarLegendRenderer,
    });
  }

  /**
   * Made at the first rendering that has entries, so it can still be undefined on exit.
   */
  declare _oItemNavigation: ItemNavigation | undefined;
  /** The calendar that has named this legend last. */
  declare _calendarId: string | undefined;

  constructor(...args: Arguments<CalendarLegend>) {
    super(...args);
  }

  override init(): void {
    this._addStandardItems(this.getStandardItems());
  }

  override exit(): void {
    this._oItemNavigation?.destroy();
  }

  /** Throws for a name that is no `StandardCalendarLegendItem`. */
  setStandardItems(given: string[] | null | undefined): this {
    // A list of just one empty string stands for no entries at all.
    const isEmpty = given?.length === 1 && given[0] === '';
    const names: string[] = this.validateProperty('standardItems', isEmpty ? [] : given);
    // Checked before anything is stored, so a throw leaves the property and the entries as they
    // were.
    const unknown = names.find((name) => !isStandardName(name));
    if (unknown !== undefined) {
      throw new Error(
        `Invalid value '${unknown}'. Property standardItems must contain values from kaw.ui.unified.StandardCalendarLegendItem.`,
      );
    }
    this.setProperty('standardItems', names);
    this._addStandardItems(names, true);
    return this;
  }

  override onAfterRendering(): void {
    this._initItemNavigation();
  }

  _addStandardItems(names: string[], replace = false): void {
    if (replace) {
      // The old entries go first, because an entry's id is built from its name, and a name that
      // stays would be there twice. For the same reason the set below drops repeated names.
      this.destroyAggregation('_standardItems');
    }
    for (const name of new Set(names.filter(isStandardName))) {
      const item = new CalendarLegendItem(this.getId(name));
      followLanguage(item, () => item.setText(getText(STANDARD_TEXTS[name])));
      this.addAggregation('_standardItems', item);
    }
  }

  _getStandardEntries(): CalendarLegendItem[] {
    return this.getAggregation('_standardItems') ?? [];
  }

  /** Entries without a type get the free ones in turn, and after those further numbers. */
  _getItemType(item: CalendarLegendItem, items: CalendarLegendItem[]): string {
    if (item.getType() !== 'None') {
      return item.getType();
    }
    // The position counts only entries without a type, so `items` has to be the full list; a part
    // of it would shift the result. Nothing is stored: once another entry is given a type, those
    // without one can move on.
    const position = items.filter((other) => other.getType() === 'None').indexOf(item);
    if (position < 0) {
      Log.error('Legend item is not in the legend', String(this));
      return item.getType();
    }
    const free = this._getUnusedItemTypes(items);
    const typeCount = Object.keys(library.CalendarDayType).length;
    // If there were 22 day types with 19 of them free, positions 0 to 18 would take the free ones,
    // position 19 would get 22 + 19 - 19 - 1, so `Type21`, and position 20 `Type22`.
    return free[position] ?? `Type${typeCount + position - free.length - 1}`;
  }

  _getUnusedItemTypes(items: CalendarLegendItem[]): CalendarDayType[] {
    // These two are kept back even when no entry has them, so neither is handed out as a free
    // type.
    const used = new Set(['None', 'NonWorking', ...items.map((item) => item.getType())]);
    return Object.values(library.CalendarDayType).filter((type) => !used.has(type));
  }

  _getItemByType(type: string): CalendarLegendItem | undefined {
    const items = this.getItems();
    // Compares the type that an entry ends up with, so those without one of their own are found
    // too. Standard entries are not searched.
    return items.find((item) => this._getItemType(item, items) === type);
  }

  _initItemNavigation(): void {
    // Entries without an element are left out. The renderer drops own entries from the end only,
    // so the positions of the others still match `getItems()`.
    const elements = [...this._getStandardEntries(), ...this.getItems()].flatMap(
      (item) => item.getFocusDomRef() ?? [],
    );
    if (elements.length === 0) {
      return;
    }
    for (const element of elements) {
      element.setAttribute('tabindex', '-1');
    }
    // Kept across renderings, so its listeners and the delegate are added once; only the elements
    // are exchanged, and the focused index returns to 0.
    this._oItemNavigation ??= this._createItemNavigation();
    this._oItemNavigation
      .updateReferences(elements[0].parentElement, elements)
      .setPageSize(elements.length)
      .setFocusedIndex(0);
  }

  _createItemNavigation(): ItemNavigation {
    const navigation = new ItemNavigation().setCycling(false).setDisabledModifiers({
      kawnext: ['alt', 'meta', 'ctrl'],
      kawprevious: ['alt', 'meta', 'ctrl'],
      kawhome: ['alt', 'meta', 'ctrl'],
      kawend: ['meta', 'ctrl'],
    });
    navigation.attachEvent('AfterFocus', (event: Event) => {
      // With four standard entries, index 5 becomes 1, the second own entry. Index 2 becomes -2,
      // where there is no item, so a standard entry lifts the filter.
      const position = event.getParameter('index') - this._getStandardEntries().length;
      this._markOnly(this.getItems()[position]);
    });
    navigation.attachEvent('FocusLeave', () => this._markOnly(undefined));
    this.addDelegate(navigation);
    return navigation;
  }

  _markOnly(item: CalendarLegendItem | undefined): void {
    const calendar: Calendar | undefined = Element.getElementById(this._calendarId);
    // Undefined is passed on as it is and marks all special dates again.
    calendar?._setTypeFilter(
      item && {
        type: this._getItemType(item, this.getItems()),
        color: item.getColor()?.toLowerCase(),
      },
    );
  }
}

export default CalendarLegend;

function isStandardName(name: string): name is StandardCalendarLegendItem {
  // Looks at own keys only, so inherited names such as `toString` are refused.
  return Object.hasOwn(STANDARD_TEXTS, name);
}
