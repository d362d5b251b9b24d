/** The filter dialog of a timeline. It opens with the filters in force, and changes them only when confirmed. */
import { ViewSettingsCustomItem } from '../../../../m/ViewSettingsCustomItem.ts';
import { ViewSettingsDialog } from '../../../../m/ViewSettingsDialog.ts';
import { ViewSettingsFilterItem } from '../../../../m/ViewSettingsFilterItem.ts';
import { ViewSettingsItem } from '../../../../m/ViewSettingsItem.ts';
import type { Timeline } from '../Timeline.ts';
import withTexts from '../util/withTexts.ts';
import type { FilterValue } from './Filters.ts';
import { RangePage } from './RangePage.ts';

export class FilterDialog {
  private readonly timeline: Timeline;
  private readonly range: RangePage;
  private rangeItem: ViewSettingsCustomItem | undefined;
  /**
   * Filled anew at each opening. An item holds its key only as a string, so the map keeps the raw
   * one: for the key 5 the item has '5', while the filters get 5 back and can compare it strictly
   * with an entry's value.
   */
  private values = new Map<ViewSettingsItem, FilterValue>();

  constructor(timeline: Timeline) {
    this.timeline = timeline;
    // The item's filter count becomes 1 for a narrowed range and 0 otherwise. While the time
    // filter is not offered, there is no item and the call does nothing.
    this.range = new RangePage(timeline, (isNarrowed) =>
      this.rangeItem?.setFilterCount(Number(isNarrowed)),
    );
    this.setUp();
  }

  /** Destroys the dialog that was there. The controls of the range page stay. */
  setUp(): void {
    this.timeline._objects.register(
      'FilterContent',
      () =>
        new ViewSettingsDialog({
          confirm: () => this.confirm(),
          resetFilters: () => this.rangeItem && this.range.reset(),
        }),
    );
  }

  open(): void {
    const { timeline } = this;
    const dialog = timeline._objects.getObject('FilterContent').destroyFilterItems();
    this.values = new Map();
    this.rangeItem = undefined;

    if (timeline.getShowItemFilter()) {
      dialog.addFilterItem(this.createValuesPage());
    }
    if (timeline.getShowTimeFilter()) {
      this.rangeItem = withTexts(new ViewSettingsCustomItem({ key: 'range' }), {
        text: 'TIMELINE_RANGE_SELECTION',
      });
      dialog.addFilterItem(
        this.rangeItem.setCustomControl(timeline._objects.getObject('RangePanel')),
      );
      this.range.show();
    }
    dialog.open();
  }

  private createValuesPage(): ViewSettingsFilterItem {
    const filters = this.timeline._filters;
    const chosen = new Set(filters.chosen.map(({ key }) => key));
    for (const { key, text } of filters.getValues()) {
      const item = new ViewSettingsItem({ selected: chosen.has(key) });
      this.values.set(item.setKey(String(key)).setText(String(text || key)), {
        key,
        text: text || key,
      });
    }
    const page = new ViewSettingsFilterItem({ key: 'items', items: [...this.values.keys()] });
    return page.setText(this.timeline._getFilterTitle());
  }

  private confirm(): void {
    const filters = this.timeline._filters;
    // Must come before the filter calls below, since both read the start and end dates.
    const hasNewRange = !!this.rangeItem && this.range.confirm();

    if (this.timeline.getShowItemFilter()) {
      // With nothing selected the list is empty, which sets no data filter, so entries of any
      // value pass.
      filters.chosen = [...this.values]
        .filter(([item]) => item.getSelected())
        .map(([, value]) => value);
      filters.rangeMessage = hasNewRange ? '' : filters.rangeMessage;
      // Without the flag, the time filter would leave the binding. A range confirmed earlier
      // therefore goes along even when only the values have changed.
      filters.filterData(!!filters.startDate);
    } else if (hasNewRange) {
      // Chosen values are not touched here, and without a new range confirming applies nothing.
      filters.filterRange();
    }
  }
}

export default FilterDialog;
