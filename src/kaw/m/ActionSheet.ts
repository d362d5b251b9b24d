/*
 * Shows a column of buttons in a popover that is created on first opening and has the sheet itself
 * as its content. Each rendering ties the current buttons to the sheet with a press handler, a
 * hidden text and a watch on their visibility; the next rendering, or the end of the sheet, undoes
 * those ties first. Opening, closing and the open state are all delegated to the popover, whose
 * events the sheet fires again as its own.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { ManagedObject } from '../ui/base/ManagedObject.ts';
import { ManagedObjectWatcher } from '../ui/base/ManagedObjectWatcher.ts';
import { Control } from '../ui/core/Control.ts';
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import StaticArea from '../ui/core/StaticArea.ts';
import type { UIArea } from '../ui/core/UIArea.ts';
import Device from '../ui/Device.ts';
import ActionSheetRenderer from './ActionSheetRenderer.ts';
import { Button } from './Button.ts';
import { type Opener, Popover } from './Popover.ts';
import getText from './shared/getText.ts';

const EVENTS = ['beforeOpen', 'afterOpen', 'beforeClose', 'afterClose'];

/** Buttons one below the other, above the page. A press on any of them closes the sheet. */
export class ActionSheet extends Control {
  static {
    declareClass(this, 'kaw.m.ActionSheet', {
      metadata: {
        library: 'kaw.m',
        properties: {
          placement: { type: 'kaw.m.PlacementType', defaultValue: 'Bottom' },
          /** Only phones show one. */
          showCancelButton: { type: 'boolean', defaultValue: true },
        },
        defaultAggregation: 'buttons',
        aggregations: {
          buttons: { type: 'kaw.m.Button', multiple: true, singularName: 'button' },
          _cancelButton: { type: 'kaw.m.Button', multiple: false, visibility: 'hidden' },
          _popover: { type: 'kaw.m.Popover', multiple: false, visibility: 'hidden' },
          _invisibleAriaTexts: {
            type: 'kaw.ui.core.InvisibleText',
            multiple: true,
            visibility: 'hidden',
          },
        },
        events: { beforeOpen: {}, afterOpen: {}, beforeClose: {}, afterClose: {} },
      },
      renderer: ActionSheetRenderer,
    });
  }

  constructor(...args: Arguments<ActionSheet>) {
    super(...args);
  }

  /** The buttons that were rendered last, with the hidden texts that tell their positions. */
  declare _positionTexts: Map<Button, InvisibleText>;
  /** A button that hides or shows changes the positions of the others. */
  declare _watcher: ManagedObjectWatcher;

  override init(): void {
    this._positionTexts = new Map();
    this._watcher = new ManagedObjectWatcher(() => this.invalidate());
  }

  override exit(): void {
    this._releaseButtons();
  }

  /**
   * Placement, modality and arrow are set anew at each opening, so a placement changed in between
   * takes effect the next time. A phone gets a modal popover without an arrow.
   */
  openBy(opener: Opener): this {
    const { phone } = Device.system;
    this._getPopover()
      .setPlacement(this.getPlacement())
      .setModal(phone)
      .setShowArrow(!phone)
      .openBy(opener);
    return this;
  }

  close(): this {
    // Before the first opening there is no popover, and closing does nothing.
    this.getAggregation('_popover')?.close();
    return this;
  }

  isOpen(): boolean {
    return !!this.getAggregation('_popover')?.isOpen();
  }

  /** It is shown by its own popover, and never by its parent. */
  override getUIArea(): UIArea | null {
    return this.isOpen() ? StaticArea.getUIArea() : null;
  }

  /**
   * While the sheet is closed it has no UI area to render into, so requests to render are dropped.
   */
  override invalidate(origin?: ManagedObject): void {
    if (this.isOpen()) {
      super.invalidate(origin);
    }
  }

  override onBeforeRendering(): void {
    // Must come first: without it, a button rendered twice would carry two press handlers and
    // refer to two hidden texts.
    this._releaseButtons();
    for (const button of this._getAllButtons()) {
      const text = new InvisibleText(button.getId('actionSheetHiddenText'));
      // The last argument suppresses invalidation, as this runs within a rendering and would
      // otherwise ask for another one.
      this.addAggregation('_invisibleAriaTexts', text, true);
      this._positionTexts.set(button, text);
      this._watcher.observe(button, { properties: ['visible'] });
      // The method itself is attached, not an arrow function, because detaching needs the same
      // function and listener again.
      button.attachPress(this.close, this).addAssociation('ariaDescribedBy', text, true);
    }
  }

  _getAllButtons(): Button[] {
    return this.getButtons();
  }

  /**
   * Made on first use and then kept. It is not among the buttons of the public aggregation, so it
   * gets no position text and closes the sheet through its own handler.
   */
  _getCancelButton(): Button {
    let button = this.getAggregation('_cancelButton');
    if (!button) {
      button = new Button(this.getId('cancelBtn'), { type: 'Reject', press: () => this.close() });
      this.setAggregation('_cancelButton', button.setText(getText('MSGBOX_CANCEL')), true);
    }
    return button;
  }

  _getPopover(): Popover {
    let popover = this.getAggregation('_popover');
    if (!popover) {
      popover = new Popover(this.getId('popover'), { showHeader: false });
      // The popover renders the sheet without owning it, so the sheet keeps its parent.
      popover._getAllContent = () => [this];
      for (const name of EVENTS) {
        popover.attachEvent(name, () => this.fireEvent(name));
      }
      this.setAggregation('_popover', popover.addStyleClass('kawMActionSheetPopover'), true);
    }
    return popover;
  }

  /**
   * Associations are removed before the texts they point to are destroyed. The map is emptied
   * afterwards, so a repeated call finds nothing to detach.
   */
  _releaseButtons(): void {
    for (const [button, text] of this._positionTexts) {
      button.detachPress(this.close, this).removeAssociation('ariaDescribedBy', text, true);
    }
    this._positionTexts.clear();
    this._watcher.disconnect();
    this.destroyAggregation('_invisibleAriaTexts', true);
  }
}

export default ActionSheet;
