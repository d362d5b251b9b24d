/*
 * Builds the content of a popover anew at every opening. Each item supplies a button for the
 * toolbar and may put hidden content of its own beneath it. When pressed, the buttons call back
 * into _showCustomContent and _cleanSelection, which rely on the shown content and the button list
 * kept here.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { Control } from '../ui/core/Control.ts';
import { Element } from '../ui/core/Element.ts';
import type { Button } from './Button.ts';
import { type Opener, Popover } from './Popover.ts';
import { ToggleButton } from './ToggleButton.ts';
import { Toolbar } from './Toolbar.ts';

/** Opens at the header of a column: a button for each item, and below them the content of one at most. */
export class ColumnHeaderPopover extends Element {
  static {
    declareClass(this, 'kaw.m.ColumnHeaderPopover', {
      metadata: {
        library: 'kaw.m',
        defaultAggregation: 'items',
        aggregations: {
          items: { type: 'kaw.m.ColumnPopoverItem', multiple: true, singularName: 'item' },
          _popover: { type: 'kaw.m.Popover', multiple: false, visibility: 'hidden' },
        },
      },
    });
  }

  declare _oShownCustomContent: Control | null;
  declare _buttons: Button[];

  constructor(...args: Arguments<ColumnHeaderPopover>) {
    super(...args);
  }

  override init(): void {
    this._oShownCustomContent = null;
    this._buttons = [];
    const popover = new Popover(this.getId('popover'), { showHeader: false, placement: 'Bottom' });
    this.setAggregation('_popover', popover, true);
  }

  /** Shows the items as they are now. */
  openBy(opener: Opener): this {
    const toolbar = new Toolbar();
    // The old content goes first, and with it the former buttons, whose ids are used again below.
    // The toolbar is added before any item is asked for its button, so what items add comes below
    // it.
    const popover = this._getPopover().destroyContent().addContent(toolbar);
    // What was shown at the last opening has just been destroyed and must not be touched again.
    this._oShownCustomContent = null;
    this._buttons = this.getItems().map((item, at) =>
      item._createButton(this.getId(`button${at}`), this),
    );
    for (const button of this._buttons) {
      toolbar.addContent(button);
    }
    popover.openBy(opener);
    return this;
  }

  _getPopover(): Popover {
    return this.getAggregation('_popover')!;
  }

  _showCustomContent(content: Control | null): void {
    // Hiding comes before showing, so passing the content that is already shown leaves it visible.
    // Null only hides.
    this._oShownCustomContent?.setVisible(false);
    this._oShownCustomContent = content;
    content?.setVisible(true);
  }

  /** Releases all toggle buttons but the one that was pressed. */
  _cleanSelection(pressed: Button): void {
    for (const button of this._buttons) {
      if (button !== pressed && button instanceof ToggleButton) {
        button.setPressed(false);
      }
    }
  }
}

export default ColumnHeaderPopover;
