/** Which links of breadcrumbs have no room in the trail, and the select that offers them. */
import type { Control } from '../../ui/core/Control.ts';
import { Item } from '../../ui/core/Item.ts';
import ResizeHandler from '../../ui/core/ResizeHandler.ts';
import Geometry from '../../ui/dom/Geometry.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import openWindow from '../../ui/util/openWindow.ts';
import type { Breadcrumbs } from '../Breadcrumbs.ts';
import { Link } from '../Link.ts';
import type { Select } from '../Select.ts';
import getText from '../shared/getText.ts';
import widths from '../shared/widths.ts';

/** Pixels between the select and its popover. */
const PICKER_OFFSET = 4;

export class TrailOverflow {
  /** How many entries, from the first, are in the select. */
  count = 0;

  private readonly breadcrumbs: Breadcrumbs;
  private select: Select | undefined;
  /** Of all entries, measured while all were in the trail. */
  private entryWidths: number[] | undefined;
  private selectWidth = 0;
  /** Tells that the entries are no longer those that were measured. */
  private signature = '';
  private resizeId: string | undefined;

  constructor(breadcrumbs: Breadcrumbs) {
    this.breadcrumbs = breadcrumbs;
  }

  getShownSelect(): Select | undefined {
    return this.count ? this.select : undefined;
  }

  beforeRendering(): void {
    const entries = this.breadcrumbs._getEntries();
    const signature = JSON.stringify(entries.map((entry) => [entry.getId(), entry.getText()]));
    if (signature !== this.signature) {
      this.signature = signature;
      this.entryWidths = undefined;
      this.count = 0;
    }
    if (this.count) {
      this.fillSelect(entries.slice(0, this.count).filter((entry) => entry instanceof Link));
    }
  }

  afterRendering(): void {
    this.resizeId ??= ResizeHandler.register(this.breadcrumbs, () => this.distribute());
    this.distribute();
  }

  destroy(): void {
    ResizeHandler.deregister(this.resizeId);
  }

  /** The last entry always stays. Nothing changes while the width is unknown. */
  private distribute(): void {
    const root = this.breadcrumbs.getDomRef();
    const room = root && Math.ceil(Geometry.boxOf(root).width);
    if (!room) {
      return;
    }
    this.entryWidths ??= this.breadcrumbs._getEntries().map(measure);
    this.selectWidth ||= measure(this.getShownSelect());

    let count = 0;
    let needed = this.entryWidths.reduce((sum, width) => sum + width, 0);
    while (count < this.entryWidths.length - 1 && needed + (count && this.selectWidth) > room) {
      needed -= this.entryWidths[count++];
    }
    if (count !== this.count) {
      this.count = count;
      this.breadcrumbs.invalidate();
    }
  }

  /** The nearest level comes first. */
  private fillSelect(links: Link[]): void {
    this.select ??= this.createSelect();
    this.select.destroyItems();
    for (const link of links.reverse()) {
      const item = new Item({ key: link.getId(), enabled: link.getEnabled() });
      this.select.addItem(item.setText(link.getText()));
    }
  }

  private createSelect(): Select {
    const { breadcrumbs } = this;
    const select = new (kaw.ui.requireSync('kaw/m/Select'))(breadcrumbs.getId('select'), {
      forceSelection: false,
      autoAdjustWidth: true,
      icon: 'kaw-icon://slim-arrow-down',
      type: 'IconOnly',
      tooltip: getText('BREADCRUMB_SELECT_TOOLTIP'),
    });
    select.attachChange((event) => this.onChoice(select, event.getParameter('selectedItem')));
    // an entry that the keys have merely reached leads nowhere when the user goes away
    const onfocusout = ({ relatedTarget }: ControlEvent) => {
      if (!select._holds(relatedTarget)) {
        select.setSelectedKey('');
      }
    };
    select.addDelegate({ onfocusout }, true);
    select.attachEventOnce('beforeOpen', () => this.joinPicker(select));
    breadcrumbs.setAggregation('_select', select, true);
    return select;
  }

  /** The arrow keys belong to the picker while it is open. */
  private joinPicker(select: Select): void {
    const { breadcrumbs } = this;
    const picker = select.getPicker();
    picker.attachEvent('afterOpen', () => breadcrumbs.removeDelegate(breadcrumbs._navigation));
    picker.attachEvent('beforeClose', () => breadcrumbs.addDelegate(breadcrumbs._navigation));
    if ('setOffsetY' in picker) {
      picker.setOffsetY(PICKER_OFFSET);
    }
  }

  /** Does what a press of the link in the trail would. The same entry can be chosen again. */
  private onChoice(select: Select, item: Item | null): void {
    const link = this.breadcrumbs.getLinks().find((each) => each.getId() === item?.getKey());
    select.setSelectedKey('');
    if (!link || !select.isOpen()) {
      return;
    }
    const [href, target] = [link._getTarget(), link.getTarget()];
    if (link.firePress({ ctrlKey: false, metaKey: false }) && href !== '#') {
      if (target) {
        openWindow(href, target);
      } else {
        window.location.href = href;
      }
    }
  }
}

export default TrailOverflow;

/** With its separator. */
function measure(entry: Control | undefined): number {
  const listItem = entry?.getDomRef()?.parentElement;
  return listItem ? widths.outer(listItem) : 0;
}
