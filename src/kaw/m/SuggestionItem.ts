/*
 * Holds one suggestion and writes it as an option of a list. The item reads its place among its
 * siblings from its parent field, while the caller passes in the search value and whether the item
 * is selected. Text and description go through the same marking function, so both show a match in
 * bold.
 */
import escapeRegExp from '../base/strings/escapeRegExp.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import IconPool from '../ui/core/IconPool.ts';
import { Item } from '../ui/core/Item.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import './library.ts';

/** What a field proposes to its user. */
export class SuggestionItem extends Item {
  static {
    declareClass(this, 'kaw.m.SuggestionItem', {
      metadata: {
        library: 'kaw.m',
        properties: {
          icon: { type: 'string', defaultValue: '' },
          /** A suggestion that can't be chosen is none. */
          enabled: { type: 'boolean', defaultValue: true, visibility: 'hidden' },
          /** Follows the text. */
          description: { type: 'string', group: 'Data', defaultValue: '' },
        },
      },
    });
  }

  constructor(...args: Arguments<SuggestionItem>) {
    super(...args);
  }

  getSuggestionText(): string {
    return this.getText();
  }

  /** Writes an item as an option of the list of a search field, with the search value in bold. */
  render(
    rm: RendererInterface,
    item: SuggestionItem,
    searchValue: string,
    selected: boolean,
  ): void {
    const field = item.getParent<Item & { getSuggestionItems(): Item[] }>();
    // Without a parent the item counts as its own only sibling and is written as option 1 of 1.
    const siblings = field?.getSuggestionItems() ?? [item];
    const text = item.getText();

    rm.openStart('li', item).class('kawMSuLI').class('kawMSelectListItem');
    rm.class('kawMSelectListItemBase').class('kawMSelectListItemBaseHoverable');
    if (selected) {
      rm.class('kawMSelectListItemBaseSelected');
      // Writing a selected item also changes the page: the field's focus element, if there is one,
      // now names this option as the active one.
      field?.getFocusDomRef()?.setAttribute('aria-activedescendant', item.getId());
    }
    // `indexOf` counts from 0 but posinset from 1: the third of five items gets posinset 3 and
    // setsize 5.
    const posinset = siblings.indexOf(item) + 1;
    rm.accessibilityState({ role: 'option', posinset, setsize: siblings.length, selected });
    rm.openEnd();
    if (item.getIcon()) {
      IconPool.insertFontFaceStyle();
      rm.icon(item.getIcon(), 'kawMSuggestionItemIcon');
    }
    rm.openStart('span').openEnd();
    writeMarked(rm, text, searchValue);
    if (item.getDescription()) {
      rm.text(text && ' ')
        .openStart('i')
        .class('kawMSFSItemDescr')
        .openEnd();
      writeMarked(rm, item.getDescription(), searchValue);
      rm.close('i');
    }
    rm.close('span').close('li');
  }
}
export default SuggestionItem;

function writeMarked(rm: RendererInterface, text: string, searchValue: string): void {
  // Escaping lets signs such as "." match only themselves. Just the first match counts, whatever
  // its case: "ER" in "Berlin" is found at 1, which gives "B", a bold "er" and then "lin" from 3.
  const match = searchValue ? new RegExp(escapeRegExp(searchValue), 'i').exec(text) : null;
  if (match) {
    rm.text(text.slice(0, match.index)).openStart('b').openEnd().text(match[0]).close('b');
  }
  rm.text(text.slice(match ? match.index + match[0].length : 0));
}
