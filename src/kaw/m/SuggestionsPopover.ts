/**
 * The popup in which a text field offers its suggestions: a popover under the field, or on phones a
 * dialog with an input of its own. Fields load this module when they first have something to offer.
 */
import type { Control } from '../ui/core/Control.ts';
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import LabelEnablement from '../ui/core/LabelEnablement.ts';
import ValueStateSupport from '../ui/core/ValueStateSupport.ts';
import PageGeometry from '../ui/dom/PageGeometry.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { Button } from './Button.ts';
import type { Dialog } from './Dialog.ts';
import type { Input } from './Input.ts';
import type { InputBase } from './InputBase.ts';
import type { NavigationKey } from './inputUtils/coreItems.ts';
import highlightDOMElements from './inputUtils/highlightDOMElements.ts';
import scrollToItem from './inputUtils/scrollToItem.ts';
import { List } from './List.ts';
import type { ListBase } from './ListBase.ts';
import type { ListItemBase } from './ListItemBase.ts';
import { Popover } from './Popover.ts';
import deviceKind from './shared/deviceKind.ts';
import getText from './shared/getText.ts';
import type { SuggestionsDialog } from './suggestions/createDialog.ts';
import { FocusMarker, type Place } from './suggestions/FocusMarker.ts';
import headerLinks from './suggestions/headerLinks.ts';
import { ValueStateHeader } from './ValueStateHeader.ts';

export interface SuggestionsOptions {
  isDialog: boolean;
  /** The keys have moved the marker: to a row, or without one to the field or the header. */
  onNavigation(row: ListItemBase | undefined, previous: ListItemBase | undefined): void;
}

const LIST_TEXTS = '.kawMSLIInfo [id$="-infoText"], .kawMSLITitleOnly [id$="-titleText"]';

export class SuggestionsPopover {
  private readonly field: InputBase;
  private readonly options: SuggestionsOptions;
  private readonly popup: Popover | Dialog;
  private readonly phone: SuggestionsDialog | undefined;
  private readonly header = new ValueStateHeader();
  private readonly marker: FocusMarker;
  private container: ListBase | undefined;
  private showMore: Control | undefined;
  /** What the dialog was opened with, until the user types. */
  private given: string | undefined;

  /** The field takes the popup into an aggregation, and so destroys all that is made here. */
  constructor(field: InputBase, options: SuggestionsOptions) {
    this.field = field;
    this.options = options;
    this.marker = new FocusMarker(this, field);
    if (options.isDialog) {
      this.phone = kaw.ui.requireSync('kaw/m/suggestions/createDialog')(field.getId('popup'));
      this.popup = this.phone.dialog.addContent(this.header);
      this.phone.input.attachLiveChange(() => {
        this.given = undefined;
      });
    } else {
      this.popup = new Popover(field.getId('popup'), {
        showArrow: false,
        placement: 'VerticalPreferredBottom',
        initialFocus: field,
        horizontalScrolling: false,
        ariaModal: false,
        customHeader: this.header,
      });
      this.popup.oPopup.isBesideTyping = true;
    }

    this.popup.addStyleClass('kawMSuggestionsPopover kawUiNoContentPadding');
    this.popup.addAriaLabelledBy(InvisibleText.getStaticId('kaw.m', 'INPUT_AVALIABLE_VALUES'));
    this.popup.attachEvent('beforeOpen', () => this.onBeforeOpen());
    this.popup.attachEvent('afterClose', () => this.updateFocus('field'));
    this.header.addEventDelegate(headerLinks.createDelegate(this, field));
    field.addDelegate({ onkawtabnext: (event) => headerLinks.enter(this, event) });
  }

  // parts

  getPopover(): Popover | Dialog {
    return this.popup;
  }

  /** Only a dialog has one. */
  getInput(): Input | undefined {
    return this.phone?.input;
  }

  /** The text that the user has made in the dialog. Without one the field keeps its own, which may be new. */
  getTyped(): string | undefined {
    const text = this.phone?.input.getValue();
    return text === this.given ? undefined : text;
  }

  getItemsContainer(): ListBase | undefined {
    return this.container?.isDestroyed() ? undefined : this.container;
  }

  /** Puts a table into the popup, or without one a new list. */
  initContent(container: ListBase = this.createList()): ListBase {
    this.container = container;
    this.popup.addContent(container);
    return container;
  }

  /** Takes the button over; without one the former is destroyed. */
  setShowMoreButton(button: Button | undefined): void {
    this.showMore?.destroy();
    this.showMore = button;
    if (button && this.popup instanceof Popover) {
      const spacer = new (kaw.ui.requireSync('kaw/m/ToolbarSpacer'))();
      this.showMore = new (kaw.ui.requireSync('kaw/m/Toolbar'))({ content: [spacer, button] });
      this.popup.setFooter(this.showMore);
    } else if (button) {
      this.phone?.dialog.setEndButton(button);
    }
  }

  hasShowMoreButton(): boolean {
    return !!this.showMore;
  }

  /** Marks the typed text in the rows of a list. */
  highlightList(text: string): void {
    const texts = this.getItemsContainer()?.getDomRef()?.querySelectorAll(LIST_TEXTS);
    highlightDOMElements(texts, text, true);
  }

  // opening

  isOpen(): boolean {
    return this.popup.isOpen();
  }

  /** While it closes, keys are for the field again. */
  takesKeys(): boolean {
    return this.popup.oPopup._isShown();
  }

  open(): void {
    if (this.popup instanceof Popover) {
      this.popup.openBy(this.field, true);
    } else {
      this.popup.open();
    }
  }

  close(): void {
    this.popup.close();
  }

  /** Whether the focus has gone into the popup. */
  hasFocus(): boolean {
    return !!this.popup.getDomRef()?.contains(document.activeElement);
  }

  // keyboard

  handleListNavigation(event: ControlEvent, key: NavigationKey, hasSelection: boolean): void {
    if (event.isMarked() || !this.field._isChangeable() || !this.isOpen()) {
      return;
    }
    event.preventDefault();
    event.stopPropagation();

    const previous = this.marker.row;
    this.updateFocus(this.marker.findTarget(key, hasSelection));
    const { row } = this.marker;
    this.options.onNavigation(row, previous);
    if (deviceKind.isDesktop()) {
      scrollToItem(row, this.popup);
    }
  }

  /** Fires none of the list's events. A group header, or no row, ends the selection. */
  selectRow(row: ListItemBase | null | undefined): void {
    if (row && !row.isGroupHeader()) {
      this.getItemsContainer()?.setSelectedItem(row, true);
    } else {
      this.getItemsContainer()?.removeSelections(true);
    }
  }

  updateFocus(place: Place): void {
    this.marker.moveTo(place);
  }

  getFocusedListItem(): ListItemBase | undefined {
    return this.marker.row;
  }

  getActiveDescendantId(): string | undefined {
    return this.marker.getActiveId();
  }

  // value state

  _getValueStateHeader(): ValueStateHeader {
    return this.header;
  }

  /** Whether the marker is on the header. */
  getValueStateActiveState(): boolean {
    return this.marker.isOnHeader;
  }

  getValueStateLinks(): HTMLElement[] {
    return [...(this.header.getDomRef()?.querySelectorAll('a') ?? [])];
  }

  /** Shows the value state that the field has now. */
  updateValueState(): void {
    const { field, header, popup } = this;
    const state = field.getValueState();
    const formatted = field.getFormattedValueStateText();
    const plain = field.getValueStateText() || (ValueStateSupport.getAdditionalText(state) ?? '');

    this.getInput()?.setValueState(state);
    popup.removeStyleClass(`kawMSuggestionsPopover${header.getValueState()}State`);
    header.showText(formatted?.getHtmlText() ? formatted : plain);
    header.setValueState(field.getShowValueStateMessage() ? state : 'None');
    popup.addStyleClass(`kawMSuggestionsPopover${header.getValueState()}State`);
  }

  private onBeforeOpen(): void {
    const { field, popup } = this;
    this.updateValueState();
    field.closeValueStateMessage();
    if (popup instanceof Popover) {
      const root = field.getDomRef();
      const width = root && PageGeometry.boxOf(root).width;
      popup.setContentMinWidth(width ? `${width}px` : '');
    } else if (this.phone) {
      const [label] = LabelEnablement._getLabelTexts(field);
      this.phone.title.setText(label || getText('SELECT_PICKER_TITLE_TEXT'));
      this.given = field.getValue();
      this.phone.input.setValue(this.given).setPlaceholder(field.getPlaceholder());
    }
  }

  private createList(): List {
    const list = new List(this.field.getId('popup-list'), {
      showNoData: false,
      mode: 'SingleSelectMaster',
      rememberSelections: false,
      width: '100%',
      showSeparators: 'None',
      busyIndicatorDelay: 0,
      ariaLabelledBy: InvisibleText.getStaticId('kaw.m', 'INPUT_AVALIABLE_VALUES'),
    });
    list.applyAriaRole('listbox');
    return list;
  }
}

export default SuggestionsPopover;
