import ResizeHandler from '../../ui/core/ResizeHandler.ts';
import Theming from '../../ui/core/Theming.ts';
import { IconTabFilter } from '../IconTabFilter.ts';
import type { IconTabHeader } from '../IconTabHeader.ts';
import deviceKind from '../shared/deviceKind.ts';
import getText from '../shared/getText.ts';
import widths from '../shared/widths.ts';
import fitTabs, { type Side } from './fitTabs.ts';
import tabTree, { type TabItem } from './tabTree.ts';

const BUTTONS = {
  start: { name: '_startOverflow', suffix: 'startOverflow', mark: 'kawMITHStartOverflowList' },
  end: { name: '_overflow', suffix: 'overflow', mark: 'kawMITHEndOverflowList' },
} as const;

const SIDES: Side[] = ['start', 'end'];

/**
 * Hides the tabs that don't fit into the strip of a header, behind its overflow buttons. This changes
 * the document without a rendering, and the document is the only place that knows the result.
 */
export class TabOverflow {
  private readonly header: IconTabHeader;
  private resizeId: string | undefined;
  private theme: 'unknown' | 'awaited' | 'applied' = 'unknown';

  constructor(header: IconTabHeader) {
    this.header = header;
  }

  /** After a rendering: from now on the strip follows its size and the theme. */
  watch(root: HTMLElement): void {
    this.resizeId = ResizeHandler.register(root, () => this.header._setItemsForStrip());
    if (this.theme === 'unknown') {
      this.theme = 'awaited';
      Theming.attachApplied(this.onThemeApplied);
    }
  }

  unwatch(): void {
    ResizeHandler.deregister(this.resizeId);
    this.resizeId = undefined;
  }

  destroy(): void {
    this.unwatch();
    Theming.detachApplied(this.onThemeApplied);
  }

  getButton(side: Side): IconTabFilter {
    const { name, suffix } = BUTTONS[side];
    let button = this.header.getAggregation(name);
    if (!button) {
      button = new IconTabFilter(this.header.getId(suffix));
      button._overflowSide = side;
      this.header.setAggregation(name, button, true);
    }
    return button;
  }

  /** Before a rendering, which may be one for another language or mode. */
  resetTexts(): void {
    for (const side of SIDES) {
      this.getButton(side).setProperty('text', getText('ICONTABHEADER_OVERFLOW_MORE'), true);
    }
  }

  isShown(side: Side): boolean {
    return !!this.header.getDomRef()?.classList.contains(BUTTONS[side].mark);
  }

  isInStrip(item: TabItem): boolean {
    return !!item.getDomRef() && !tabTree.isHidden(item);
  }

  /** The items of the strip's level that a button stands for. */
  getHidden(side: Side): TabItem[] {
    return this.getRange(side).filter(tabTree.isHidden);
  }

  /** The button behind which a tab of the strip's level is hidden, if it is. */
  findButtonOf(tab: TabItem): IconTabFilter | undefined {
    const side = SIDES.find((each) => this.getHidden(each).includes(tab));
    return side && this.getButton(side);
  }

  /** What the list of a button offers. On a phone it covers the strip, and so has its tabs too. */
  getListed(side: Side): TabItem[] {
    return tabTree.flatten(deviceKind.isPhone() ? this.getRange(side) : this.getHidden(side));
  }

  update(): void {
    const { header } = this;
    const head = header.getDomRef('head');
    const selected = header.oSelectedItem;
    const anchor = (selected?.getVisible() ? selected : header.getVisibleTabFilters()[0])
      ?._getRootTab()
      .getDomRef();
    if (this.theme !== 'applied' || !head || !anchor) {
      return;
    }

    const elements = tabTree.itemsOf(header).flatMap((item) => item.getDomRef() ?? []);
    const room = (...sides: Side[]) => {
      this.showButtons(sides);
      return head.offsetWidth;
    };
    setHidden(elements, false);
    const width = room();
    const items = elements.map((element) => ({
      element,
      width: widths.outer(element),
      isSeparator: element.classList.contains('kawMITBSep'),
    }));
    if (!width || items.reduce((sum, item) => sum + item.width, 0) <= width) {
      return;
    }

    const { hidden, sides } = fitTabs(items, elements.indexOf(anchor), room, this.hasBothEnds());
    this.showButtons(sides);
    setHidden(
      hidden.map(({ element }) => element),
      true,
    );
    for (const side of sides) {
      this.describeHidden(side);
    }
  }

  private readonly onThemeApplied = (): void => {
    this.theme = 'applied';
    if (this.header._bIsRendered) {
      this.header._setItemsForStrip();
    }
  };

  private hasBothEnds(): boolean {
    return this.header.getTabsOverflowMode() === 'StartAndEnd';
  }

  private getRange(side: Side): TabItem[] {
    const items = tabTree.itemsOf(this.header);
    const first = this.hasBothEnds() ? items.findIndex((item) => this.isInStrip(item)) : 0;
    const border = Math.max(0, first);
    return side === 'start' ? items.slice(0, border) : items.slice(border);
  }

  private showButtons(sides: Side[]): void {
    for (const side of SIDES) {
      const isShown = sides.includes(side);
      const element = this.getButton(side).getDomRef();

      this.header.getDomRef()?.classList.toggle(BUTTONS[side].mark, isShown);
      element?.classList.toggle('kawMITHOverflowVisible', isShown);
      element?.toggleAttribute('hidden', !isShown);
    }
  }

  private describeHidden(side: Side): void {
    const button = this.getButton(side);
    if (this.hasBothEnds()) {
      const text = `+${this.getHidden(side).filter(tabTree.isFilter).length}`;
      button.setProperty('text', text, true).getDomRef('text')?.replaceChildren(text);
    }
    button._badges.updateExpandBadge();
  }
}

export default TabOverflow;

/** The attribute holds where there is no style sheet. */
function setHidden(elements: HTMLElement[], isHidden: boolean): void {
  for (const element of elements) {
    element.classList.toggle(tabTree.HIDDEN, isHidden);
    element.toggleAttribute('hidden', isHidden);
  }
}
