/*
 * Writes the list as a listbox element with one entry per item, separators apart. Opening tag,
 * entry and closing tag are methods of their own, so that SelectRenderer can write a second copy
 * with the same markup. They have to be called in that order, and elementData has to be the same
 * for the tag and its entries.
 */
import type { Item } from '../ui/core/Item.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import coreItems from './inputUtils/coreItems.ts';
import type { SelectList } from './SelectList.ts';
import iconOf from './select/iconOf.ts';
import writeDirection from './shared/writeDirection.ts';
import writeTooltip from './shared/writeTooltip.ts';

export interface OptionState {
  selected: boolean;
  setsize: number;
  posinset: number;
  /** False for a copy that only takes room: it gets no ids and stays out of reach. */
  elementData: boolean;
}

const CSS_CLASS = 'kawMSelectList';
const SELECTED_CLASS = `${CSS_CLASS}ItemBaseSelected`;

const SelectListRenderer = {
  apiVersion: 2,
  CSS_CLASS,
  SELECTED_CLASS,

  render(rm: RendererInterface, list: SelectList): void {
    const items = list
      .getItems()
      .filter((item) => item.getEnabled() || !list.getHideDisabledItems());
    // Separators count neither here nor in posinset. For A, a separator and B, setsize is 2 and B
    // gets posinset 2. Hidden disabled items are already gone, so the numbers fit what is drawn.
    const setsize = items.filter((item) => !coreItems.isSeparator(item)).length;
    const selected = list.getSelectedItem();
    let posinset = 0;

    this.writeOpenListTag(rm, list, { elementData: true });
    for (const item of items) {
      if (coreItems.isSeparator(item)) {
        rm.openStart('li', item).class(`${CSS_CLASS}SeparatorItem`).attr('role', 'separator');
        rm.openEnd().text(item.getText()).close('li');
      } else {
        posinset += 1;
        this.renderItem(rm, item, {
          selected: item === selected,
          setsize,
          posinset,
          elementData: true,
        });
      }
    }
    this.writeCloseListTag(rm);
  },

  writeOpenListTag(
    rm: RendererInterface,
    list: SelectList,
    { elementData }: { elementData: boolean },
  ): void {
    rm.openStart('ul', elementData ? list : null)
      .class(CSS_CLASS)
      .style('width', list.getWidth());
    if (!elementData) {
      rm.attr('aria-hidden', true);
    } else if (list.getProperty('_tabIndex')) {
      rm.attr('tabindex', list.getProperty('_tabIndex'));
    }
    rm.attr('role', 'listbox').openEnd();
  },

  writeCloseListTag(rm: RendererInterface): void {
    rm.close('ul');
  },

  // Taking elementData out leaves just selected, setsize and posinset in state, which is spread
  // into the accessibility state below.
  renderItem(rm: RendererInterface, item: Item, { elementData, ...state }: OptionState): void {
    const icon = iconOf(item);

    rm.openStart('li', elementData ? item : null);
    rm.class(`${CSS_CLASS}ItemBase`).class(`${CSS_CLASS}Item`);
    rm.class(state.selected ? SELECTED_CLASS : '');
    rm.class(item.getEnabled() ? '' : `${CSS_CLASS}ItemBaseDisabled`);
    // A tabindex of -1 lets focus() reach the item, which the keyboard navigation of SelectList
    // needs, while the Tab key passes it by.
    if (elementData && item.getEnabled()) {
      rm.attr('tabindex', -1);
    }
    writeTooltip(rm, item);
    rm.accessibilityState(item, { role: 'option', ...state }).openEnd();
    if (icon) {
      rm.icon(icon, `${CSS_CLASS}ItemIcon`, { id: null });
    }
    rm.openStart('span').class(`${CSS_CLASS}ItemText`);
    writeDirection(rm, item.getTextDirection());
    rm.openEnd().text(item.getText()).close('span').close('li');
  },
};

export default SelectListRenderer;
