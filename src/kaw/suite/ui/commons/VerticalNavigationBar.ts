/*
 * Opens a tooltip for a link after the pointer has rested on it for two seconds. Each rendering
 * puts mouse handlers on the links, which pass on the link's id to find its item. The item gets a
 * Tooltip control on first use and keeps it as its aggregation. Presses go to the inherited
 * handling, with their target moved to the link first.
 */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { NavigationBar } from '../../../ui/commons/NavigationBar.ts';
import type { NavigationItem } from '../../../ui/commons/NavigationItem.ts';
import { Tooltip } from '../../../ui/commons/Tooltip.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import './library.ts';
import VerticalNavigationBarRenderer from './VerticalNavigationBarRenderer.ts';

/** In milliseconds. */
const OPEN_DELAY = 2000;
const OPEN_TIME = 10_000;

/** Links below each other. Where the pointer rests on one for a while, its tooltip opens. */
export class VerticalNavigationBar extends NavigationBar {
  static {
    declareClass(this, 'kaw.suite.ui.commons.VerticalNavigationBar', {
      metadata: { deprecated: true, library: 'kaw.suite.ui.commons' },
      renderer: VerticalNavigationBarRenderer,
    });
  }

  constructor(...args: Arguments<VerticalNavigationBar>) {
    super(...args);
  }

  override onAfterRendering(): void {
    super.onAfterRendering();
    const links = this.getDomRef()?.querySelectorAll<HTMLElement>('.kawSuiteTvNavBarItemLink');
    // The handlers sit on the DOM elements themselves, so new elements need them again after every
    // rendering.
    for (const link of links ?? []) {
      link.onmousemove = () => this._showTooltip(link.id);
      link.onmouseleave = () => this._hideTooltip(link.id);
    }
  }

  /** A press on a text inside a link is one on the link. */
  override _handleActivation(event: ControlEvent): void {
    event.target = event.target.closest('.kawSuiteTvNavBarItemLink') ?? event.target;
    super._handleActivation(event);
  }

  /**
   * Deliberately empty: nothing that the base class does on scrolling happens here.
   */
  override _handleScroll(): void {}

  /** The item keeps its tooltip, with the text that it had at first. */
  _showTooltip(id: string): void {
    const item = this._getItem(id);
    if (!item) {
      return;
    }
    const tooltip = item.getTooltip();
    // A tooltip given as plain text cannot be opened or closed, so a control takes its place.
    const own = tooltip instanceof Tooltip ? tooltip : createTooltip(item);
    own.openLater(item, OPEN_DELAY, OPEN_TIME);
  }

  _hideTooltip(id: string): void {
    const tooltip = this._getItem(id)?.getTooltip();
    if (tooltip instanceof Tooltip) {
      tooltip.close();
    }
  }
}
export default VerticalNavigationBar;

function createTooltip(item: NavigationItem): Tooltip {
  // Read before the aggregation is set, because that replaces the tooltip from which the text
  // comes. Without one, the item's own text is used.
  const tooltip = new Tooltip().setText(item.getTooltip_AsString() || item.getText());
  item.setAggregation('tooltip', tooltip.addStyleClass('kawSuiteTvNavBarItemTltp'), true);
  return tooltip;
}
