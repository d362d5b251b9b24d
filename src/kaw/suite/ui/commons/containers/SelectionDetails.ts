/*
 * A button that opens a popover with one list item for each selected point of a chart. At a press
 * it asks for the chart, reads its selection and the names of its measures, and builds list and
 * popover from scratch. Nothing is kept up to date while the popover is open; the next press
 * replaces it.
 */
import { Button } from '../../../../m/Button.ts';
import { List } from '../../../../m/List.ts';
import { ResponsivePopover } from '../../../../m/ResponsivePopover.ts';
import { StandardListItem } from '../../../../m/StandardListItem.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { NumberFormat } from '../../../../ui/core/format/NumberFormat.ts';
import type { ShownChart } from '../ChartContainer.ts';
import getText from '../util/getText.ts';
import withTexts from '../util/withTexts.ts';

interface Selected {
  data?: Record<string, unknown>;
}

/** Lists what is selected in a chart. */
export class SelectionDetails extends Button {
  static {
    declareClass(this, 'kaw.suite.ui.commons.containers.SelectionDetails', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        aggregations: {
          _popover: { type: 'kaw.m.ResponsivePopover', multiple: false, visibility: 'hidden' },
        },
      },
      renderer: 'kaw.m.ButtonRenderer',
    });
  }

  /** Asked whenever the selection is about to show. */
  declare _getChart: () => ShownChart | undefined;

  constructor(...args: Arguments<SelectionDetails>) {
    super(...args);
  }

  override init(): void {
    super.init();
    // Until the owner puts its own function here, a press shows an empty list.
    this._getChart = () => undefined;
    withTexts(this, { text: 'CHARTCONTAINER_SELECTION_DETAILS' });
    this.attachPress(() => this._open());
  }

  private _open(): void {
    const chart = this._getChart();
    // A chart may lack this method or answer something other than an array; both count as nothing
    // selected.
    const selected = chart?.vizSelection?.();
    const points: Selected[] = Array.isArray(selected) ? selected : [];
    const list = withTexts(new List(), { noDataText: 'CHARTCONTAINER_NOTHING_SELECTED' });

    // Without a dataset the set is empty, and numbers are written as they are, without formatting.
    const measures = new Set(
      chart
        ?.getDataset?.()
        ?.getMeasures()
        .map((one) => one.getName()),
    );
    for (const { data = {} } of points) {
      // The first column gives the title by its value alone, the others the description with their
      // names. With Sales as measure, { Day: 1, "Day.d": "Monday", Sales: 5 } gives the title
      // "Monday" and the description "Sales: 5". A point without data gets an empty title.
      const [[, title] = ['', ''], ...others] = textsOf(data, measures);
      const item = new StandardListItem();
      item.setTitle(title);
      item.setDescription(others.map((entry) => entry.join(': ')).join(', '));
      list.addItem(item);
    }
    // The former popover goes with its list before a new one takes its place; the flag keeps the
    // button from being rendered again for it.
    this.destroyAggregation('_popover', true);
    const popover = new ResponsivePopover({ placement: 'Bottom', content: list });
    popover.setTitle(getText('CHARTCONTAINER_SELECTION_DETAILS'));
    // As a hidden aggregation the popover is destroyed together with the button.
    this.setAggregation('_popover', popover, true);
    popover.openBy(this);
  }
}
export default SelectionDetails;

/** By the names of the columns. A dimension with a text of its own has that in a further entry, as "Day.d". */
function textsOf(data: Record<string, unknown>, measures: Set<string | null>): [string, string][] {
  const numbers = NumberFormat.getFloatInstance();
  // Leaves out "Day.d" only where "Day" is there too; on its own, such a column is listed like any
  // other.
  const unsaid = ['measureNames', ...Object.keys(data).map((name) => `${name}.d`)];
  return Object.entries(data)
    .filter(([name]) => !name.startsWith('_') && !unsaid.includes(name))
    .map(([name, value]) => [
      name,
      measures.has(name)
        ? numbers.format(value as number | null)
        : String(data[`${name}.d`] ?? value),
    ]);
}
