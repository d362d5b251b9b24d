/*
 * Fills a block supplied by the bar with the name, count and value of one filter, and turns clicks
 * into request events that carry the item. Everything is read once in the constructor, so a
 * changed item needs a new renderer. The renderer takes over the block and removes it when
 * destroyed.
 */
import CSSConst from '../common/constants/CSSConst.ts';
import EventDispatcher from '../common/EventDispatcher.ts';
import createPart from '../common/utils/createPart.ts';
import FilterBarEvent from './FilterBarEvent.ts';
import type { FilterItem } from './FilterItem.ts';

const { FILTERBAR_PREFIX: BAR, COMMON_PREFIX } = CSSConst;

/** Shows one filter. A click asks to edit it, and one on its icon to remove it. */
export class FilterItemRenderer extends EventDispatcher {
  private readonly _block$: JQuery<HTMLElement>;

  constructor(item: FilterItem, block$: JQuery<HTMLElement>, informationTooltip?: string) {
    super();
    const ask = (type: string) =>
      this._dispatchEvent(new FilterBarEvent(type, this, { filterItem: item }));
    const name$ = createPart(`${BAR}filter-item-text`, 'span')
      .attr('id', 'filterName')
      .text(item.displayName());
    // A count of 3 reads "(3)"; 0 leaves the element empty.
    const count$ = createPart(`${BAR}filter-item-info`, 'span')
      .attr('id', 'countInfo')
      .text(item.valueCount() > 0 ? `(${item.valueCount()})` : '');
    const value$ = createPart(`${BAR}filter-values`, 'span')
      .addClass(item.valueCssClass() ?? '')
      .text(item.displayValue());

    this._block$ = block$
      .addClass(`${BAR}filter-item ${item.cssClass() ?? ''}`)
      .attr('title', `${item.displayName()} ${item.displayValue()}`)
      .append(createPart(`${BAR}filter-title`).append(name$, count$), value$)
      .on('click', () => ask(FilterBarEvent.REQUEST_EDIT_FILTER));
    // Compared with undefined, so an empty tooltip still gets its icon.
    if (informationTooltip !== undefined) {
      block$.append(createPart(`${BAR}information-icon`, 'span').attr('title', informationTooltip));
    }
    if (!item.disableRemoval()) {
      const remove$ = createPart(`${BAR}delete-icon ${COMMON_PREFIX}icon`, 'span');
      remove$.on('click', (event) => {
        // The icon lies inside the block, whose own handler would otherwise ask to edit the filter
        // as well.
        event.stopPropagation();
        ask(FilterBarEvent.REQUEST_REMOVE_FILTER);
      });
      block$.append(remove$);
    }
  }

  destroy(): void {
    this.removeAllEventListeners();
    // Removing the block through jQuery also drops the click handlers bound to it.
    this._block$.remove();
  }
}
export default FilterItemRenderer;
