/** Keeps a dialog centred and within the area that holds popups, or where the user has put it. */
import Localization from '../../base/i18n/Localization.ts';
import { Popup } from '../../ui/core/Popup.ts';
import type { AbsolutePlace } from '../../ui/core/popup/PopupPosition.ts';
import Reference from '../../ui/core/popup/Reference.ts';
import Device from '../../ui/Device.ts';
import type { Box, Size } from '../../ui/dom/Geometry.ts';
import PageGeometry from '../../ui/dom/PageGeometry.ts';
import type { Dialog } from '../Dialog.ts';
import followSizes from '../popup/followSizes.ts';
import pixels from '../popup/pixels.ts';

/** The share of the area that stays free on each side. */
const MARGIN = 0.05;
const SCROLL_PADDING = 16;
const BARS = ['.kawMDialogTitleGroup', '.kawMDialogSubHeader', ':scope > footer'];

export class DialogLayout {
  /** What the user has chosen, until the dialog closes. */
  userPosition: { x: number; y: number } | undefined;
  userSize: Size | undefined;

  private readonly dialog: Dialog;
  private stopFollowing: (() => void)[] = [];
  /** The size of the content for which room for a scroll bar was last made. */
  private sizeWithScrollbar: string | undefined;

  constructor(dialog: Dialog) {
    this.dialog = dialog;
  }

  /** Inside the borders, from the corner of the window. */
  getArea(): Box {
    const area = Popup.getWithinAreaDomRef();
    if (!Reference.isElement(area)) {
      return { x: 0, y: 0, ...PageGeometry.windowSize() };
    }
    const { x, y } = PageGeometry.boxOf(area);
    return {
      x: x + pixels.read(area, 'border-left-width'),
      y: y + pixels.read(area, 'border-top-width'),
      width: area.clientWidth,
      height: area.clientHeight,
    };
  }

  /** Sizes and places the dialog, and from then on follows the sizes of the area and the content. */
  place(): void {
    const root = this.dialog.getDomRef();
    if (root && this.dialog.oPopup._isShown()) {
      this.setDimensions(root);
      this.watch(root);
      this.onResize();
      this.position(root);
    }
  }

  reset(): void {
    this.unwatch();
    this.userPosition = undefined;
    this.userSize = undefined;
    this.sizeWithScrollbar = undefined;
  }

  private setDimensions(root: HTMLElement): void {
    const { dialog, userSize } = this;
    const isStretched = dialog.getStretch();
    if (!isStretched) {
      const given = (size: string | null) => (size && size !== 'auto' ? size : undefined);
      pixels.write(root, {
        width: userSize?.width ?? given(dialog.getContentWidth()),
        height: userSize?.height ?? given(dialog.getContentHeight()),
      });
    }
    const fillsPhone = dialog.getStretchOnPhone() && Device.system.phone;
    root.classList.toggle(
      'kawMDialogStretched',
      fillsPhone || (isStretched && dialog.getType() !== 'Message'),
    );
    this.limit(root);
    // makes that browser lay the footer out anew
    if (isStretched && navigator.userAgent.toLowerCase().includes('chrome')) {
      pixels.write(root.querySelector<HTMLElement>(':scope > footer'), { bottom: '0.001px' });
    }
  }

  private limit(root: HTMLElement): void {
    const { width, height } = this.getArea();
    if (width && height) {
      const share = 1 - 2 * this.getMargin();
      const bars = BARS.reduce((sum, part) => sum + pixels.heightOf(root.querySelector(part)), 0);
      pixels.write(root, {
        'max-width': Math.floor(width * share),
        'max-height': Math.floor(height * share - bars),
      });
    }
  }

  private position(root: HTMLElement): void {
    const place = this.userPosition
      ? this.keepWithinArea(root, this.userPosition)
      : this.findCentre(root);
    pixels.write(root, { left: '', right: '', ...place });
  }

  /** The area may have become smaller since the user has chosen the place. */
  private keepWithinArea(root: HTMLElement, { x, y }: { x: number; y: number }): AbsolutePlace {
    const area = this.getArea();
    const { width, height } = PageGeometry.boxOf(root);
    const frame = PageGeometry.frame({ isFixed: true });
    return {
      left: pixels.clamp(x, area.x, area.x + area.width - width) - frame.x,
      top: pixels.clamp(y, area.y, area.y + area.height - height) - frame.y,
    };
  }

  private findCentre(root: HTMLElement): AbsolutePlace {
    const area = this.getArea();
    const box = PageGeometry.boxOf(root);
    const gap = (size: keyof Size) =>
      this.dialog.getStretch() ? area[size] * this.getMargin() : (area[size] - box[size]) / 2;

    const frame = PageGeometry.frame({ isFixed: true });
    const top = Math.round(area.y - frame.y + gap('height'));
    const fromRight = frame.x + frame.width - area.x - area.width;
    return Localization.getRTL()
      ? { top, right: Math.round(fromRight + gap('width')) }
      : { top, left: Math.round(area.x - frame.x + gap('width')) };
  }

  private getMargin(): number {
    return Device.system.phone && this.dialog.getStretch() ? 0 : MARGIN;
  }

  private watch(root: HTMLElement): void {
    this.unwatch();
    const outer = [Popup.getWithinAreaDomRef(), this.dialog.getDomRef('scrollCont')];
    const bars = BARS.map((part) => root.querySelector(part));
    // the bars last: where the content changes with them, the dialog is centred anew
    this.stopFollowing = [
      followSizes(outer, () => this.onResize()),
      followSizes(bars, () => this.onBarResize()),
    ];
    Device.resize.attachHandler(this.onResize, this);
  }

  private unwatch(): void {
    for (const stop of this.stopFollowing.splice(0)) {
      stop();
    }
    Device.resize.detachHandler(this.onResize, this);
  }

  /** The content stays where it is: who ticks row after row would hit a neighbour once a bar shows. */
  private onBarResize(): void {
    const root = this.dialog.getDomRef();
    const content = this.dialog.getDomRef('cont');
    if (!root || !content) {
      return;
    }
    const before = PageGeometry.boxOf(content).y;
    this.onResize();
    if (!this.userPosition) {
      const area = this.getArea();
      const { y, height } = PageGeometry.boxOf(root);
      const margin = area.height * this.getMargin();
      const wanted = y + before - PageGeometry.boxOf(content).y;
      const lowest = area.y + area.height - margin - height;
      const top = pixels.clamp(wanted, area.y + margin, lowest);
      pixels.write(root, { top: Math.round(top - PageGeometry.frame({ isFixed: true }).y) });
    }
  }

  private onResize(): void {
    const { dialog } = this;
    const root = dialog.getDomRef();
    const content = dialog.getDomRef('cont');
    if (!root || !content) {
      return;
    }
    const headers = [dialog._header.get(), dialog.getSubHeader()].map((bar) => bar?.getDomRef());
    pixels.write(root, {
      'padding-top': pixels.heightOf(headers[0]) + pixels.heightOf(headers[1]) || '',
    });
    if (this.userSize) {
      content.style.width = 'auto';
    } else if (Device.system.desktop && !Device.browser.chrome) {
      this.allowForScrollbar(root, content);
    }
    this.limit(root);
    this.position(root);
  }

  /** Some browsers take the room for a scroll bar from content that sizes itself. */
  private allowForScrollbar(root: HTMLElement, content: HTMLElement): void {
    const { width, height } = PageGeometry.boxOf(content);
    const size = `${width}x${height}`;
    const style = getComputedStyle(root);
    const mayNeedRoom =
      content.clientHeight < content.scrollHeight && style.minWidth !== style.width;
    if (mayNeedRoom && size === this.sizeWithScrollbar) {
      return;
    }
    const needsRoom =
      mayNeedRoom &&
      (this.dialog.getContentWidth() || 'auto') === 'auto' &&
      !this.dialog.getStretch() &&
      width < pixels.read(root, 'max-width');
    root.classList.toggle('kawMDialogVerticalScrollIncluded', needsRoom);
    pixels.write(content, { 'padding-right': needsRoom ? SCROLL_PADDING : '' });
    this.sizeWithScrollbar = needsRoom ? size : undefined;
  }
}

export default DialogLayout;
