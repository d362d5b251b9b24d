import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Element } from '../ui/core/Element.ts';
import type { Item } from '../ui/core/Item.ts';
import type { UIArea } from '../ui/core/UIArea.ts';
import { Button } from './Button.ts';
import { OverflowToolbar } from './OverflowToolbar.ts';
import { SelectionDetailsListItem } from './SelectionDetailsListItem.ts';
import { ToolbarSpacer } from './ToolbarSpacer.ts';

// biome-ignore format: the names read best in groups
const FACADE_METHODS = [
  'addCustomData', 'getCustomData', 'indexOfCustomData', 'insertCustomData',
  'removeCustomData', 'removeAllCustomData', 'destroyCustomData', 'data',
  'addEventDelegate', 'removeEventDelegate',
  'setEnableNav', 'getEnableNav', 'addAction', 'removeAction',
] as const;

export type SelectionDetailsItemFacade = Pick<
  SelectionDetailsItem,
  (typeof FACADE_METHODS)[number]
>;

/**
 * The details of one selected object: lines of values, and what can be done with it. Whoever lists
 * the entry shows its row, and hears of presses by the events "_navigate" and "_actionPress".
 */
export class SelectionDetailsItem extends Element {
  static {
    declareClass(this, 'kaw.m.SelectionDetailsItem', {
      metadata: {
        library: 'kaw.m',
        properties: { enableNav: { type: 'boolean', group: 'Behavior', defaultValue: false } },
        aggregations: {
          lines: { type: 'kaw.m.SelectionDetailsItemLine', multiple: true, bindable: true },
          actions: { type: 'kaw.ui.core.Item', multiple: true },
          _overflowToolbar: {
            type: 'kaw.m.OverflowToolbar',
            multiple: false,
            visibility: 'hidden',
          },
        },
      },
    });
    this.prototype._aFacadeMethods = FACADE_METHODS;
  }

  declare _aFacadeMethods: typeof FACADE_METHODS;
  declare _oListItem: SelectionDetailsListItem | undefined;
  /** In the order of the toolbar. */
  declare _buttons: Map<Item, Button>;

  constructor(...args: Arguments<SelectionDetailsItem>) {
    super(...args);
  }

  override init(): void {
    this._buttons = new Map();
  }

  override exit(): void {
    this._oListItem?.destroy();
    this._oListItem = undefined;
  }

  /** What the application may use of an entry that somebody else has made. */
  getFacade(): SelectionDetailsItemFacade {
    return this._createFacade(this._aFacadeMethods) as SelectionDetailsItemFacade;
  }

  /** The row is somebody else's child, so changes don't reach it on their own. */
  override invalidate(): void {
    this._oListItem?.invalidate();
  }

  /** The toolbar is shown where the row is. */
  override getUIArea(): UIArea | null {
    return this._oListItem?.getUIArea() ?? super.getUIArea();
  }

  /** A row that went with its list is made anew. */
  _getListItem(): SelectionDetailsListItem {
    if (!this._oListItem || this._oListItem.isDestroyed()) {
      this._oListItem = new SelectionDetailsListItem({
        press: () => this._onSelectionDetailsListItemPress(),
      });
      this._oListItem._parentElement = this;
    }
    return this._oListItem;
  }

  _onSelectionDetailsListItemPress(): void {
    this.fireEvent('_navigate');
  }

  /** The buttons stay, and with them the focus, as long as the actions are the same. */
  _updateToolbar(): void {
    const actions = this.getActions();
    const shown = [...this._buttons.keys()];
    if (actions.length !== shown.length || actions.some((action, at) => action !== shown[at])) {
      this._createToolbar(actions);
    }
    for (const [action, button] of this._buttons) {
      button.setText(action.getText()).setEnabled(action.getEnabled());
    }
  }

  _createToolbar(actions: Item[]): void {
    this.destroyAggregation('_overflowToolbar', true);
    this._buttons.clear();
    for (const action of actions) {
      const press = () => this.fireEvent('_actionPress', { action });
      this._buttons.set(action, new Button({ type: 'Transparent', press }));
    }
    if (actions.length > 0) {
      const content = [new ToolbarSpacer(), ...this._buttons.values()];
      this.setAggregation('_overflowToolbar', new OverflowToolbar({ content }), true);
    }
  }
}

export default SelectionDetailsItem;
