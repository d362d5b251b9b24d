/** The renderers of derived legends spread this and fill its hooks. */
import type { Element } from '../core/Element.ts';
import type { RendererInterface } from '../core/rendering/RendererInterface.ts';
import type { CalendarLegend } from './CalendarLegend.ts';
import getText from './getText.ts';

/** A legend item, or anything else with a text. */
export type LegendEntry = Element & { getText(): string | null; getColor?(): string | null };

const SQUARE = ['kawUiUnifiedLegendSquareColor'];

const CalendarLegendRenderer = {
  apiVersion: 2,

  // Each step is called through `this`, so that a derived renderer's hooks take effect.
  // `openItems` leaves one element open, which the first `close` here ends; an override has to do
  // the same.
  render(rm: RendererInterface, legend: CalendarLegend): void {
    rm.openStart('div', legend).class('kawUiUnifiedLegend').attr('role', 'list').openEnd();
    this.renderItemsHeader(rm, legend);
    this.openItems(rm, legend);
    this.renderItems(rm, legend);
    this.renderAdditionalItems(rm, legend);
    rm.close('div');
    this.renderAdditionalContent(rm, legend);
    rm.close('div');
  },

  renderItemsHeader(_rm: RendererInterface, _legend: CalendarLegend): void {},

  /** After the legend's own entries, in their columns. */
  renderAdditionalItems(_rm: RendererInterface, _legend: CalendarLegend): void {},

  /** Below those columns. */
  renderAdditionalContent(_rm: RendererInterface, _legend: CalendarLegend): void {},

  /** How many of so many own entries are shown. */
  defineItemsLength(_legend: CalendarLegend, count: number): number {
    // A smaller number cuts entries off at the end: 3 of 5 leaves the first three.
    return count;
  },

  /** Opens an element that holds entries in columns. */
  openItems(rm: RendererInterface, legend: CalendarLegend): void {
    rm.openStart('div').class('kawUiUnifiedLegendItems');
    for (const prefix of ['', '-moz-', '-webkit-']) {
      rm.style(`${prefix}column-width`, legend.getColumnWidth());
    }
    rm.openEnd();
  },

  renderItems(rm: RendererInterface, legend: CalendarLegend): void {
    const standard = legend._getStandardEntries();
    const items = legend.getItems();
    const shown = items.slice(0, this.defineItemsLength(legend, items.length));
    const count = standard.length + shown.length;

    standard.forEach((item, index) => {
      // The id is that of the legend, one separating character and the name. For a legend id of 3
      // characters the name starts at 4, and `Today` gives the class `kawUiUnifiedLegendToday`.
      const name = item.getId().slice(legend.getId().length + 1);
      this.renderLegendItem(rm, `kawUiUnifiedLegend${name}`, item, SQUARE, index + 1, count);
    });
    shown.forEach((item, index) => {
      // Takes all items, not just the shown ones, as the legend does when it filters the calendar;
      // both have to arrive at the same type.
      const typeClass = this.getTypeClass(legend._getItemType(item, items));
      this.renderLegendItem(rm, typeClass, item, SQUARE, standard.length + index + 1, count);
    });
  },

  renderLegendItem(
    rm: RendererInterface,
    typeClass: string,
    entry: LegendEntry,
    colorClasses: string[],
    position?: number,
    count?: number,
  ): void {
    const text = entry.getText() ?? '';
    rm.openStart('div', entry).class('kawUiUnifiedLegendItem').class(typeClass);
    // An empty tooltip also falls back to the text.
    rm.attr('title', entry.getTooltip_AsString() || text);
    rm.accessibilityState({ role: 'listitem', posinset: position, setsize: count }).openEnd();

    rm.openStart('div').class('kawUiUnifiedLegendSquare').openEnd();
    // The entry's own colour is an inline style, so it wins over the background of the classes
    // added below, unless a rule there is marked as important.
    rm.openStart('div').style('background-color', entry.getColor?.());
    for (const name of colorClasses) {
      rm.class(name);
    }
    rm.openEnd().close('div').close('div');

    rm.openStart('div', entry.getId('Text')).class('kawUiUnifiedLegendDescription').openEnd();
    rm.text(text).close('div').close('div');
  },

  getTypeClass(type: string): string {
    // `Type01` gives `kawUiCalLegDayType01`, while `NonWorking` has no such prefix to lose and
    // gives `kawUiCalLegDayTypeNonWorking`.
    return `kawUiCalLegDayType${type.replace(/^Type/, '')}`;
  },

  /** What a day type is called where no legend names it. */
  getTypeAriaText(type: string): string | undefined {
    if (type === 'NonWorking') {
      return getText('LEGEND_NON_WORKING_DAY');
    }
    // The number loses its leading zero: `Type07` is announced with 7. Other types, such as
    // `None`, have no text, so callers must expect undefined.
    return type.startsWith('Type')
      ? getText('LEGEND_UNNAMED_TYPE', Number(type.slice(4)))
      : undefined;
  },
};

export default CalendarLegendRenderer;
