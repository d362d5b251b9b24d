/**
 * Shows one piece of content above the page. Dialogs, popovers, menus and hints all open through a
 * popup. Here is how it opens and closes; what it does meanwhile is the work of its parts in `popup/`:
 * the root of its content, its placement, its family and its watch over the focus.
 */
import assert from '../../base/assert.ts';
import type { EventWith } from '../../base/Event.ts';
import Log from '../../base/Log.ts';
import uid from '../../base/util/uid.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Event as FrameworkEvent } from '../base/Event.ts';
import { ManagedObject } from '../base/ManagedObject.ts';
import Device from '../Device.ts';
import containsOrEquals from '../dom/containsOrEquals.ts';
import Gestures from '../events/Gestures.ts';
import Dock from './Dock.ts';
import { Element as ControlElement, type FocusInfo } from './Element.ts';
import FocusHandler from './FocusHandler.ts';
import IntervalTrigger from './IntervalTrigger.ts';
import PopupOpenState from './PopupOpenState.ts';
import Animations, { type PopupAnimation } from './popup/Animations.ts';
import BlockLayer, { type BlockLayerStateChange } from './popup/BlockLayer.ts';
import { ContentRoot } from './popup/ContentRoot.ts';
import ExternalContent from './popup/ExternalContent.ts';
import { FocusWatch } from './popup/FocusWatch.ts';
import focusTabChain, { type TabChainSettings } from './popup/focusTabChain.ts';
import { GroupKeys } from './popup/GroupKeys.ts';
import keepScrolled from './popup/keepScrolled.ts';
import { type FollowOf, Placement, type PositionArguments } from './popup/Placement.ts';
import { type ExtraContent, type FocusInfoExtension, PopupFamily } from './popup/PopupFamily.ts';
import PopupMessages from './popup/PopupMessages.ts';
import PopupPosition from './popup/PopupPosition.ts';
import Reference, { type PopupReference } from './popup/Reference.ts';
import readMissingLists from './popup/readMissingLists.ts';
import SavedFocus, { type PopupFocusInfo } from './popup/SavedFocus.ts';
import ShieldLayers from './popup/ShieldLayers.ts';
import Stacking from './popup/Stacking.ts';
import UserSelection from './popup/UserSelection.ts';
import WithinArea from './popup/WithinArea.ts';
import StaticArea from './StaticArea.ts';
import type { UIArea } from './UIArea.ts';

export type PopupContent = ControlElement | HTMLElement;

type LayerListener = (event: EventWith<BlockLayerStateChange>) => void;

const COMPONENT = 'kaw.ui.core.Popup';

export class Popup extends ManagedObject {
  static {
    declareClass(this, 'kaw.ui.core.Popup', {
      metadata: {
        library: 'kaw.ui.core',
        events: {
          /** Opening has been completed. */
          opened: {},
          /** Closing has been completed. */
          closed: {},
        },
      },
    });
  }

  /** Popups stay inside this area; without an argument inside the window. */
  static setWithinArea: (area?: PopupReference) => void = WithinArea.set;
  static getWithinAreaDomRef = (): Element | Window => WithinArea.getDomRef();
  static getNextZIndex = Stacking.getNextZIndex;
  static getCurrentFocusInfo = SavedFocus.getCurrent;
  static applyFocusInfo: (info?: PopupFocusInfo | null) => void = SavedFocus.apply;
  /** What matches the CSS selector counts as inside every popup. */
  static addExternalContent = ExternalContent.add;
  static removeExternalContent = ExternalContent.remove;

  /** Named anchors for `setPosition`. */
  static readonly Dock = Dock;
  /** Given to `setFollowOf`: the popup closes when its reference moves. */
  static readonly CLOSE_ON_SCROLL = Placement.CLOSE_ON_SCROLL;
  /** Looks after the references of all popups that follow theirs. */
  static DockTrigger = IntervalTrigger;
  /** The open modal popups; the last one lies on top. */
  static blStack = BlockLayer.stack;
  /** While this is set no popup closes, so that one can look into them. */
  static _autoCloseDebug = false;

  /** When the layer below modal popups comes or goes, the callback gets `visible` and `zIndex`. */
  static attachBlockLayerStateChange(callback: LayerListener): void {
    BlockLayer.events.attachEvent('change', callback);
  }

  static detachBlockLayerStateChange(callback: LayerListener): void {
    BlockLayer.events.detachEvent('change', callback);
  }

  oContent: PopupContent | null;
  eOpenState: PopupOpenState = PopupOpenState.CLOSED;
  /** Opening has been completed, closing has not. */
  bOpen = false;
  /** Read by the content, which may stay as it is when nothing in it has changed. */
  canSkipRendering = true;
  /** When the popup closes, the press that follows moves the focus nowhere. */
  preventBrowserFocus = false;
  /** It is offered beside a field in which the user types on, and no touch has opened it. */
  isBesideTyping = false;
  /** Called when a press outside has closed the popup. */
  onLeft: (() => void) | undefined;
  /** It stands in the window, and stays there while the page scrolls. */
  isFixed = false;
  /** A press outside closes the popup, and not the loss of the focus. */
  touchEnabled = Device.support.touch && !Device.system.combi;

  /** Names the popup in the document and on the event bus. */
  _sPopupId = uid();
  _iZIndex = 0;
  _bModal: boolean;
  /** Extra style classes of the layer while this popup is the topmost modal one. */
  _sModalCSSClass = '';
  _bShadow: boolean;
  _bAutoClose: boolean;
  /** What had the focus before a modal popup opened. */
  _oPreviousFocus: PopupFocusInfo | undefined;

  readonly _root = new ContentRoot(this);
  private readonly _placement = new Placement(this);
  private readonly _family = new PopupFamily(this);
  readonly _focusWatch = new FocusWatch(this, this._family);
  private readonly _groupKeys = new GroupKeys(this._root);
  readonly _animations = new Animations();

  private _scrollBack: (() => void) | undefined;
  private _hideTopShield: (() => void) | undefined;
  private _hideBottomShield: (() => void) | undefined;

  constructor(
    content: PopupContent | null = null,
    modal = false,
    shadow = false,
    autoClose = false,
  ) {
    super();
    this.oContent = content;
    this._bModal = modal;
    this._bShadow = shadow;
    this._bAutoClose = autoClose;
  }

  // settings

  setContent(content: PopupContent | null): this {
    if (content !== this.oContent) {
      this._unwatchContent();
    }
    this.oContent = content;
    return this;
  }

  getContent(): PopupContent | null {
    return this.oContent;
  }

  setShadow(shadow: boolean): this {
    this._bShadow = shadow;
    this._root.get()?.classList.toggle('kawUiShd', shadow);
    return this;
  }

  getModal(): boolean {
    return this._bModal;
  }

  setModal(modal: boolean, modalCSSClass?: string): this {
    assert(typeof modal === 'boolean', 'bModal must be boolean');
    assert(
      !modalCSSClass || typeof modalCSSClass === 'string',
      'sModalCSSClass must be empty or a string',
    );
    const hasChanged = this._bModal !== modal;
    this._bModal = modal;
    this._sModalCSSClass = modalCSSClass ?? '';

    if (hasChanged && this.isOpen()) {
      if (modal) {
        this._showBlockLayer();
      } else {
        this._hideBlockLayer();
      }
      UserSelection.update();
      this._focusWatch.update();
    } else {
      BlockLayer.refresh(this);
    }
    return this;
  }

  getAutoClose(): boolean {
    return this._bAutoClose;
  }

  setAutoClose(autoClose: boolean): this {
    assert(typeof autoClose === 'boolean', 'bAutoClose must be boolean');
    this._bAutoClose = autoClose;
    this._focusWatch.update();
    return this;
  }

  /** With "SCOPE", the keys that lead to the next group of the page stay inside the popup. */
  setNavigationMode(mode: string): this {
    this._groupKeys.mode = mode;
    return this;
  }

  /** Id of the control or element that takes the focus when the popup has opened. */
  setInitialFocusId(id: string | null): this {
    this._focusWatch.initialId = id;
    return this;
  }

  /** Null leaves an animation as it is. */
  setAnimations(open: PopupAnimation | null, close: PopupAnimation | null): this {
    this._animations.set(open, close);
    return this;
  }

  /** In milliseconds. What is absent or negative leaves a duration as it is. */
  setDurations(open?: number | null, close?: number | null): this {
    this._animations.setDurations(open, close);
    return this;
  }

  // the place

  /** What is not given keeps its default. */
  setPosition(...position: PositionArguments): this {
    this._placement.next = this._createPosition(...position);
    if (this.isOpen()) {
      this._applyPosition(this._placement.next);
    }
    return this;
  }

  _createPosition(...position: PositionArguments): PopupPosition {
    return this._placement.create(...position);
  }

  /** Owners that place their popup in a way of their own put another operation here. */
  _applyPosition(position: PopupPosition): void {
    const root = this._root.getRendered();
    if (root) {
      this._placement.apply(root, position);
    }
  }

  /** The position that was applied last. */
  get _oLastPosition(): PopupPosition | undefined {
    return this._placement.last;
  }

  _getPositionOffset(): string[] {
    return PopupPosition.getOffsets(this._placement.next);
  }

  /**
   * Keeps an open popup at its reference. A handler is called instead when the reference moves. With
   * false, movements count from the place that is known already. Null ends it.
   */
  setFollowOf(followOf: FollowOf): this {
    this._placement.follow(followOf);
    return this;
  }

  getFollowOf(): boolean {
    return this._placement.isFollowing;
  }

  /** Closes the popup when its reference has gone, and follows when it has moved. */
  checkDocking(): void {
    this._placement.checkReference();
  }

  // what belongs to it

  getChildPopups(): string[] {
    return [...this._family.childIds];
  }

  /** Those that were opened from inside and are not closing. */
  _getOpenChildren(): Popup[] {
    const ids = new Set(this._family.childIds);
    return [...Stacking.openPopups].filter((popup) => popup._isShown() && ids.has(popup._sPopupId));
  }

  addChildPopup(id: string): this {
    this._family.addChild(id);
    return this;
  }

  removeChildPopup(id: string): this {
    this._family.removeChild(id);
    return this;
  }

  /** Elements of the framework or the document, or ids, that count as inside. */
  setExtraContent(content: ExtraContent[]): this {
    assert(
      Array.isArray(content),
      'Extra popup content must be an array which contains either kaw.ui.core.Element, DOM Element or an ID',
    );
    this._family.addExtraContent(content, (element) => this._focusWatch.listenToBlur(element));
    return this;
  }

  /** Whether an element counts as inside. */
  _contains(element: Element | null | undefined): boolean {
    const root = this._root.get();
    return (
      !!root &&
      Reference.isElement(element) &&
      (root.contains(element) || this._family.contains(element))
    );
  }

  /** Whether no other open popup lies above this one. */
  isTopmost(): boolean {
    return Stacking.isTopmost(this);
  }

  /** Brings the popup to the front, with everything that belongs to it: parents first. */
  _increaseMyZIndex(
    _channelId?: string,
    eventId?: string,
    data?: { isFromParentPopup?: boolean; type?: string },
  ): void {
    const { parentId } = this._family;
    const isPress = data?.type === 'mousedown';
    if (!isPress && !data?.isFromParentPopup && parentId) {
      PopupMessages.send('increaseZIndex', parentId, { isFromParentPopup: false });
      return;
    }

    this._iZIndex = Stacking.getNextZIndex();
    this._root.get()?.style.setProperty('z-index', String(this._iZIndex));
    BlockLayer.refresh(this);
    if ((data && !isPress) || eventId === 'mousedown') {
      this._family.raiseChildren();
    }
  }

  // opening

  /** From the start of opening until closing is complete. */
  isOpen(): boolean {
    return this.eOpenState !== PopupOpenState.CLOSED;
  }

  /** Open or on the way there. */
  _isShown(): boolean {
    return this.eOpenState === PopupOpenState.OPEN || this.eOpenState === PopupOpenState.OPENING;
  }

  getOpenState(): PopupOpenState {
    return this.eOpenState;
  }

  /**
   * Opens a closed popup, with a duration of 0 at once. Without a position, the one that was set
   * counts. "opened" is fired unless the popup closes before.
   */
  open(
    duration?: number | null,
    my?: string | null,
    at?: PopupPosition['at'] | null,
    of?: PopupReference,
    offset?: string | null,
    collision?: string | null,
    followOf?: FollowOf,
  ): void {
    if (this.eOpenState === PopupOpenState.CLOSED && this._focusWatch.wantsFocus) {
      // those that are still coming into sight would take the focus back from this one
      for (const popup of [...Stacking.openPopups]) {
        popup._opened();
      }
    }
    // who hears of that may have opened this one
    if (this.eOpenState !== PopupOpenState.CLOSED) {
      return;
    }
    if (followOf !== undefined) {
      this.setFollowOf(followOf);
    }
    if (my || at || of || offset || collision) {
      this.setPosition(my ?? this._placement.defaults.my, at, of, offset, collision);
    }

    readMissingLists(this.oContent);
    const area = getStaticUIArea();
    this._oPreviousFocus = this._bModal ? SavedFocus.getCurrent() : undefined;
    this.eOpenState = PopupOpenState.OPENING;
    Stacking.openPopups.add(this);
    this._root.attach(area);
    this._iZIndex = Stacking.getNextZIndex();
    this._showContent();
    if (!this._isShown()) {
      return;
    }

    this._family.join(this._oLastPosition!.of);
    if (this._bModal) {
      this._showBlockLayer();
    }
    UserSelection.update();
    this._focusWatch.update();
    // the touch that has opened the popup must not press something in it
    if (this._needsShield() && !this.isBesideTyping) {
      this._hideTopShield = ShieldLayers.show(this._iZIndex + 1);
    }
    this._animations.play('open', this._root.get(), duration, () => this._opened());
    // the next key may be on its way while the popup comes into sight: Escape would close a dialog below it
    if (this.eOpenState === PopupOpenState.OPENING) {
      this._focusWatch.takeFocus();
    }
  }

  /** Renders the content, whatever has changed since the last time, and puts it in its place. */
  private _showContent(): void {
    try {
      this._root.getRendered(true)?.classList.add('kawUiPopupInitial');
    } catch (error) {
      this.close(0);
      throw error;
    }
    // the content may have closed the popup
    if (!this._isShown()) {
      return;
    }
    if (this.oContent instanceof ControlElement) {
      this.oContent.addDelegate(this);
    }
    this._root.style();
    // content that shows nothing yet is placed when it does
    this._placement.last = this._placement.next;
    this._applyPosition(this._placement.next);
  }

  /** The end of opening, unless the popup has been closed meanwhile. */
  private _opened(): void {
    if (this.eOpenState !== PopupOpenState.OPENING) {
      return;
    }
    this.bOpen = true;
    this._root.get()?.classList.remove('kawUiPopupInitial');
    this._focusWatch.takeFocus();
    // who hears of the focus may have closed the popup
    if (!this._isShown()) {
      return;
    }
    this._groupKeys.listen();
    this._placement.watchReference();
    this.eOpenState = PopupOpenState.OPEN;
    this.fireOpened();
  }

  // the content while it is shown

  /** Called as a delegate of the content. */
  onBeforeRendering(): void {
    if (this.isOpen() && (this._bModal || this._bAutoClose)) {
      this._focusWatch.pause();
    }
    this._groupKeys.stop();
    this._scrollBack = keepScrolled(this._root.get());
  }

  /** The content root may be another element now, and has lost all that the popup wrote. */
  onAfterRendering(): void {
    this._root.style();
    UserSelection.clear();
    UserSelection.update();
    const root = this._root.get();
    const position = this._oLastPosition;
    if (position && root && !this._root.isPlaced()) {
      Log.debug(
        `reposition popup content ${root.id} at ${JSON.stringify(position.at)}`,
        null,
        COMPONENT,
      );
      this._applyPosition(position);
    }
    this._scrollBack?.();
    this._scrollBack = undefined;
    this._focusWatch.update();
    if (this.eOpenState === PopupOpenState.OPEN) {
      this._groupKeys.listen();
    }
  }

  private _unwatchContent(): void {
    if (this.oContent instanceof ControlElement) {
      this.oContent.removeDelegate(this);
    }
  }

  // the focus

  /** Whether the user has turned to something else, so that the popup is about to close. */
  isLeft(): boolean {
    return this._focusWatch.isLeft;
  }

  /** Takes an event of the document, or the message of a child popup that hands on its own. */
  onFocusEvent(eventOrChannelId: Event | string, eventId?: string, handedOn?: Event): void {
    const isMessage = eventId === PopupMessages.eventIdOf('onFocusEvent', this._sPopupId);
    const event = (isMessage ? handedOn : eventOrChannelId) as Event;
    if (event.type === 'focus' || event.type === 'activate') {
      this._focusWatch.onFocus(event.target as HTMLElement);
    } else {
      this._focusWatch.onBlur(event);
    }
  }

  /** Sends the focus on that has reached one of the outer ends of a dialog. */
  focusTabChain(settings: TabChainSettings): void {
    focusTabChain(settings);
  }

  /** Lets the focus come back into the popup without scrolling, when something is rendered anew. */
  _extendFocusInfo(
    event: FrameworkEvent | FocusInfoExtension,
    shared?: { info: FocusInfo },
  ): boolean {
    const extension = shared
      ? { info: shared.info, element: (event as FrameworkEvent).getParameter('domRef') }
      : (event as FocusInfoExtension);
    if (containsOrEquals(this._root.get(), extension.element)) {
      extension.info.preventScroll = true;
      return true;
    }
    return this._family.extendFocusInfo(extension);
  }

  // the layer below a modal popup

  private _showBlockLayer(): void {
    BlockLayer.add(this);
    UserSelection.clear();
    // the popup around it takes care of the focus
    if (!this._family.parentId) {
      FocusHandler.addFocusInfoExtender(this._extendFocusInfo, this);
    }
  }

  private _hideBlockLayer(): void {
    BlockLayer.remove(this);
    UserSelection.clear();
    FocusHandler.removeFocusInfoExtender(this._extendFocusInfo, this);
  }

  // closing

  /** Without a duration, the popup's own counts; 0 closes at once. */
  close(duration?: number): void {
    if (Popup._autoCloseDebug) {
      return;
    }
    this._focusWatch.cancelAutoClose();
    assert(
      duration === undefined || duration === null || Number.isInteger(duration),
      'iDuration must be empty or an integer',
    );
    if (!this._isShown()) {
      return;
    }

    this.eOpenState = PopupOpenState.CLOSING;
    this._placement.stopWatching();
    this._root.detach();
    this._focusWatch.end();
    this._unwatchContent();
    this._groupKeys.stop();
    this._family.leave();
    if (this.preventBrowserFocus) {
      this._root.get()?.addEventListener('mousedown', preventDefault, { once: true });
    }
    this._focusWatch.update();
    this._hideTopShield?.();
    // the touch that has closed the popup must not press something below it, but typing may have closed it
    if (this._needsShield() && (!this.isBesideTyping || Gestures.awaitsMouseEvents())) {
      this._hideBottomShield = ShieldLayers.show(this._iZIndex - 1);
    }
    this._animations.play('close', this._root.get(), duration, () => this._closed());
  }

  /** For a press outside. It is meant for what it hits, where that is not the layer of a modal popup. */
  _closeByPress(): void {
    this.close();
    if (!this._bModal) {
      this._hideBottomShield?.();
    }
    this.onLeft?.();
  }

  /** Only of what users touch: others, such as hints, come and go beside that. */
  private _needsShield(): boolean {
    return this.touchEnabled && (this._bModal || this._bAutoClose);
  }

  private _closed(): void {
    if (this.eOpenState !== PopupOpenState.CLOSING) {
      return;
    }
    // hiding the content completes an animation that is still under way
    this._animations.stop();
    Stacking.openPopups.delete(this);
    this._root.get()?.removeEventListener('mousedown', preventDefault);
    this._root.hide(this._oLastPosition?.of);
    if (this._bModal) {
      this._hideBlockLayer();
    }
    UserSelection.release(this);
    this.bOpen = false;
    this.eOpenState = PopupOpenState.CLOSED;
    this.fireClosed();
  }

  /** Closes at once and lets go of the content, which stays alive. */
  override destroy(): void {
    this.close(0);
    // an animation may have been under way
    this._closed();
    this._hideTopShield?.();
    this._hideBottomShield?.();
    this.setContent(null);
    this.setFollowOf(null);
    this._family.dropExtraContent();
    super.destroy();
  }
}

function getStaticUIArea(): UIArea {
  try {
    return StaticArea.getUIArea();
  } catch (error) {
    Log.error('The static UI area is not available', error, COMPONENT);
    throw new Error('Popup cannot be opened because static UIArea cannot be determined.');
  }
}

function preventDefault(event: Event): void {
  event.preventDefault();
}

export default Popup;
