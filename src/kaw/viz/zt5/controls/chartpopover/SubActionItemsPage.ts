/*
 * Shows a list of actions as a page of its own and moves the focus into that list once it is
 * rendered. PopoverActions creates a page when a navigation entry is pressed and destroys it when
 * the user goes back or the popover closes. Entries are rebuilt whenever items are set, and a
 * timer carries the focus over.
 */
import { List } from '../../../../m/List.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import createActionEntry from './createActionEntry.ts';
import popoverClass from './popoverClass.ts';
import type { SubActionItem } from './types.ts';

/** Milliseconds after a rendering; the header's back button has taken the focus by then. */
const FOCUS_DELAY = 10;

/** The actions that a navigation item leads to. */
export class SubActionItemsPage extends Control {
  static {
    declareClass(this, 'kaw.viz.zt5.controls.chartpopover.SubActionItemsPage', {
      metadata: {
        library: 'kaw.viz',
        properties: { items: { type: 'object[]' } },
        aggregations: { _list: { type: 'kaw.m.List', multiple: false, visibility: 'hidden' } },
      },
      renderer: {
        apiVersion: 2,
        render(rm: RendererInterface, page: SubActionItemsPage): void {
          rm.openStart('div', page).class(popoverClass('subActionItemsPage')).openEnd();
          rm.renderControl(page._list).close('div');
        },
      },
    });
  }

  declare _list: List;
  declare _focusTimer: number | undefined;

  constructor(...args: Arguments<SubActionItemsPage>) {
    super(...args);
  }

  override init(): void {
    this._list = new List();
    this.setAggregation('_list', this._list);
  }

  /**
   * The page may be destroyed within the delay; without this the timer would still try to focus
   * its list.
   */
  override exit(): void {
    window.clearTimeout(this._focusTimer);
  }

  /**
   * Replaces all entries; null or undefined leaves the list empty.
   */
  setItems(items: SubActionItem[] | null | undefined): this {
    this._list.destroyItems();
    for (const item of items ?? []) {
      this._list.addItem(createActionEntry(item));
    }
    return this.setProperty('items', items);
  }

  /**
   * Each rendering restarts the delay, so several in quick succession lead to one change of focus,
   * after the last.
   */
  override onAfterRendering(): void {
    window.clearTimeout(this._focusTimer);
    this._focusTimer = window.setTimeout(() => this._list.focus(), FOCUS_DELAY);
  }
}

export default SubActionItemsPage;
