/*
 * Keeps one of the visible items selected and turns taps and keys into changes of selection or
 * focus. The choice is stored as an association but read against the visible items, so the answer
 * can change without the association being touched. The select key takes the way of a tap, while
 * the next and previous keys move the focus and leave the selection as it is.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import EnabledPropagator, { type PropagatesEnabled } from '../ui/core/EnabledPropagator.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { SegmentedButtonItem } from './SegmentedButtonItem.ts';
import SegmentedButtonRenderer from './SegmentedButtonRenderer.ts';
import './library.ts';

export interface SegmentedButton extends PropagatesEnabled {}

/** A row of choices of which one is always selected: the first, until another is named. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the static block adds the members
export class SegmentedButton extends Control {
  static {
    const item = { type: 'kaw.m.SegmentedButtonItem' };
    declareClass(this, 'kaw.m.SegmentedButton', {
      metadata: {
        library: 'kaw.m',
        properties: {
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
          enabled: { type: 'boolean', defaultValue: true },
        },
        defaultAggregation: 'items',
        aggregations: { items: { ...item, multiple: true, singularName: 'item', bindable: true } },
        associations: {
          selectedItem: { ...item, multiple: false },
          ariaLabelledBy: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'ariaLabelledBy',
          },
        },
        events: { selectionChange: { parameters: { item } } },
      },
      renderer: SegmentedButtonRenderer,
    });
    EnabledPropagator.call(this.prototype);
  }

  constructor(...args: Arguments<SegmentedButton>) {
    super(...args);
  }

  /** The id of the item. */
  getSelectedItem(): string | null {
    const ids = this._getVisibleItems().map((item) => item.getId());
    // With a, b and c visible and c chosen, the answer is c. If c is hidden it becomes a, and c
    // again once that is back. Null means that no item is visible.
    return ids.find((id) => id === this.getAssociation('selectedItem')) ?? ids[0] ?? null;
  }

  /** The choice stays at its item when others come or go before that. */
  override _holdsUserState(aggregationName: string): boolean {
    return aggregationName === 'items';
  }

  override getFocusDomRef(): HTMLElement | null {
    return document.getElementById(this.getSelectedItem() ?? '');
  }

  override ontap(event: ControlEvent): void {
    const item = this._getUsableItems().find((each) => each.getDomRef()?.contains(event.target));
    if (item) {
      // Has to be asked before the selection is set, since afterwards both ids would be equal and
      // "selectionChange" would not fire.
      const isChange = item.getId() !== this.getSelectedItem();
      event.setMarked();
      this.setSelectedItem(item);
      // Listeners of "press" already find the new selection. A tap on the selected item fires
      // "press" too, but no "selectionChange".
      item.firePress();
      if (isChange) {
        this.fireSelectionChange({ item });
      }
    }
  }

  override onkawselect(event: ControlEvent): void {
    event.preventDefault();
    this.ontap(event);
  }

  override onkawnext(event: ControlEvent): void {
    this._moveFocus(event, 1);
  }

  override onkawprevious(event: ControlEvent): void {
    this._moveFocus(event, -1);
  }

  _moveFocus(event: ControlEvent, step: number): void {
    const items = this._getUsableItems();
    // The focus stops at both ends: of three items, the last has index 2, and 2 + 1 finds nothing.
    // If the target is none of the items, the index is -1, so a step forward leads to the first
    // and a step back nowhere.
    const next = items[items.findIndex((item) => item.getDomRef() === event.target) + step];
    if (next) {
      event.setMarked();
      event.preventDefault();
      next.focus();
    }
  }

  _getVisibleItems(): SegmentedButtonItem[] {
    return this.getItems().filter((item) => item.getVisible());
  }

  /**
   * Empty while the control is disabled, which makes taps and keys idle and lets the renderer mark
   * all items as disabled.
   */
  _getUsableItems(): SegmentedButtonItem[] {
    return this.getEnabled() ? this._getVisibleItems().filter((item) => item.getEnabled()) : [];
  }
}

export default SegmentedButton;
