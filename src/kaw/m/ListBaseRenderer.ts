/** The frame of lists and tables: header, rows or the text for none, and the growing trigger. */
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import type { AccessibilityValues } from '../ui/core/rendering/accessibilityState.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import Device from '../ui/Device.ts';
import type { ListBase } from './ListBase.ts';
import modeOrder from './list/modeOrder.ts';
import extendRenderer from './shared/extendRenderer.ts';
import writeTooltip from './shared/writeTooltip.ts';

/**
 * Writes a list top down: outer div, header, the ul with its rows or the text for none, a
 * focusable end area and the growing trigger. The steps are called through `this`, so a renderer
 * made with `extend` can replace one and keep the rest. Steps that run while a start tag is open
 * may add only classes, styles and attributes.
 */
const ListBaseRenderer = {
  apiVersion: 2,
  extend: extendRenderer,
  ModeOrder: modeOrder,

  render(rm: RendererInterface, list: ListBase): void {
    const sticky = list.getStickyStyleValue();
    const hasRows = list.shouldRenderItems() && list._hasVisibleItems();
    // Only a list with neither rows nor a text for none gets '-1', because Tab would have nothing
    // to reach there.
    const tabIndex = hasRows || list.getShowNoData() ? '0' : '-1';

    rm.openStart('div', list)
      .class('kawMList')
      .class(list.getBusy() ? 'kawMListWaiting' : '')
      .class(list.getInset() ? 'kawMListInsetBG' : '');
    rm.style('width', list.getWidth()).attr('data-kaw-ui-fastnavgroup', 'true');
    if (sticky) {
      rm.class('kawMSticky').class(`kawMSticky${sticky}`);
    }
    writeTooltip(rm, list);
    this.renderContainerAttributes(rm, list);
    rm.openEnd();
    this.renderHeader(rm, list);
    // The trigger is written once: here, above the rows, when the list grows upwards, otherwise at
    // the end. The two conditions must stay opposites.
    if (list._isGrowingUpwards()) {
      list._oGrowingDelegate?.render(rm);
    }

    // The ul's start tag stays open after this call, so the classes and the tabindex below belong
    // to the ul until `openEnd`.
    this.renderListStartAttributes(rm, list);
    rm.class('kawMListUl').class(list.getInset() ? 'kawMListInset' : '');
    rm.class(`kawMListShowSeparators${list.getShowSeparators()}`).class(
      `kawMListMode${list.getMode()}`,
    );
    rm.class(list._oGrowingDelegate?.isTriggerShown() ? 'kawMListHasGrowing' : '');
    rm.class(list.getSwipeContent() ? 'kawMListSwipes' : '');
    rm.attr('tabindex', tabIndex).openEnd();
    this.renderListHeadAttributes(rm, list);
    this.renderItems(rm, list);
    // `hasRows` is also false when rows exist but none is visible. `renderItems` may then still
    // have written their placeholders, and the text follows them.
    if (!hasRows && list.getShowNoData()) {
      this.renderNoData(rm, list);
    }
    this.renderListEndAttributes(rm, list);

    // An empty element behind the rows. On desktop it shares the tabindex of the ul, so Tab can
    // reach it too; elsewhere it stays out of the tab order.
    rm.openStart('div', list.getId('after')).class('kawMListDummyArea').attr('role', 'none');
    rm.attr('tabindex', Device.system.desktop ? tabIndex : '-1')
      .openEnd()
      .close('div');
    if (!list._isGrowingUpwards()) {
      list._oGrowingDelegate?.render(rm);
    }
    rm.close('div');
  },

  renderContainerAttributes(_rm: RendererInterface, _list: ListBase): void {},

  renderHeader(rm: RendererInterface, list: ListBase): void {
    const toolbar = list.getHeaderToolbar();
    const infoToolbar = list.getInfoToolbar();

    // A toolbar wins over the header text. `getHeaderId` chooses in the same order, so the label
    // points to what is written here.
    if (toolbar) {
      list.addNavSection(toolbar.getId());
      rm.renderControl(toolbar.addStyleClass('kawMListHdr kawMListHdrTBar'));
    } else if (list.getHeaderText()) {
      rm.openStart('div', list.getId('header')).class('kawMListHdr').class('kawMListHdrText');
      rm.accessibilityState({ role: 'heading', level: 2 })
        .openEnd()
        .text(list.getHeaderText())
        .close('div');
    }
    if (infoToolbar) {
      list.addNavSection(infoToolbar.getId());
      rm.openStart('div').class('kawMListInfoTBarContainer').openEnd();
      rm.renderControl(infoToolbar.addStyleClass('kawMListInfoTBar')).close('div');
    }
  },

  /** Opens the start tag of the element around the rows, and leaves it open. */
  renderListStartAttributes(rm: RendererInterface, list: ListBase): void {
    rm.openStart('ul', list.addNavSection(list.getId('listUl'))).class('kawMListItems');
    rm.accessibilityState(list, this.getAccessibilityState(list));
  },

  renderListHeadAttributes(_rm: RendererInterface, _list: ListBase): void {},

  renderItems(rm: RendererInterface, list: ListBase): void {
    if (list.shouldRenderItems()) {
      // Loops over a copy, so a change to the shown order while a row renders can't disturb the
      // loop.
      for (const row of [...list._positions.getShownOrder()]) {
        rm.renderControl(row);
      }
    }
  },

  renderListEndAttributes(rm: RendererInterface, _list: ListBase): void {
    rm.close('ul');
  },

  renderNoData(rm: RendererInterface, list: ListBase): void {
    rm.openStart('li', list.getId('nodata')).attr('tabindex', '-1');
    rm.class('kawMLIB').class('kawMListNoData').class('kawMLIBTypeInactive');
    rm.class(Device.system.desktop ? 'kawMLIBFocusable' : '');
    // The role has to suit the element around it: an option inside a listbox, a list item
    // otherwise.
    rm.accessibilityState({
      role: list.getAriaRole() === 'listbox' ? 'option' : 'listitem',
    }).openEnd();
    rm.openStart('div', list.getId('nodata-text')).class('kawMListNoDataText').openEnd();
    this.renderNoDataArea(rm, list);
    rm.close('div').close('li');
  },

  renderNoDataArea(rm: RendererInterface, list: ListBase): void {
    // `noData` comes first and may be a string or a control; when it is empty, the text property
    // is used.
    const noData = list.getNoData() || list.getNoDataText();
    if (typeof noData === 'string') {
      rm.text(noData);
    } else {
      rm.renderControl(noData);
    }
  },

  getAccessibilityState(list: ListBase): AccessibilityValues {
    const role = list.getAriaRole();
    const header = getHeaderId(list);
    // `multiselectable` is null, not false, for the role "list" or with selection off. With
    // selection on in another role, MultiSelect gives true and other modes give false.
    return {
      role,
      multiselectable:
        role !== 'list' && list._selection.isOn() ? list.getMode() === 'MultiSelect' : null,
      labelledby: header ? { value: header, append: true } : undefined,
    };
  },

  getAriaLabelledBy(list: ListBase): string {
    // Without a header the last entry is '', so ids "a" and "b" join to "a b " and the trim
    // removes the trailing space.
    return [...list.getAriaLabelledBy(), getHeaderId(list)].join(' ').trim();
  },

  /** The id of a hidden text of the library. */
  getAriaAnnouncement(key: string): string {
    return InvisibleText.getStaticId('kaw.m', key);
  },
};

/**
 * Gives '' when there is neither a toolbar nor a header text; callers rely on that to leave the
 * label out.
 */
function getHeaderId(list: ListBase): string {
  const toolbar = list.getHeaderToolbar();
  if (toolbar) {
    return toolbar.getTitleId();
  }
  return list.getHeaderText() ? list.getId('header') : '';
}

export default ListBaseRenderer;
