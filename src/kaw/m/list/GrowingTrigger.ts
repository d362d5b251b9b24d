/*
 * Writes a button-like row with empty places for a count and a spoken message, then fills and
 * switches these straight in the document. The renderer derives the element ids from the trigger's
 * own id, while the methods look them up through the list with suffixes such as triggerInfo, so
 * both sides must keep matching. Showing, waiting and hiding all pass through _showState, which
 * also marks the list itself. Key events end in the press event; loading the page is left to
 * whoever listens.
 */
import { declareClass } from '../../ui/base/declareClass.ts';
import type { Arguments } from '../../ui/base/declared.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import Geometry from '../../ui/dom/Geometry.ts';
import nextFrame from '../../ui/dom/nextFrame.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import { CustomListItem } from '../CustomListItem.ts';
import CustomListItemRenderer from '../CustomListItemRenderer.ts';
import type { ListBase } from '../ListBase.ts';
import getText from '../shared/getText.ts';
import pressKeys from '../shared/pressKeys.ts';
import type { Table } from '../Table.ts';

const renderer = CustomListItemRenderer.extend('kaw.m.list.GrowingTriggerRenderer', {
  // Adds nothing, which leaves the role and the labels to renderTabIndex.
  getAccessibilityState: () => ({}),

  renderTabIndex(rm: RendererInterface, trigger: GrowingTrigger): void {
    rm.attr('tabindex', '0').attr('role', 'button');
    // Both ids belong to elements that renderLIContent writes, so their suffixes must change
    // together.
    rm.attr('aria-labelledby', `${trigger.getId()}Text`);
    rm.attr('aria-describedby', `${trigger.getId()}Message`);
  },

  renderLIContent(rm: RendererInterface, trigger: GrowingTrigger): void {
    const id = trigger.getId();
    // An empty text of the list also falls back to the translated default.
    const text = trigger._getOwner().getGrowingTriggerText() || getText('LOAD_MORE_DATA');

    rm.openStart('div').class('kawMGrowingListTrigger').openEnd();
    rm.openStart('div').class('kawMSLIDiv').class('kawMGrowingListTriggerText').openEnd();
    rm.openStart('span', `${id}Text`).class('kawMSLITitle').openEnd().text(text).close('span');
    rm.close('div');
    rm.openStart('div', `${id}Info`)
      .class('kawMGrowingListDescription')
      .class('kawMSLIDescription');
    rm.openEnd().close('div');
    rm.openStart('div', `${id}Message`).class('kawUiInvisibleText').openEnd().close('div');
    rm.close('div');
  },
});

/** The row that loads the next page of a growing list. It changes in the document, without a rendering. */
export class GrowingTrigger extends CustomListItem {
  static {
    declareClass(this, 'kaw.m.list.GrowingTrigger', { metadata: { library: 'kaw.m' }, renderer });
  }

  /**
   * With declare no field is emitted, so values set while the base constructor runs aren't
   * overwritten with undefined afterwards.
   */
  declare _isShown: boolean;
  declare _bPressedSpace: boolean;
  declare _bPressedEscapeOrShift: boolean;

  constructor(...args: Arguments<GrowingTrigger>) {
    super(...args);
  }

  override init(): void {
    this.TagName = 'div';
    this.setType('Active').setBusyIndicatorDelay(0);
  }

  /** It is none of the list's rows. */
  override getList(): undefined {
    return undefined;
  }

  /** The total is absent while the binding doesn't know it. Where the user scrolls for more, only paper shows it. */
  show(count: number, total: number | undefined, isOnScreen: boolean): void {
    const list = this._getOwner();
    const withCount = list.isA('kaw.m.Table')
      ? 'LOAD_MORE_ROWS_ACC_WITH_COUNT'
      : 'LOAD_MORE_DATA_ACC_WITH_COUNT';
    const info = list.getDomRef('triggerInfo');

    // Ends a busy state that showBusy has begun, too.
    this._showState(isOnScreen, false);
    // With 20 of 100 entries this reads "[ 20 / 100 ]". A total of 0 is still a known one; only
    // undefined empties the text.
    if (info) {
      info.style.display = total === undefined ? '' : 'block';
      info.textContent = total === undefined ? '' : `[ ${count} / ${total} ]`;
    }
    list
      .getDomRef('triggerMessage')
      ?.replaceChildren(
        total === undefined ? getText('LOAD_MORE_DATA_ACC') : getText(withCount, count, total),
      );
    // The widths are measured a frame later. The element may be gone by then, which _spanColumns
    // checks itself.
    if (isTable(list) && list.shouldRenderDummyColumn() && !list.hasPopin()) {
      nextFrame(() => this._spanColumns(list));
    }
  }

  /**
   * Makes the row visible even where show has left it hidden, so that the user sees the loading.
   */
  showBusy(): void {
    this.setActive(false);
    this._showState(true, true);
  }

  hide(): void {
    this._showState(false, false);
    this._getOwner().getDomRef('triggerInfo')?.replaceChildren();
  }

  override onkeydown(event: ControlEvent): void {
    if (pressKeys.pressesOnDown(this, event)) {
      event.preventDefault();
      this.firePress();
    }
    // Once Shift has joined a held Space, the flag stays set through further keydowns: letting go
    // of Shift alone doesn't make the row look active again.
    this._bPressedEscapeOrShift ||= this._bPressedSpace && !!event.shiftKey;
    this.setActive(!!this._bPressedSpace && !this._bPressedEscapeOrShift);
  }

  override onkeyup(event: ControlEvent): void {
    this.setActive(false);
    if (pressKeys.pressesOnUp(this, event)) {
      this.firePress();
    }
    pressKeys.reset(this);
  }

  /**
   * The row must be in its list before it is shown, hidden or rendered, as the callers use the
   * parent unchecked.
   */
  _getOwner(): ListBase {
    return this.getParent<ListBase>()!;
  }

  /**
   * The flag is kept even while nothing is rendered; the document is changed only where its
   * elements exist.
   */
  _showState(isShown: boolean, isBusy: boolean): void {
    const list = this._getOwner();
    this._isShown = isShown;
    this.setBusy(isBusy).toggleStyleClass('kawMGrowingListBusyIndicatorVisible', isBusy);
    // An empty value removes the inline display, so the style sheet decides again.
    list.getDomRef('triggerList')?.style.setProperty('display', isShown ? '' : 'none');
    list.getDomRef('listUl')?.classList.toggle('kawMListHasGrowing', isShown);
  }

  /** As wide as the columns, without the dummy one that takes the rest of the room. */
  _spanColumns(table: Table): void {
    const element = this.getDomRef();
    // Without a width the row isn't laid out, and there is nothing to fit.
    if (!element || !Geometry.boxOf(element).width) {
      return;
    }
    const cells = Array.from(
      table.getDomRef('tblHeader')?.querySelectorAll<HTMLElement>(':scope > *') ?? [],
    );
    // The last cell is the dummy column and is dropped. Percentages stay as they are, so they
    // follow a resize, and others are measured: cells of 40% and 120px give calc(40% + 120px +
    // 1px).
    const widths = cells
      .slice(0, -1)
      .map((cell) =>
        cell.style.width.endsWith('%') ? cell.style.width : `${Geometry.boxOf(cell).width}px`,
      );
    element.style.width = `calc(${widths.join(' + ')} + 1px)`;
    element.classList.add('kawMGrowingListDummyColumn');
  }
}
export default GrowingTrigger;

function isTable(list: ListBase): list is Table {
  return list.isA('kaw.m.Table');
}
