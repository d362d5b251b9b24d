/*
 * Gives the second DOM element of a table row its own event handling, then hands a fixed set of
 * touch, key and focus events on to the row, which is its parent. Hovering isn't handed on: it is
 * shown as a class on the row's own element.
 */
import { declareClass } from '../../ui/base/declareClass.ts';
import type { Arguments } from '../../ui/base/declared.ts';
import { Element } from '../../ui/core/Element.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import isRealEnterOrLeave from '../../ui/events/isRealEnterOrLeave.ts';
import type { ColumnListItem } from '../ColumnListItem.ts';

// biome-ignore format: a list of words
const FORWARDED = new Set([
  'touchstart', 'touchmove', 'touchend', 'touchcancel', 'tap', 'contextmenu',
  'kawup', 'kawdown', 'keydown', 'focusin', 'focusout',
]);

/** The second element of a table's row, which shows the columns that have no room. It acts as part of the row. */
export class PopinRow extends Element {
  static {
    declareClass(this, 'kaw.m.table.PopinRow', { metadata: { library: 'kaw.m' } });
  }

  constructor(...args: Arguments<PopinRow>) {
    super(...args);
  }

  override _handleEvent(event: ControlEvent): void {
    super._handleEvent(event);
    // The row gets the very same event object, after this element's own handlers have run.
    if (FORWARDED.has(event.type)) {
      this._getRow()._handleEvent(event);
    }
  }

  override onmouseover(event: ControlEvent): void {
    this._showHover(event, true);
  }

  override onmouseout(event: ControlEvent): void {
    this._showHover(event, false);
  }

  _showHover(event: ControlEvent, isOver: boolean): void {
    const row = this._getRow();
    // The browser also sends mouseover and mouseout while the pointer moves between elements
    // inside, and these must not toggle the class.
    if (row.isActionable(true) && isRealEnterOrLeave(event, event.currentTarget)) {
      row.getDomRef()?.classList.toggle('kawMPopinHovered', isOver);
    }
  }

  _getRow(): ColumnListItem {
    // Forwarding and hovering both need a parent, so events must not reach this element while it
    // has none.
    return this.getParent<ColumnListItem>()!;
  }
}
export default PopinRow;
