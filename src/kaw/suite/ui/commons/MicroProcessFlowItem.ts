/*
 * Holds one step of a process and takes care of its label, its focus and its selection. The flow's
 * renderer hands it its position before drawing it, and onAfterRendering writes that position and
 * the label to the focusable element, which belongs to the custom control if there is one. The
 * handlers for tap, enter and space all lead to _firePress, which tells the application and then
 * moves the selection mark.
 */
import './library.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import type { MicroProcessFlow } from './MicroProcessFlow.ts';
import MicroProcessFlowItemRenderer from './MicroProcessFlowItemRenderer.ts';
import getText from './util/getText.ts';

const SELECTED = 'kawSuiteMicroProcessFlowItemSelected';
/**
 * The state "None" is neither here nor among the icons, so it adds no word to the label and no
 * icon to the step.
 */
const WITH_TEXT = ['Error', 'Warning', 'Success', 'Information'];

const ICONS: Readonly<Record<string, string>> = {
  Error: 'kaw-icon://message-error',
  Warning: 'kaw-icon://message-warning',
  Success: 'kaw-icon://message-success',
  Information: 'kaw-icon://message-information',
};

/** A step of a small process. */
export class MicroProcessFlowItem extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.MicroProcessFlowItem', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          /** Without one, the state has its own. */
          icon: { type: 'string', group: 'Misc', defaultValue: null },
          title: { type: 'string', group: 'Misc', defaultValue: null },
          state: { type: 'kaw.ui.core.ValueState', group: 'Misc', defaultValue: 'None' },
          /** Of the line to the next step. A percentage is of the height of the steps. */
          stepWidth: { type: 'kaw.ui.core.CSSSize', group: 'Misc', defaultValue: '' },
          showSeparator: { type: 'boolean', group: 'Misc', defaultValue: true },
          showIntermediary: { type: 'boolean', group: 'Misc', defaultValue: false },
        },
        defaultAggregation: 'customControl',
        aggregations: {
          /** Shows the step in place of its icon. */
          customControl: { type: 'kaw.ui.core.Control', multiple: false },
          /** Stands between this step and the next. Without it, the process is on hold there. */
          intermediary: { type: 'kaw.ui.core.Control', multiple: false },
          _icon: { type: 'kaw.ui.core.Icon', multiple: false, visibility: 'hidden' },
        },
        events: { press: { parameters: { item: 'object' } } },
      },
      renderer: MicroProcessFlowItemRenderer,
    });
  }

  /**
   * The position counts from 1. Both numbers are 0 until the flow's renderer sets them.
   */
  declare _iIndex: number;
  declare _iItemsCount: number;

  constructor(...args: Arguments<MicroProcessFlowItem>) {
    super(...args);
  }

  override init(): void {
    this._iIndex = 0;
    this._iItemsCount = 0;
  }

  override onAfterRendering(): void {
    // Has to wait for the rendering, because the element of a custom control is not written by
    // this item's renderer.
    this._setItemAccessibility();
  }

  override getFocusDomRef(): HTMLElement | null {
    return this._getAccessibleItem() ?? null;
  }

  _getAccessibleItem(): HTMLElement | null | undefined {
    // Keyboard navigation, label and selection mark all go to the element returned here, so a
    // custom control takes the place of the step for each of them.
    const custom = this.getCustomControl();
    return custom
      ? (custom.getFocusDomRef() as HTMLElement | null)
      : (this.getDomRef('itemContent') as HTMLElement | null);
  }

  _getContentHeight(): number {
    // Gives 0 while the item has no element, which lets the flow take the maximum without a check.
    return (this.getDomRef('item') as HTMLElement | null)?.offsetHeight ?? 0;
  }

  _setAccessibilityData(position: number, count: number): void {
    this._iIndex = position;
    this._iItemsCount = count;
  }

  _isLast(): boolean {
    // Without a parent the item counts as the last one.
    return (this.getParent() as MicroProcessFlow | null)?._isLastItem(this) ?? true;
  }

  _getIconByState(): string | undefined {
    return ICONS[this.getState()];
  }

  _getAriaText(): string {
    const state = this.getState();
    // An "Error" step titled "Check" gives the item text, the error text and "Check", joined by "
    // - ". Parts that are false or empty drop out, so no separator is left dangling.
    return [
      getText('MICRO_PROCESS_FLOW_ITEM'),
      WITH_TEXT.includes(state) && getText(`MICRO_PROCESS_FLOW_${state.toUpperCase()}`),
      this.getTitle(),
    ]
      .filter(Boolean)
      .join(' - ');
  }

  _setItemAccessibility(): void {
    const element = this._getAccessibleItem();
    const attributes = {
      'aria-label': this._getAriaText(),
      role: 'option',
      'aria-posinset': this._iIndex,
      'aria-setsize': this._iItemsCount,
    };
    // Without an element the loop has nothing to go through, which is what makes the assertion
    // inside it hold.
    for (const [name, value] of Object.entries(element ? attributes : {})) {
      element!.setAttribute(name, String(value));
    }
    // The element of a custom control may not be a tab stop yet, and _firePress marks only an
    // element whose tabIndex is 0.
    if (element && element.tabIndex !== 0) {
      element.tabIndex = 0;
    }
  }

  override ontap(event: ControlEvent): void {
    this._firePress(event);
  }

  override onkawenter(event: ControlEvent): void {
    this._firePress(event);
  }

  override onkawspace(event: ControlEvent): void {
    // Keeps the browser from scrolling the page on the space key, even when nobody listens to
    // "press".
    event.preventDefault();
    this._firePress(event);
  }

  /** One step of the page is marked as the selected one. */
  _firePress(event: ControlEvent): void {
    // Both elements are looked up before the listeners run, as these may change the page.
    const item = this.getFocusDomRef();
    const former = document.querySelector(`.${SELECTED}`);
    // The event is kept from the surrounding elements only if somebody listens to "press".
    if (this.hasListeners('press')) {
      this.firePress({ item });
      event.preventDefault();
      event.stopPropagation();
    }
    // The old mark goes before the new one is set, so pressing the selected step again leaves it
    // selected.
    former?.classList.remove(SELECTED);
    former?.setAttribute('aria-selected', 'false');
    if (item?.tabIndex === 0) {
      item.setAttribute('aria-selected', 'true');
      item.classList.add(SELECTED);
    }
  }
}
export default MicroProcessFlowItem;
