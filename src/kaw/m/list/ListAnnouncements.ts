/** What screen readers say as the focus moves through a list. All lists share one hidden text for that. */
import type { Control } from '../../ui/core/Control.ts';
import ControlBehavior from '../../ui/core/ControlBehavior.ts';
import { InvisibleText } from '../../ui/core/InvisibleText.ts';
import LabelEnablement from '../../ui/core/LabelEnablement.ts';
import jQuery from '../../ui/dom/jquery/Aria.ts';
import type { ListBase } from '../ListBase.ts';
import type { ListItemBase } from '../ListItemBase.ts';
import getText from '../shared/getText.ts';
import accessibilityText from './accessibilityText.ts';

/**
 * Holds the latest announcement of whichever list spoke last, so its content must not be relied on
 * later.
 */
let sharedText: InvisibleText | undefined;

/**
 * Builds a text for a row or for the empty list, writes it into the shared element and links that
 * to the focused element as a label. takeBack undoes the link, not the text.
 */
export class ListAnnouncements {
  readonly _list: ListBase;
  /** The focus has just entered: the list itself is described first. */
  bAnnounceDetails = false;
  /**
   * The row that is styled as focused while the real focus is outside the list.
   */
  _oLastFakeFocusedItem: ListItemBase | undefined;

  constructor(list: ListBase) {
    this._list = list;
  }

  /**
   * Made on first use, and again if the former one has been destroyed.
   */
  static getInvisibleText(): InvisibleText {
    if (!sharedText || sharedText.isDestroyed()) {
      sharedText = new InvisibleText().toStatic();
    }
    return sharedText;
  }

  getStates(): string {
    const list = this._list;
    const mode = list.getMode();
    if (list._getRows().length === 0) {
      return '';
    }
    const selectable = mode === 'MultiSelect' ? 'LIST_MULTISELECTABLE' : 'LIST_SELECTABLE';
    // Each state brings its own separator and a missing one becomes an empty string, so they join
    // without gaps: "Deletable . Grouped . ", for example.
    const states = [
      mode === 'Delete' && 'LIST_DELETABLE',
      list._selection.isOn() && list.getAriaRole() === 'list' && selectable,
      list.isGrouped() && 'LIST_GROUPED',
    ].map((key) => (key ? `${getText(key)} . ` : ''));
    return (
      (LabelEnablement.isRequired(list) ? `${getText('LIST_REQUIRED')} ` : '') + states.join('')
    );
  }

  getDescription(): string {
    return this.getStates().trim();
  }

  say(text: string, element?: Element | null, prepend?: boolean): void {
    const details = this.bAnnounceDetails ? this.getDescription() : '';
    const id = ListAnnouncements.getInvisibleText().setText(`${details} ${text}`.trim()).getId();
    // Cleared after the description is read, so the list is described once per entry and not again
    // with each row.
    this.bAnnounceDetails = false;
    // Without an element the focused one gets the label; the empty array makes the call do nothing
    // if there is none.
    jQuery(element ?? document.activeElement ?? []).addAriaLabelledBy(id, prepend);
  }

  takeBack(element: Element | null): void {
    // Reads the variable directly, since getInvisibleText would create a text just to remove it.
    if (sharedText && element) {
      jQuery(element).removeAriaLabelledBy(sharedText.getId());
    }
  }

  sayRow(row: ListItemBase): void {
    const { type, description } = row.getAccessibilityInfo();
    const { posinset, setsize } = this._list.getAccessbilityPosition(row);
    const position =
      this._list.isA('kaw.m.Table') && getText('LIST_ITEM_POSITION', posinset, setsize);
    // Outside tables the position is false and is filtered out, like an empty description, so no
    // stray separators are spoken.
    this.say([type, position, description].filter(Boolean).join(' . '), row.getDomRef());
  }

  sayNoData(element: Element): void {
    const noData: Control | string = this._list.getNoData() || this._list.getNoDataText();
    this.say(typeof noData === 'string' ? noData : accessibilityText.ofControl(noData), element);
  }

  onRowFocus(row: ListItemBase): void {
    if (!ControlBehavior.isAccessibilityEnabled()) {
      return;
    }
    // Asks only whether the row has such a method. Other rows are pointed to by id from the
    // navigation root.
    if (row.getContentAnnouncement) {
      this._list.setInvisibleTextAssociation(row);
    } else {
      this._list.getNavigationRoot()?.setAttribute('aria-activedescendant', row.getId());
    }
  }

  setFakeFocus(row?: ListItemBase | null): void {
    // The former row is cleared first, even if no new one follows, so at most one row looks
    // focused.
    const former = this._oLastFakeFocusedItem;
    this._oLastFakeFocusedItem = undefined;
    if (former) {
      this.takeBack(former.removeStyleClass('kawMLIBFocused').getDomRef());
    }
    if (row && !this._list.getDomRef()?.contains(document.activeElement)) {
      this._oLastFakeFocusedItem = row.addStyleClass('kawMLIBFocused');
      // A row that isn't rendered gets the style, but has no element to label yet.
      if (row.getDomRef()) {
        this._list.setInvisibleTextAssociation(row);
      }
    }
  }
}
export default ListAnnouncements;
