/** The menu items that stand for actions of a card. */
import type { MenuItem } from '../../../../m/MenuItem.ts';
import { CardActions } from '../../cards/actions/CardActions.ts';
import type { CardMenuAction } from '../../manifest.ts';
import cardLog from '../../util/cardLog.ts';
import type { Card } from '../../widgets/Card.ts';

const menuItems = {
  /** The action is asked for again at each press. An item that opens a submenu fires none. */
  create(card: Card, getAction: () => CardMenuAction, subItems: MenuItem[]): MenuItem {
    const Item = kaw.ui.requireSync('kaw/m/MenuItem');
    const item: MenuItem = new Item({ items: subItems });

    item.attachPress(() => {
      if (item.getItems().length === 0) {
        const { enabled, ...action } = getAction();
        const { parameters } = action;
        CardActions.fireAction({
          card,
          host: card.getHostInstance(),
          action,
          parameters,
          source: item,
        });
      }
    });
    return menuItems.label(item, getAction());
  },

  label(item: MenuItem, { icon, text, tooltip, startsSection }: CardMenuAction): MenuItem {
    return item.setIcon(icon).setText(text).setTooltip(tooltip).setStartsSection(startsSection);
  },

  /**
   * Enables and shows the item as its action says: at once, but for what a function promises. Where
   * that function fails, the item stays as it is.
   */
  async applyStates(
    item: MenuItem,
    { enabled, visible }: CardMenuAction,
    card: Card,
  ): Promise<void> {
    await Promise.all([
      applyState(enabled, card, (isOn) => item.setEnabled(isOn)),
      applyState(visible, card, (isOn) => item.setVisible(isOn)),
    ]);
  },
};

export default menuItems;

async function applyState(
  state: CardMenuAction['enabled'],
  card: Card,
  set: (isOn: boolean) => void,
): Promise<void> {
  try {
    const answer = typeof state === 'function' ? state(card) : state;
    const value = answer && typeof answer === 'object' ? await answer : answer;
    set(!!(value ?? true));
  } catch (error) {
    cardLog.error('The state of a menu action could not be determined', error);
  }
}
