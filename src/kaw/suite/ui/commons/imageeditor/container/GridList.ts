import { List } from '../../../../../m/List.ts';
import type { ItemNavigation } from '../../../../../ui/core/delegate/ItemNavigation.ts';

/** A list in two columns, for the arrow keys too. */
export class GridList extends List {
  override setNavigationItems(navigation: ItemNavigation, root: HTMLElement): void {
    super.setNavigationItems(navigation, root);
    navigation.setColumns(2);
  }
}
export default GridList;
