import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { ManagedObject } from '../ui/base/ManagedObject.ts';
import { Control } from '../ui/core/Control.ts';
import { ScrollEnablement } from '../ui/core/delegate/ScrollEnablement.ts';
import { Element as ControlElement } from '../ui/core/Element.ts';
import { Popup } from '../ui/core/Popup.ts';
import Reference from '../ui/core/popup/Reference.ts';
import type { AccessibilityValues } from '../ui/core/rendering/accessibilityState.ts';
import Device from '../ui/Device.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import Keys from '../ui/events/KeyCodeTable.ts';
import { Bar } from './Bar.ts';
import library from './library.ts';
import PopoverRenderer from './PopoverRenderer.ts';
import { PopoverOpening } from './popover/PopoverOpening.ts';
import { PopoverPlacement } from './popover/PopoverPlacement.ts';
import { PopoverResizing } from './popover/PopoverResizing.ts';
import popoverMetadata from './popover/popoverMetadata.ts';
import fade from './popup/fade.ts';
import focusRing from './popup/focusRing.ts';
import singleContent from './popup/singleContent.ts';
import animation from './shared/animation.ts';
import { Title } from './Title.ts';

/** What a popover or a menu opens beside. */
export type Opener = ControlElement | HTMLElement;

const COMPACT = 'kawUiSizeCompact';
/** Milliseconds that this browser needs before it can animate a new element. */
const FIREFOX_DELAY = 50;

/** Shows its content above the page, beside what has opened it, until the user turns to something else. */
export class Popover extends Control {
  static {
    const { properties, aggregations, associations, events } = popoverMetadata;
    const inHeader = (aggregation: string) => ({
      type: 'kaw.ui.core.Control',
      multiple: false,
      forwarding: { getter: '_getInternalHeader', aggregation },
    });
    declareClass(this, 'kaw.m.Popover', {
      metadata: {
        library: 'kaw.m',
        properties,
        defaultAggregation: 'content',
        aggregations: {
          ...aggregations,
          beginButton: inHeader('contentLeft'),
          endButton: inHeader('contentRight'),
          _internalHeader: { type: 'kaw.m.Bar', multiple: false, visibility: 'hidden' },
        },
        associations,
        events,
      },
      renderer: PopoverRenderer,
    });
  }

  constructor(...args: Arguments<Popover>) {
    super(...args);
  }

  declare oPopup: Popup;
  declare _opening: PopoverOpening;
  declare _placement: PopoverPlacement;
  declare _resizing: PopoverResizing;
  declare _oScroller: ScrollEnablement;
  declare _headerTitle: Title | undefined;
  declare _isSpacePressed: boolean;
  declare _bSizeCompact: boolean;

  /** Set by `_adaptPositionParams`. The lists hold the sides Top, Right, Bottom and Left. */
  declare _arrowOffset: number;
  declare _offsets: string[];
  declare _myPositions: string[];
  declare _atPositions: string[];

  override init(): void {
    this.oPopup = new Popup(null, false, true, true).setFollowOf(true).setAnimations(
      ($root, _duration, done) => this._openAnimation($root[0], done),
      ($root, _duration, done) => fade($root[0], 0, done),
    );
    this.oPopup._applyPosition = () => this._reposition();
    // the mouse events that follow a finger's tap must not take the focus back into a closing popover
    this.oPopup.preventBrowserFocus = true;
    this._opening = new PopoverOpening(this);
    this._placement = new PopoverPlacement(this);
    this._resizing = new PopoverResizing(this);
    this._oScroller = new ScrollEnablement(this, this.getId('scroll'));
  }

  override exit(): void {
    this._opening.destroy();
    this.oPopup.destroy();
    this._oScroller.destroy();
  }

  /**
   * One that is open for another opener closes first. With `skipRegistry` it stays open when all
   * popovers are closed.
   */
  openBy(opener: Opener | null | undefined, skipRegistry = false): this {
    if (this.getVisible() && opener && !this.isDestroyed()) {
      const isInCompact = !!Reference.getElement(opener)?.closest(`.${COMPACT}`);
      this._bSizeCompact = library._bSizeCompact || isInCompact || this.hasStyleClass(COMPACT);
      this._isSpacePressed = false;
      this._adaptPositionParams();
      this._opening.open(opener, skipRegistry);
    }
    return this;
  }

  close(): this {
    this._opening.close();
    return this;
  }

  /** From the start of opening until closing is complete. */
  isOpen(): boolean {
    return this.oPopup.isOpen();
  }

  isResized(): boolean {
    return !!this._resizing.size;
  }

  getScrollDelegate(): ScrollEnablement {
    return this._oScroller;
  }

  /** A closed popover is rendered when it opens, and its parent doesn't show it. */
  override invalidate(origin?: ManagedObject): void {
    if (this.oPopup?._isShown()) {
      super.invalidate(origin);
    }
  }

  override onBeforeRendering(): void {
    const mayScroll = !singleContent.scrollsByItself(this._getAllContent());
    this._oScroller.setHorizontal(mayScroll && this.getHorizontalScrolling());
    this._oScroller.setVertical(mayScroll && this.getVerticalScrolling());
    if (this._showsOwnHeader()) {
      this._getInternalHeader().setTitleAlignment(this.getTitleAlignment());
      this._headerTitle?.setText(this.getTitle());
    }
  }

  override onAfterRendering(): void {
    this._placement.initTopMargin();
    this._placement.followBars();
  }

  // input

  override onfocusin(event: ControlEvent): void {
    // the release of a key goes where the focus is then
    this._isSpacePressed = false;
    focusRing.wrap(this, event, this._getParts(), this.getDomRef('middlefe'));
  }

  override onkeydown(event: ControlEvent): void {
    this._isSpacePressed ||= event.which === Keys.SPACE;
    const isAltF4 = event.which === Keys.F4 && event.altKey && !event.isMarked();
    if (isAltF4 || this._isClosingEscape(event)) {
      this.close();
      event.stopPropagation();
      event.preventDefault();
    }
  }

  override onkeyup(event: ControlEvent): void {
    this._isSpacePressed &&= event.which !== Keys.SPACE;
  }

  override onmousedown(event: ControlEvent): void {
    this._resizing.start(event);
  }

  /** Not one that an inner control has used, nor one that takes back a Space. */
  _isClosingEscape(event: ControlEvent): boolean {
    return event.which === Keys.ESCAPE && !this._isSpacePressed && !event.isMarked();
  }

  _getInitialFocusDomRef(): HTMLElement | null {
    const id = this.getInitialFocus();
    const named =
      id && (ControlElement.getElementById(id)?.getFocusDomRef() ?? document.getElementById(id));
    return (
      named || focusRing.first([this.getDomRef('cont'), ...this._getParts()]) || this.getDomRef()
    );
  }

  // parts

  getHeaderTitle(): Title | undefined {
    return this._headerTitle;
  }

  _getAllContent(): Control[] {
    return this.getContent();
  }

  /** Owners may replace it on an instance. */
  _getSingleNavContent(): Control | undefined {
    return singleContent.find(this._getAllContent(), 'kaw.m.NavContainer');
  }

  _getSinglePageContent(): Control | undefined {
    return singleContent.find(this._getAllContent(), 'kaw.m.Page');
  }

  _getAnyHeader(): Control | null {
    return this._showsOwnHeader() ? this._getInternalHeader() : (this.getCustomHeader() ?? null);
  }

  /** The headers of the pages in a navigation container stand in for an empty one. */
  _showsOwnHeader(): boolean {
    const isLeftToPages = !this.getTitle() && !!this._getSingleNavContent();
    return this.getShowHeader() && !this.getCustomHeader() && !isLeftToPages;
  }

  _getInternalHeader(): Bar {
    let header = this.getAggregation('_internalHeader');
    if (!header) {
      this._headerTitle = new Title(this.getId('title'), { level: 'H1' });
      header = new Bar(this.getId('intHeader'), { contentMiddle: this._headerTitle });
      this.setAggregation('_internalHeader', header, true);
    }
    return header;
  }

  _getParts(): Element[] {
    return [...(this.getDomRef()?.children ?? [])];
  }

  _getAccessibilityOptions(): AccessibilityValues {
    const header = this.getShowHeader() ? this._getAnyHeader() : null;
    const name = header?.getVisible() && (this.getCustomHeader() ?? this._headerTitle);
    return {
      role: 'dialog',
      modal: this.getAriaModal(),
      labelledby: name ? [name.getId(), ...this.getAriaLabelledBy()].join(' ') : undefined,
    };
  }

  // placing

  /** Owners may replace these three on an instance. */
  _adaptPositionParams(): void {
    this._placement.setDefaultAnchors(this._bSizeCompact);
  }

  _beforeAdjustPositionAndArrowHook(): void {}

  _afterAdjustPositionAndArrowHook(): void {}

  _getOpenByDomRef(): HTMLElement | null {
    return Reference.getElement(this._opening.opener);
  }

  _reposition(): void {
    this._placement.place();
    this._resizing.updateHandle();
  }

  _openAnimation(root: HTMLElement, done: () => void): void {
    root.style.opacity = '0';
    const appear = () => {
      if (this.oPopup._isShown()) {
        root.style.opacity = '1';
        this._placement.includeScrollWidth();
        animation.whenEnded(root, done);
      }
    };
    window.setTimeout(appear, Device.browser.firefox ? FIREFOX_DELAY : 0);
  }
}

export default Popover;
