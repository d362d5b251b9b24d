/**
 * The overflow button of a card header, and its menu with the actions of host and extension and the
 * card's action definitions. It is visible while one of them is. The menu is loaded when it is first
 * opened; until then the toolbar keeps the items itself.
 */
import '../library.ts';
import type { Button } from '../../../m/Button.ts';
import type { Menu } from '../../../m/Menu.ts';
import type { MenuItem } from '../../../m/MenuItem.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { Control } from '../../core/Control.ts';
import { Element } from '../../core/Element.ts';
import followLanguage from '../../core/followLanguage.ts';
import type { CardMenuAction } from '../manifest.ts';
import cardText from '../util/cardText.ts';
import type { Card } from '../widgets/Card.ts';
import ActionsToolbarRenderer from './ActionsToolbarRenderer.ts';
import { DefinitionItems } from './actionsToolbar/DefinitionItems.ts';
import menuItems from './actionsToolbar/menuItems.ts';

export class ActionsToolbar extends Control {
  static {
    declareClass(this, 'kaw.ui.integration.controls.ActionsToolbar', {
      metadata: {
        library: 'kaw.ui.integration',
        aggregations: {
          actionDefinitions: {
            type: 'kaw.ui.integration.ActionDefinition',
            multiple: true,
            singularName: 'actionDefinition',
          },
          _toolbar: { type: 'kaw.m.Button', multiple: false, visibility: 'hidden' },
          _actionsMenu: { type: 'kaw.m.Menu', multiple: false, visibility: 'hidden' },
          _waitingItems: { type: 'kaw.m.MenuItem', multiple: true, visibility: 'hidden' },
        },
        associations: { card: { type: 'kaw.ui.integration.widgets.Card' } },
      },
      renderer: ActionsToolbarRenderer,
    });
  }

  /** The actions of host and extension that the menu has been built from, and their items. */
  declare _aActions: CardMenuAction[];
  /**
   * The top level only. Items of submenus are handed to the item above them when that is created.
   */
  declare _aMenuItems: MenuItem[];
  declare _definitionItems: DefinitionItems;

  constructor(...args: Arguments<ActionsToolbar>) {
    super(...args);
  }

  override init(): void {
    this._aActions = [];
    this._aMenuItems = [];
    this._definitionItems = new DefinitionItems(this);
    // Stays hidden until `_updateVisibility` finds a visible item.
    this.setVisible(false);
  }

  override exit(): void {
    this._definitionItems.destroy();
  }

  getCardInstance(): Card {
    // The `card` association has to be set before this is called, as the result is taken to exist.
    return Element.getElementById<Card>(this.getCard())!;
  }

  /** Replaces the items of host and extension. Those of action definitions stay. */
  initializeContent(card: Card): void {
    // One promise for each item at any depth, so that the visibility of the toolbar can wait for
    // all of them.
    const states: Promise<void>[] = [];
    const build = (action: CardMenuAction): MenuItem => {
      // The nested items are built first, as they are an argument of the call. An action without
      // `actions` gets an empty list.
      const item = menuItems.create(card, () => action, action.actions?.map(build) ?? []);
      // Each item starts hidden, and `applyStates` gets it in that state.
      states.push(menuItems.applyStates(item.setVisible(false), action, card));
      return item;
    };

    // The former items have to go before `_aMenuItems` is given the new ones, or nothing here
    // would still refer to them.
    for (const item of this._aMenuItems) {
      item.destroy();
    }
    this._aActions = card._getMenuActions();
    this._aMenuItems = this._aActions.map(build);
    for (const item of this._aMenuItems) {
      // The length is read anew for each item, so each goes to the end: with two items there
      // already, the new ones get the indexes 2, 3 and so on, in the order of the actions.
      this._insertItem(item, this.getItems().length);
    }
    // The toolbar can be destroyed while the states are pending, and must not be touched then.
    Promise.all(states).then(() => this.isDestroyed() || this._updateVisibility());
  }

  /** The top level of the menu. */
  getItems(): MenuItem[] {
    // The menu counts as soon as it exists, even if it is empty; before that, the waiting items
    // do. With neither, the list is empty.
    const items =
      this.getAggregation('_actionsMenu')?.getItems() ?? this.getAggregation('_waitingItems');
    return (items ?? []) as MenuItem[];
  }

  /**
   * Puts the item where `getItems` looks for it, so callers need not know whether the menu exists
   * yet.
   */
  _insertItem(item: MenuItem, index: number): void {
    const menu = this.getAggregation('_actionsMenu');
    if (menu) {
      menu.insertItem(item, index);
    } else {
      this.insertAggregation('_waitingItems', item, index, true);
    }
  }

  _updateVisibility(): void {
    // Only the top level decides: a visible item in the submenu of a hidden one doesn't show the
    // toolbar.
    this.setVisible(this.getItems().some((item) => item.getVisible()));
  }

  /**
   * Creates the button at the first call and keeps it in the aggregation, so rendering and `_open`
   * get the same one.
   */
  _getToolbar(): Button {
    let button = this.getAggregation('_toolbar');
    if (!button) {
      button = new (kaw.ui.requireSync('kaw/m/Button'))(this.getId('overflowButton'), {
        icon: 'kaw-icon://overflow',
        type: 'Transparent',
        ariaHasPopup: 'Menu',
        // The menu is asked for only at the press, which puts off loading its module until then.
        press: () => this._open(),
      });
      followLanguage(button, (created) =>
        created.setTooltip(cardText('CARD_ACTIONS_OVERFLOW_BUTTON_TOOLTIP')),
      );
      this.setAggregation('_toolbar', button, true);
    }
    return button;
  }

  _getMenu(): Menu {
    let menu = this.getAggregation('_actionsMenu');
    if (!menu) {
      // `getItems` has to run before the aggregation is set, while it still gives the waiting
      // items. Once the menu is set, `getItems` and `_insertItem` work on the menu instead.
      menu = new (kaw.ui.requireSync('kaw/m/Menu'))({ items: this.getItems() });
      this.setAggregation('_actionsMenu', menu.setTitle(cardText('CARD_ACTIONS')), true);
    }
    return menu;
  }

  _open(): void {
    this._getMenu().openBy(this._getToolbar());
  }
}

export default ActionsToolbar;
