/*
 * Moves children between the toolbar and a popover, and leaves the measuring, the popover, the
 * focus and the listening to four helpers that init creates. A change of the content forgets the
 * measurements and asks for a new rendering; onAfterRendering then requests a layout, which runs
 * at once or, in async mode, from a timer. After the layout the focus is put back. From the
 * request until the end of the rendering _bInvalidatedAndNotRendered is set, and layouts that fall
 * in between do nothing.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { Control } from '../ui/core/Control.ts';
import ResizeHandler from '../ui/core/ResizeHandler.ts';
import Device from '../ui/Device.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import OverflowToolbarRenderer from './OverflowToolbarRenderer.ts';
import { ContentListeners } from './overflowToolbar/ContentListeners.ts';
import { OverflowArea } from './overflowToolbar/OverflowArea.ts';
import { OverflowFocus } from './overflowToolbar/OverflowFocus.ts';
import { OverflowLayout } from './overflowToolbar/OverflowLayout.ts';
import priorities from './overflowToolbar/priorities.ts';
import getText from './shared/getText.ts';
import { ToggleButton } from './ToggleButton.ts';
import { Toolbar } from './Toolbar.ts';
import arrowKeys from './toolbar/arrowKeys.ts';
import keepWidthLimits from './toolbar/keepWidthLimits.ts';

/**
 * A toolbar whose children move into a popover when they don't fit. A container that sizes it listens
 * to "_controlWidthChanged", "_minWidthChange" (`minWidth`) and "_contentSizeChange" (`contentSize`).
 */
export class OverflowToolbar extends Toolbar {
  static {
    declareClass(this, 'kaw.m.OverflowToolbar', {
      metadata: {
        library: 'kaw.m',
        properties: {
          /** The layout waits until the turn after the rendering. */
          asyncMode: { type: 'boolean', defaultValue: false },
        },
        aggregations: {
          _overflowButton: { type: 'kaw.m.ToggleButton', multiple: false, visibility: 'hidden' },
          _overflowButtonClone: {
            type: 'kaw.m.ToggleButton',
            multiple: false,
            visibility: 'hidden',
          },
          _popover: { type: 'kaw.m.Popover', multiple: false, visibility: 'hidden' },
        },
      },
      renderer: OverflowToolbarRenderer,
    });
  }

  constructor(...args: Arguments<OverflowToolbar>) {
    super(...args);
  }

  /**
   * These are declared for the types only. Real fields would start as undefined once the super
   * constructor has returned and wipe out what was set by then.
   */
  declare _layout: OverflowLayout;
  declare _area: OverflowArea;
  declare _focus: OverflowFocus;
  declare _listeners: ContentListeners;
  /** What the layout data of the children said at the last rendering. */
  declare _rules: string;
  /**
   * True from _renderAgain until onAfterRendering.
   */
  declare _bInvalidatedAndNotRendered: boolean;
  /**
   * The id of a timer, not of an animation frame; it is set in async mode only.
   */
  declare _iFrameRequest: ReturnType<typeof setTimeout> | undefined;
  declare _resizeId: string | undefined;

  override init(): void {
    super.init();
    this._layout = new OverflowLayout(this);
    this._area = new OverflowArea(this);
    this._focus = new OverflowFocus(this);
    this._listeners = new ContentListeners(this);
    this.addStyleClass('kawMOTB');
  }

  /**
   * Takes back what was set up during the toolbar's life. A timer left running would start a
   * layout on a destroyed toolbar, and the media handler would keep calling it.
   */
  override exit(): void {
    this._area.release();
    for (const child of this.getContent()) {
      this._listeners.remove(child);
    }
    clearTimeout(this._iFrameRequest);
    ResizeHandler.deregister(this._resizeId);
    Device.media.detachHandler(this._resetAndInvalidateToolbar, this);
  }

  override onBeforeRendering(): void {
    const rules = priorities.describe(this.getContent());
    // At the first rendering there is nothing to compare with, so the layout starts fresh. Later
    // the measurements survive a rendering as long as the description of the children stays the
    // same.
    if (rules !== this._rules) {
      this._rules = rules;
      this._focus.preserve();
      this._layout.forget();
    }
  }

  override onAfterRendering(): void {
    // This has to come before the layout is requested: without async mode the layout runs within
    // this method, and it would be skipped while the flag is set.
    this._bInvalidatedAndNotRendered = false;
    this._getVisibleAndNonOverflowContent().forEach(keepWidthLimits);
    // not earlier: listeners would keep a toolbar in memory that never gets into the page
    if (!this._resizeId) {
      this._resizeId = ResizeHandler.register(this, () => this._requestLayout());
      Device.media.attachHandler(this._resetAndInvalidateToolbar, this);
    }
    this._requestLayout();
  }

  override onfocusfail(event: ControlEvent): void {
    // The base class deals with the lost focus only when the helper has not passed it on.
    if (!this._focus.passOn(event.srcControl as Control)) {
      super.onfocusfail(event);
    }
  }

  // content

  override addContent(child: Control): this {
    // The index lies beyond any position, so adding is inserting at the end and shares the one
    // path that also attaches the listeners.
    return this.insertContent(child, Number.POSITIVE_INFINITY);
  }

  override insertContent(child: Control, index: number): this {
    if (child) {
      // Comes before the insertion, so the focus is noted while the content is still as it was.
      // Without a child nothing happens at all.
      this._resetAndInvalidateToolbar();
      this._insertContent(child, index);
      this._listeners.add(child);
    }
    return this;
  }

  override removeContent(child: Control | string | number): Control | null {
    const removed = this._removeContent(child);
    // When nothing was found the list is empty, and the toolbar is not rendered for it.
    this._onRemoved(removed ? [removed] : []);
    return removed;
  }

  override removeAllContent(): Control[] {
    const removed = this._removeAllContent();
    this._onRemoved(removed);
    return removed;
  }

  override destroyContent(): this {
    // The children must be handed over before they are destroyed, as afterwards the content is
    // empty and their listeners could not be removed.
    this._onRemoved(this.getContent());
    return super.destroyContent();
  }

  /** These three say how the children are held. */
  _insertContent(child: Control, index: number): void {
    super.insertContent(child, index);
  }

  _removeContent(child: Control | string | number): Control | null {
    return super.removeContent(child);
  }

  _removeAllContent(): Control[] {
    return super.removeAllContent();
  }

  _onRemoved(children: Control[]): void {
    for (const child of children) {
      this._listeners.remove(child);
    }
    if (children.length > 0) {
      // The popover may hold one of the removed children, so it gives them up before the toolbar
      // is measured and rendered anew.
      this._area.release();
      this._resetAndInvalidateToolbar();
    }
  }

  /** The visible children that stand in the toolbar itself. */
  _getVisibleAndNonOverflowContent(): Control[] {
    return this.getContent().filter(
      (child) =>
        child.getVisible() &&
        !this._layout.hasMovedOut(child) &&
        priorities.of(child) !== 'AlwaysOverflow',
    );
  }

  /**
   * The overflow button stands last and is included even when it is not needed; the count below
   * allows for that.
   */
  override _getToolbarInteractiveControls(): Control[] {
    return [
      ...this._getVisibleAndNonOverflowContent().filter(arrowKeys.isInteractive),
      this._getOverflowButton(),
    ];
  }

  _getToolbarInteractiveControlsCount(): number {
    // With three interactive children the list has four entries. The count is 4 when the button is
    // needed and 4 - 1 = 3 when it is not.
    return this._getToolbarInteractiveControls().length - (this._getOverflowButtonNeeded() ? 0 : 1);
  }

  // layout

  _requestLayout(): void {
    // A waiting layout is dropped first, so several requests in one turn lead to a single layout.
    clearTimeout(this._iFrameRequest);
    if (this.getAsyncMode()) {
      this._iFrameRequest = setTimeout(() => this._doLayout(), 0);
    } else {
      this._doLayout();
    }
  }

  /** What is about to be rendered anew is not worth measuring, nor focusing. */
  _doLayout(): void {
    if (!this._bInvalidatedAndNotRendered) {
      this._layout.run();
    }
    // Asked a second time, because a new rendering may have been requested during the layout. The
    // focus then waits for the layout after that rendering.
    if (!this._bInvalidatedAndNotRendered) {
      this._focus.apply();
    }
  }

  _resetAndInvalidateToolbar(): void {
    // While the toolbar is being destroyed its content is removed too, and that must not start
    // another rendering.
    if (!this._bIsBeingDestroyed) {
      this._renderAgain();
      this._layout.forget();
    }
  }

  _renderAgain(): void {
    // Before the first rendering there is no element to replace and no focus to keep. Setting the
    // flag then would serve no purpose, as the rendering is still to come.
    if (this.getDomRef()) {
      this._focus.preserve();
      this._bInvalidatedAndNotRendered = true;
      this.invalidate();
    }
  }

  // the overflow button

  _getOverflowButtonNeeded(): boolean {
    const isAlwaysOut = (child: Control) =>
      child.getVisible() && priorities.of(child) === 'AlwaysOverflow';
    // A visible child that must always overflow needs the button even if all the others fit and
    // the layout asks for none.
    return this._layout.isButtonNeeded || this.getContent().some(isAlwaysOut);
  }

  _getOverflowButton(): ToggleButton {
    let button = this.getAggregation('_overflowButton');
    if (!button) {
      button = this._getToggleButton('overflowButton').setAriaHasPopup('Menu');
      // Attached only on creation. This method is called often, and each further handler would
      // toggle the popover once more per press.
      button.attachPress(() => this._toggleOverflowArea());
      this.setAggregation('_overflowButton', button, true);
    }
    return button.setTooltip(getText('OVERFLOW_TOOLBAR_MORE'));
  }

  /** Nobody sees, reaches or hears it: it is there to be measured. */
  _getOverflowButtonClone(): ToggleButton {
    let clone = this.getAggregation('_overflowButtonClone');
    if (!clone) {
      clone = this._getToggleButton('overflowButtonClone')
        .setEnabled(false)
        .addStyleClass('kawMTBHiddenElement');
      // Replaced on this one instance, so other toggle buttons keep their tooltips.
      clone._getTooltip = () => '';
      this.setAggregation('_overflowButtonClone', clone, true);
    }
    return clone;
  }

  /**
   * The suffix keeps the ids of the button and its clone apart, while icon and type are the same
   * for both, so measuring the clone tells the width of the real one.
   */
  _getToggleButton(suffix: string): ToggleButton {
    return new ToggleButton(this.getId(suffix), {
      icon: 'kaw-icon://overflow',
      type: 'Transparent',
    });
  }

  /** Without a width no layout has run, so the area may not have its controls yet. */
  _toggleOverflowArea(): void {
    if (this._area.isOpen()) {
      this._area.close();
    } else {
      // The content is asked for at the moment of opening, so the popover gets the children that
      // the latest layout moved out.
      this._area.open(this._layout.getOverflowContent());
    }
  }

  /** Who is in a field there goes on in it, where the toolbar has got room for that. */
  _onAreaClosing(): void {
    // The focus has to be noted while the popover is still closing, since _onAreaClosed follows
    // with a new rendering for a provisional layout.
    if (this._layout.isProvisional) {
      this._focus.preserve();
    }
  }

  _onAreaClosed(): void {
    // The button is a toggle and would stay pressed when the popover closes by other means than a
    // press on it.
    this._getOverflowButton().setPressed(false);
    if (this._layout.isProvisional) {
      this._resetAndInvalidateToolbar();
    }
  }
}

export default OverflowToolbar;
