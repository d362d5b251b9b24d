import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Control } from '../core/Control.ts';
import type { ControlEvent } from '../events/ControlEvent.ts';
import './library.ts';
import NavigationBarRenderer from './NavigationBarRenderer.ts';
import type { NavigationItem } from './NavigationItem.ts';

/** Links to the places of an application, in one row that scrolls. One of them is where the user is. */
export class NavigationBar extends Control {
  static {
    const item = { type: 'kaw.ui.commons.NavigationItem' };
    declareClass(this, 'kaw.ui.commons.NavigationBar', {
      metadata: {
        library: 'kaw.ui.commons',
        defaultAggregation: 'items',
        aggregations: { items: { ...item, multiple: true, singularName: 'item', bindable: true } },
        associations: { selectedItem: { ...item, multiple: false } },
        events: {
          /** The user wants to go there. Preventing the default keeps him where he is. */
          select: { allowPreventDefault: true, parameters: { itemId: 'string', item } },
        },
      },
      renderer: NavigationBarRenderer,
    });
  }

  constructor(...args: Arguments<NavigationBar>) {
    super(...args);
  }

  override onAfterRendering(): void {
    this._handleScroll();
  }

  override ontap(event: ControlEvent): void {
    this._handleActivation(event);
  }

  override onkawselect(event: ControlEvent): void {
    this._handleActivation(event);
  }

  /** Counts where the target is the link of an item. */
  _handleActivation(event: ControlEvent): void {
    const item = this._getItem(event.target.id);
    if (item?.getEnabled()) {
      event.preventDefault();
      if (this.fireSelect({ itemId: item.getId(), item })) {
        this.setSelectedItem(item);
      }
    }
  }

  /** Where the user is stays in sight. */
  _handleScroll(): void {
    const selected = this._getItem(this.getSelectedItem());
    selected?.getDomRef()?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }

  /** The user stays where he is when other places come before it. */
  override _holdsUserState(aggregationName: string): boolean {
    return aggregationName === 'items';
  }

  _getItem(id: string | null): NavigationItem | undefined {
    return this.getItems().find((item) => item.getId() === id);
  }
}
export default NavigationBar;
