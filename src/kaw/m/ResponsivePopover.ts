/*
 * Wraps a Popover, or a Dialog on a phone, behind one set of properties, aggregations and events.
 * The inner control is created in `init` and does the showing: properties are passed on as they
 * are set, content is forwarded, associations are copied at each opening, and events are fired
 * again from here. Begin and end buttons go into a toolbar made on first need, which becomes the
 * inner control's footer. The Dialog also gets a close button in its standard header.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import type { Popup } from '../ui/core/Popup.ts';
import Device from '../ui/Device.ts';
import { Bar } from './Bar.ts';
import { Button } from './Button.ts';
import { Dialog } from './Dialog.ts';
import { type Opener, Popover } from './Popover.ts';
import popoverMetadata from './popover/popoverMetadata.ts';
import PopupOwnerRenderer from './popup/PopupOwnerRenderer.ts';
import getText from './shared/getText.ts';
import { Toolbar } from './Toolbar.ts';
import { ToolbarSpacer } from './ToolbarSpacer.ts';

type End = 'begin' | 'end';

const EVENTS = Object.keys(popoverMetadata.events);
const ASSOCIATIONS = ['ariaLabelledBy', 'ariaDescribedBy'];

/** A popover, or on a phone a dialog that fills the screen. Settings that a dialog lacks count for nothing there. */
export class ResponsivePopover extends Control {
  static {
    const { properties, aggregations, associations, events } = popoverMetadata;
    // The suffix has to match the id that `init` gives the inner control, or the forwarded
    // aggregations would find no target.
    const inner = (name: keyof typeof aggregations) => ({
      ...aggregations[name],
      forwarding: { idSuffix: '-popover', aggregation: name },
    });
    declareClass(this, 'kaw.m.ResponsivePopover', {
      metadata: {
        library: 'kaw.m',
        properties: {
          ...properties,
          /** In the header of the dialog. */
          showCloseButton: { type: 'boolean', defaultValue: true },
        },
        defaultAggregation: 'content',
        aggregations: {
          content: inner('content'),
          customHeader: inner('customHeader'),
          subHeader: inner('subHeader'),
          footer: inner('footer'),
          /** These two stand in a footer of their own. */
          beginButton: { type: 'kaw.m.Button', multiple: false },
          endButton: { type: 'kaw.m.Button', multiple: false },
          _popup: { type: 'kaw.ui.core.Control', multiple: false, visibility: 'hidden' },
        },
        associations,
        events,
      },
      renderer: PopupOwnerRenderer,
    });
  }

  constructor(...args: Arguments<ResponsivePopover>) {
    super(...args);
  }

  declare _oControl: Popover | Dialog;
  /**
   * What was last set for each end; `_getButton` decides whether it still counts.
   */
  declare _buttons: Partial<Record<End, Button | null | undefined>>;
  declare _buttonFooter: Toolbar | undefined;
  declare _closeButton: Button | undefined;
  declare _opener: Opener | undefined;

  override init(): void {
    const id = this.getId('popover');
    this._buttons = {};
    // The kind is chosen once, when the control is created, and stays for its lifetime.
    this._oControl = Device.system.phone ? new Dialog(id, { stretch: true }) : new Popover(id);
    // The Dialog's header is looked up just before it is drawn, so the close button is in place
    // for that rendering.
    this._oControl.addDelegate({ onBeforeRendering: () => this._updateCloseButton() });
    this.setAggregation('_popup', this._oControl, true);
    for (const name of EVENTS) {
      this._oControl.attachEvent(name, (event) =>
        this.fireEvent(name, { openBy: event.getParameter('openBy') ?? this._opener }),
      );
    }
  }

  openBy(opener: Opener, skipRegistry = false): this {
    const inner = this._oControl;
    // Stored before opening, since the events fired on the way may need it.
    this._opener = opener;
    inner.setAssociation('initialFocus', this.getInitialFocus(), true);
    for (const name of ASSOCIATIONS) {
      // Emptied first, so that opening again does not pile up ids from earlier times. Changes made
      // while it is open take effect at the next opening.
      inner.removeAllAssociation(name, true);
      for (const id of this.getAssociation(name, [])) {
        inner.addAssociation(name, id, true);
      }
    }
    if (inner instanceof Popover) {
      inner.openBy(opener, skipRegistry);
    } else {
      inner.open();
    }
    return this;
  }

  close(): this {
    this._oControl.close();
    return this;
  }

  isOpen(): boolean {
    return this._oControl.isOpen();
  }

  // what the inner control shows

  override setProperty(name: string, value: unknown): this {
    super.setProperty(name, value, true);
    // A property that the inner control lacks, such as `showCloseButton`, is kept here alone and
    // has no effect there.
    this._oControl.getMetadata().getProperty(name)?.set(this._oControl, value);
    this._updateCloseButton();
    return this;
  }

  override getDomRef(suffix?: string): HTMLElement | null {
    // The optional access covers a call made before `init` has set the inner control.
    return this._oControl?.getDomRef(suffix) ?? null;
  }

  override addStyleClass(names: string): this {
    this._oControl.addStyleClass(names);
    return this;
  }

  override removeStyleClass(names: string): this {
    this._oControl.removeStyleClass(names);
    return this;
  }

  override hasStyleClass(names: string): boolean {
    return this._oControl.hasStyleClass(names);
  }

  /** Its parent doesn't show it. */
  override invalidate(): void {}

  getBeginButton(): Button | null {
    return this._getButton('begin');
  }

  setBeginButton(button: Button | null | undefined): this {
    return this._setButton('begin', button);
  }

  getEndButton(): Button | null {
    return this._getButton('end');
  }

  setEndButton(button: Button | null | undefined): this {
    return this._setButton('end', button);
  }

  destroyBeginButton(): this {
    this.getBeginButton()?.destroy();
    return this;
  }

  destroyEndButton(): this {
    this.getEndButton()?.destroy();
    return this;
  }

  _getPopup(): Popup {
    return this._oControl.oPopup;
  }

  _getButtonFooter(): Toolbar {
    if (!this._buttonFooter) {
      // The spacer comes first and takes the free room, which pushes the buttons to the far end.
      this._buttonFooter = new Toolbar(this.getId('footer'), { content: new ToolbarSpacer() });
      this._oControl.setFooter(this._buttonFooter);
    }
    return this._buttonFooter;
  }

  _getButton(end: End): Button | null {
    const button = this._buttons[end];
    // A button that has been destroyed or moved to another parent is no longer in the footer, so
    // it is reported as null although it is still stored.
    return button && button.getParent() === this._buttonFooter ? button : null;
  }

  _setButton(end: End, button: Button | null | undefined): this {
    const former = this._getButton(end);
    // The former button is taken out but not destroyed, so it remains with the caller.
    if (former) {
      this._buttonFooter?.removeContent(former);
    }
    this._buttons[end] = button;
    if (button) {
      // Position 0 belongs to the spacer. Begin goes in at 1 and end goes last, so the order is
      // spacer, begin, end, whichever is set first.
      this._getButtonFooter().insertContent(button, end === 'begin' ? 1 : Number.POSITIVE_INFINITY);
    }
    return this;
  }

  /** A dialog that fills the screen leaves nothing outside to tap on. */
  _updateCloseButton(): void {
    const inner = this._oControl;
    // Stays false for a Popover, for a Dialog that is not open, and for one with a custom header,
    // which then has to offer its own way out.
    const header =
      inner instanceof Dialog && inner.isOpen() && !inner.getCustomHeader() && inner._header.get();
    // The button is made once and reused at later openings; a second one would repeat its id.
    if (header instanceof Bar && !this._closeButton) {
      this._closeButton = new Button(this.getId('closeButton'), {
        icon: 'kaw-icon://decline',
        tooltip: getText('POPUP_CLOSE'),
        press: () => this.close(),
      });
      header.addContentRight(this._closeButton);
    }
    // Runs on each call, so a change of `showCloseButton` reaches an existing button at once
    // through `setProperty`.
    this._closeButton?.setVisible(this.getShowCloseButton());
  }
}

export default ResponsivePopover;
