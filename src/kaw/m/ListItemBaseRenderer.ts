/** The frame of every row. Renderers of rows are made from this one and fill its hooks. */
import type { Control } from '../ui/core/Control.ts';
import ControlBehavior from '../ui/core/ControlBehavior.ts';
import InvisibleRenderer from '../ui/core/InvisibleRenderer.ts';
import type { AccessibilityValues } from '../ui/core/rendering/accessibilityState.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import Device from '../ui/Device.ts';
import type { GroupHeaderListItem } from './GroupHeaderListItem.ts';
import type { ListItemBase } from './ListItemBase.ts';
import type { Position } from './list/ItemPositions.ts';
import modeOrder from './list/modeOrder.ts';
import extendRenderer from './shared/extendRenderer.ts';
import getText from './shared/getText.ts';
import writeTooltip from './shared/writeTooltip.ts';

/**
 * Writes one row in a fixed order: start tag, highlight, controls before the content, content,
 * then counter, type control, controls after it and the navigated mark. Renderers of special rows
 * replace single hooks, which are all reached through `this`. Hooks called before `openEnd` may
 * add only classes and attributes, the later ones only content.
 */
const ListItemBaseRenderer = {
  apiVersion: 2,
  extend: extendRenderer,

  // Returns false when only the invisible placeholder was written and true for a full row, so a
  // renderer building on it can tell whether to go on.
  render(rm: RendererInterface, item: ListItemBase): boolean {
    if (!item.getVisible()) {
      this.renderInvisible(rm, item);
      return false;
    }

    this.openItemTag(rm, item);
    rm.class('kawMLIB').class('kawMLIB-CTX').class('kawMLIBShowSeparator');
    rm.class(`kawMLIBType${item.getType()}`);
    // The flag counts selection by press as well: an Inactive row in the mode SingleSelectMaster
    // is actionable here, although its type alone does nothing.
    if (item.isActionable(true)) {
      rm.class('kawMLIBActionable').class('kawMLIBHoverable');
    }
    rm.class(item.getSelected() ? 'kawMLIBSelected' : '');
    rm.class(item.getUnread() && item.getListProperty('showUnread') ? 'kawMLIBUnread' : '');
    // `setActive` changes the DOM only when its flag changes, so a row rendered while pressed must
    // get the class here.
    rm.class(item._isActive ? 'kawMLIBActive' : '');
    this.addFocusableClasses(rm, item);
    this.renderTooltip(rm, item);
    this.renderTabIndex(rm, item);
    if (ControlBehavior.isAccessibilityEnabled()) {
      rm.accessibilityState(item, this.getAccessibilityState(item));
    }
    this.renderLIAttributes(rm, item);
    rm.openEnd();

    this.renderContentFormer(rm, item);
    this.renderLIContentWrapper(rm, item);
    this.renderContentLatter(rm, item);
    this.closeItemTag(rm, item);
    return true;
  },

  renderInvisible(rm: RendererInterface, item: ListItemBase): void {
    // The placeholder uses the row's own tag name, so it still fits into the parent element.
    InvisibleRenderer.render(rm, item, item.TagName);
  },

  // the start tag

  openItemTag(rm: RendererInterface, item: ListItemBase): void {
    rm.openStart(item.TagName, item);
  },

  // Must close the same tag that `openItemTag` opened; a renderer that replaces one has to keep
  // the other in step.
  closeItemTag(rm: RendererInterface, item: ListItemBase): void {
    rm.close(item.TagName);
  },

  addFocusableClasses(rm: RendererInterface, item: ListItemBase): void {
    if (Device.system.desktop) {
      rm.class('kawMLIBFocusable');
      this.addLegacyOutlineClass(rm, item);
    }
  },

  addLegacyOutlineClass(_rm: RendererInterface, _item: ListItemBase): void {},

  renderTooltip(rm: RendererInterface, item: ListItemBase): void {
    writeTooltip(rm, item);
  },

  renderTabIndex(rm: RendererInterface, _item: ListItemBase): void {
    // Lets scripts focus the row while keeping it out of the tab order.
    rm.attr('tabindex', '-1');
  },

  renderLIAttributes(_rm: RendererInterface, _item: ListItemBase): void {},

  // accessibility

  getAccessibilityState(item: ListItemBase): AccessibilityValues {
    const role = this.getAriaRole(item);
    const isPlain = role === 'listitem';
    // The spread stands last, so its keys win over those above. A header with the role "listitem"
    // gets a label and its owned rows there, other rows their position. `selected` is null where
    // selection doesn't apply, which differs from false for a selectable row that isn't selected.
    return {
      role,
      labelledby: appended(this.getAriaLabelledBy(item)),
      describedby: appended(this.getAriaDescribedBy(item)),
      current: item.getNavigated() || undefined,
      selected: !isPlain && item.isSelectable() ? item.getSelected() : null,
      ...(isPlain && item.isGroupHeader()
        ? stateOfHeader(item)
        : this.getAccessbilityPosition(item)),
    };
  },

  getAriaRole(item: ListItemBase): string {
    return item.getListProperty('ariaRole') === 'listbox' ? 'option' : 'listitem';
  },

  getAriaLabelledBy(_item: ListItemBase): string {
    return '';
  },

  getAriaDescribedBy(_item: ListItemBase): string {
    return '';
  },

  /** Rows of a table must have none. */
  getAccessbilityPosition(item: ListItemBase): Partial<Position> {
    // A row outside a list has no position either and ends with the same empty object.
    const list = this.getAriaRole(item) === 'row' ? undefined : item.getList();
    return list?.getAccessbilityPosition(item) ?? {};
  },

  // the content and what stands beside it

  renderContentFormer(rm: RendererInterface, item: ListItemBase): void {
    this.renderHighlight(rm, item);
    this.renderMode(rm, item, -1);
  },

  renderLIContentWrapper(rm: RendererInterface, item: ListItemBase): void {
    // The id suffix is needed beyond styling: `getTabbables` of the row looks up "content" to
    // limit its search.
    rm.openStart('div', item.getId('content')).class('kawMLIBContent').openEnd();
    this.renderLIContent(rm, item);
    rm.close('div');
  },

  renderLIContent(_rm: RendererInterface, _item: ListItemBase): void {},

  renderContentLatter(rm: RendererInterface, item: ListItemBase): void {
    this.renderCounter(rm, item);
    this.renderType(rm, item);
    this.renderMode(rm, item, 1);
    this.renderNavigated(rm, item);
  },

  renderHighlight(rm: RendererInterface, item: ListItemBase): void {
    const highlight = item.getHighlight();
    if (highlight !== 'None') {
      rm.openStart('div').class('kawMLIBHighlight').class(`kawMLIBHighlight${highlight}`);
      rm.openEnd().close('div');
    }
  },

  /** Called for both sides of the content: -1 before it, 1 after it. */
  renderMode(rm: RendererInterface, item: ListItemBase, side: -1 | 1): void {
    // A mode whose order is 1 fails the comparison in the call with -1 and is written by the call
    // with 1. The control is created only after the side matches. Outside a list the mode is '',
    // which is looked up as None.
    const control = modeOrder[item.getMode() || 'None'] === side && item.getModeControl(true);
    if (control) {
      // Has to come before the rendering, so that the animation class is part of the output.
      this.decorateMode(control, item);
      rm.renderControl(control);
    }
  },

  /** The control slides in or out when the list has just changed its mode. */
  decorateMode(control: Control, item: ListItemBase): void {
    // The row keeps its control between renderings, so a class from an earlier mode change would
    // otherwise play the animation again.
    control.removeStyleClass('kawMLIBSelectAnimation kawMLIBUnselectAnimation');
    const lastMode = item.getListProperty('lastMode');
    const isAnimated =
      ControlBehavior.getAnimationMode() !== 'none' && item.getListProperty('modeAnimationOn');
    // Needs a known earlier mode that differs from the current one: from None to MultiSelect
    // animates, while a repeated rendering in MultiSelect doesn't.
    if (isAnimated && lastMode && lastMode !== item.getMode()) {
      control.addStyleClass(
        item.getMode() === 'None' ? 'kawMLIBUnselectAnimation' : 'kawMLIBSelectAnimation',
      );
    }
  },

  renderCounter(rm: RendererInterface, item: ListItemBase): void {
    const counter = item.getCounter();
    // Zero, the default, writes no element at all.
    if (counter) {
      rm.openStart('div', item.getId('counter')).class('kawMLIBCounter');
      rm.accessibilityState({ label: getText('LIST_ITEM_COUNTER', counter) });
      rm.openEnd().text(String(counter)).close('div');
    }
  },

  renderType(rm: RendererInterface, item: ListItemBase): void {
    // The flag creates the control on first use. Rows of type Inactive or Active have none, so
    // undefined is passed on.
    rm.renderControl(item.getTypeControl(true));
  },

  renderNavigated(rm: RendererInterface, item: ListItemBase): void {
    if (item.getNavigated()) {
      rm.openStart('div').class('kawMLIBNavigated').openEnd().close('div');
    }
  },
};

/**
 * Blank ids become undefined, so no empty reference is passed on: " a " gives the value "a", " "
 * gives undefined.
 */
function appended(ids: string): AccessibilityValues[string] {
  return ids.trim() ? { value: ids.trim(), append: true } : undefined;
}

/**
 * Describes a header as the owner of its group: `owns` joins the ids of the grouped rows with
 * spaces. With nested grouping it is left undefined.
 */
function stateOfHeader(header: GroupHeaderListItem): AccessibilityValues {
  return {
    role: header.getListProperty('ariaRole') === 'listbox' ? 'group' : 'listitem',
    label: header.getTitle(),
    roledescription: getText('LIST_ITEM_GROUP_HEADER'),
    owns: header.getList()?._hasNestedGrouping() ? undefined : header.getGroupedItems().join(' '),
  };
}

export default ListItemBaseRenderer;
