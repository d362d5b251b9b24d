/**
 * The popover in which a select shows its list, or on phones the dialog. This module and all that it
 * imports are loaded when a select first needs its picker.
 */
import IconPool from '../../ui/core/IconPool.ts';
import { InvisibleText } from '../../ui/core/InvisibleText.ts';
import PageGeometry from '../../ui/dom/PageGeometry.ts';
import { Bar } from '../Bar.ts';
import { Button } from '../Button.ts';
import type { Dialog } from '../Dialog.ts';
import { Popover } from '../Popover.ts';
import type { Select } from '../Select.ts';
import { SimpleFixFlex } from '../SimpleFixFlex.ts';
import getText from '../shared/getText.ts';
import { Title } from '../Title.ts';
import { ValueStateHeader } from '../ValueStateHeader.ts';

/**
 * Added before opening and removed after closing, as one string, so both classes come and go
 * together.
 */
const OPEN_CLASSES = 'kawMSltPressed kawMSltExpanded';

export class SelectPicker {
  /**
   * Its kind is chosen once, in the constructor; later code tells the two apart with instanceof
   * Popover.
   */
  readonly popup: Popover | Dialog;

  private readonly select: Select;
  /**
   * Shows the text of the value state above the list, and also serves as a label of the popup
   * while there is a state.
   */
  private readonly header = new ValueStateHeader().addStyleClass('kawMSltPickerValueState');

  constructor(select: Select) {
    this.select = select;
    this.popup = select.getPickerType() === 'Dialog' ? this.createDialog() : this.createPopover();
    select.setAggregation('picker', this.popup, true);

    const { popup } = this;
    // The popup itself doesn't scroll; the list sits in the flexible part below the fixed header.
    popup.setHorizontalScrolling(false).setVerticalScrolling(false);
    popup.addStyleClass('kawMSltPicker kawMSltPicker-CTX kawUiNoContentPadding');
    popup.addAriaLabelledBy(InvisibleText.getStaticId('kaw.m', 'INPUT_AVALIABLE_VALUES'));
    popup.attachEvent('beforeOpen', () => this.onBeforeOpen());
    popup.attachEvent('afterOpen', () => this.onAfterOpen());
    popup.attachEvent('afterClose', () => this.onAfterClose());
    // From here on the list lives in the popup, no longer in the select's own hidden aggregation.
    popup.addContent(
      new SimpleFixFlex(select.getId('valueStateText'), {
        fixContent: this.header,
        flexContent: select.getList(),
      }),
    );
    // Comes last because it needs both the popup and the header; a state set before the picker
    // existed is taken over here.
    this.update();
  }

  open(): void {
    if (this.popup instanceof Popover) {
      this.popup.openBy(this.select);
    } else {
      this.popup.open();
    }
  }

  /** Follows the settings of the select. */
  update(): void {
    const { select, popup, header } = this;
    const state = select.getValueState();
    // This method can run many times, so the header is added as a label only if it isn't one yet.
    const isLabelled = popup.getAriaLabelledBy().includes(header.getId());

    header.setValueState(state).setText(select._getValueStateText());
    if (state === 'None') {
      popup.removeAriaLabelledBy(header);
    } else if (!isLabelled) {
      popup.addAriaLabelledBy(header);
    }
    // Only the popover gets the class for wrapped items; a dialog is left as it is.
    if (popup instanceof Popover) {
      popup.toggleStyleClass('kawMPickerWrappedItems', select.getWrapItemsText());
    }
  }

  /**
   * The initial focus is the select itself, so it keeps receiving the keys while the list is open.
   */
  private createPopover(): Popover {
    return new Popover({
      showArrow: false,
      showHeader: false,
      placement: 'VerticalPreferredBottom',
      initialFocus: this.select,
    });
  }

  private createDialog(): Dialog {
    // The import of Dialog at the top is for its type alone and is gone at run time, so the class
    // is loaded here, and only when a dialog is wanted.
    const DialogClass = kaw.ui.requireSync('kaw/m/Dialog');
    const customHeader = new Bar({
      titleAlignment: 'Auto',
      contentMiddle: new Title({ text: getText('SELECT_PICKER_TITLE_TEXT'), level: 'H1' }),
      contentRight: new Button({
        icon: IconPool.getIconURI('decline'),
        // A stretched dialog leaves no outside to tap, so this button offers a way to close it.
        press: () => this.select.close(),
      }),
    });
    return new DialogClass({ stretch: true, customHeader });
  }

  /**
   * Sets up the select first, then fires its event, so listeners run before the popup is measured
   * or given its focus.
   */
  private onBeforeOpen(): void {
    const { select, popup } = this;
    select.addStyleClass(OPEN_CLASSES).closeValueStateMessage();
    select.fireBeforeOpen();
    if (popup instanceof Popover) {
      const root = select.getDomRef();
      const width = root && PageGeometry.boxOf(root).width;
      // The list gets at least the width of the select: 240 pixels give "240px". A select without
      // an element, or with width 0, gives an empty string and so no minimum.
      popup.setContentMinWidth(width ? `${width}px` : '');
      select._onBeforeOpenPopover();
    } else {
      // The id is empty when nothing is selected, and then the list takes the focus.
      popup.setInitialFocus(select.getSelectedItemId() || select.getList());
      select._onBeforeOpenDialog();
    }
  }

  private onAfterOpen(): void {
    const { select } = this;
    select._updateOpenState();
    // Waits until the popup is open, since the list has no place on the page to scroll in before
    // that.
    select.scrollToItem(select.getSelectedItem());
  }

  private onAfterClose(): void {
    this.select.removeStyleClass(OPEN_CLASSES)._updateOpenState();
    // onBeforeOpen() closed this message, so it is brought up to date once the popup is gone.
    this.select._updateValueStateMessage();
  }
}

export default SelectPicker;
