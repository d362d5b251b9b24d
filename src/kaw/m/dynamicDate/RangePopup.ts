/** The popover of a dynamic date range: a page that lists the options, and one that asks for the parameters of one. */
import type { Control } from '../../ui/core/Control.ts';
import followLanguage from '../../ui/core/followLanguage.ts';
import { InvisibleText } from '../../ui/core/InvisibleText.ts';
import { Button } from '../Button.ts';
import type { DynamicDateOption } from '../DynamicDateOption.ts';
import type { DynamicDateRange } from '../DynamicDateRange.ts';
import { GroupHeaderListItem } from '../GroupHeaderListItem.ts';
import { Label } from '../Label.ts';
import { List } from '../List.ts';
import { NavContainer } from '../NavContainer.ts';
import { Page } from '../Page.ts';
import { type Opener, Popover } from '../Popover.ts';
import focusRing from '../popup/focusRing.ts';
import { ResponsivePopover } from '../ResponsivePopover.ts';
import deviceKind from '../shared/deviceKind.ts';
import getText from '../shared/getText.ts';
import { Toolbar } from '../Toolbar.ts';
import dynamicDateKeys from './dynamicDateKeys.ts';
import { OptionListItem } from './OptionListItem.ts';

/**
 * The pages, the buttons and the popover are built once, in the constructor. Each open() refills
 * the list, and each press on an option with parameters refills the second page. The pressed
 * option is kept in a field, which apply() reads when the choice is confirmed.
 */
export class RangePopup {
  private readonly range: DynamicDateRange;
  private readonly list = new List({ showSeparators: 'None', mode: 'SingleSelectMaster' });
  private readonly datesLabel = new Label({ wrapping: true });
  private readonly optionsPage: Page;
  private readonly valueHelpPage: Page;
  private readonly pages: NavContainer;
  private readonly confirm: Button;
  private readonly popover: ResponsivePopover;
  /** The one that was pressed last. */
  private option: DynamicDateOption | undefined;

  constructor(range: DynamicDateRange) {
    const close = () => this.close();
    this.range = range;
    // While the focus is in the list, the events that show or hide a popup close this one.
    this.list.addEventDelegate({ onkawshow: close, onkawhide: close });
    this.optionsPage = new Page({
      showHeader: deviceKind.isPhone(),
      content: this.list,
    });
    this.valueHelpPage = new Page({
      showNavButton: true,
      footer: new Toolbar({ content: this.datesLabel }),
      navButtonPress: () => this.showOptions(),
    }).addStyleClass('kawMDynamicDateRangePopover');
    this.pages = new NavContainer({
      autoFocus: false,
      pages: [this.optionsPage, this.valueHelpPage],
      afterNavigate: () => this.focusPage(),
    });
    this.confirm = new Button(range.getId('confirm'), {
      type: 'Emphasized',
      press: () => this.apply(),
    });
    followLanguage(this.optionsPage, (page) => page.setTitle(getText('DDR_OPTIONS_TITLE')));
    followLanguage(this.confirm, (ok) => ok.setText(getText('DYNAMIC_DATE_RANGE_CONFIRM')));
    // createPopover() takes the pages and the confirm button from their fields, so both must exist
    // by now. RangeInput finds the popover through this aggregation and names it as the element it
    // controls.
    this.popover = this.createPopover();
    range.setAggregation('_popup', this.popover, true);
  }

  isOpen(): boolean {
    return this.popover.isOpen();
  }

  open(opener: Opener): void {
    const offered = this.range._offered;
    // The old items must go first: the ids of the new ones come from the option keys and would
    // otherwise be taken twice.
    this.list.destroyItems();
    // A text in this list is the header of a group; any other entry is an option.
    for (const entry of offered.list(offered.getAll(), true)) {
      this.list.addItem(
        typeof entry === 'string'
          ? new GroupHeaderListItem().setTitle(entry)
          : this.createItem(entry),
      );
    }
    // Selection and page are set before the opening, because focusPage() relies on both once the
    // popover is open.
    this.findItemOfValue()?.setSelected(true);
    this.showOptions();
    this.popover.openBy(opener);
  }

  close(): void {
    this.popover.close();
  }

  private createPopover(): ResponsivePopover {
    const { range } = this;
    const cancel = new Button(range.getId('cancel'), {
      press: () => this.close(),
    });
    followLanguage(cancel, () => cancel.setText(getText('DYNAMIC_DATE_RANGE_CANCEL')));
    const popover = new ResponsivePopover(range.getId('RP'), {
      contentHeight: '512px',
      contentWidth: '320px',
      showCloseButton: false,
      showArrow: false,
      showHeader: false,
      placement: 'VerticalPreferredBottom',
      ariaLabelledBy: InvisibleText.getStaticId('kaw.m', 'INPUT_AVALIABLE_VALUES'),
      content: this.pages,
      beginButton: this.confirm,
      endButton: cancel,
      afterOpen: () => this.focusPage(),
    }).addStyleClass('kawMDDRPopover');

    // a count out of range is no fault of the form around the range
    popover.attachEvent('validationError', (event) => event.cancelBubble());
    if (popover._oControl instanceof Popover) {
      popover._oControl._getSingleNavContent = () => undefined;
    } else {
      popover.addStyleClass('kawUiNoContentPadding');
    }
    return popover;
  }

  private createItem(option: DynamicDateOption): OptionListItem {
    const { range } = this;
    // An option without parameters has nothing to ask for, so a press applies it at once. Any
    // other leads to the second page.
    const isFixed = option.getValueHelpUITypes(range).length === 0;
    // Blanks are taken out of the key because an id must not contain any.
    const item = new OptionListItem(range.getId(`option-${option.getKey().replaceAll(' ', '')}`), {
      type: isFixed ? 'Active' : 'Navigation',
      wrapping: true,
      press: () => {
        // This comes before both branches, since apply() takes the option from the field and not
        // as an argument.
        this.option = option;
        if (isFixed) {
          this.apply();
        } else {
          this.showValueHelp(option);
        }
      },
    });
    return item.setTitle(option.getText(range)).setOptionKey(option.getKey());
  }

  /** A value that counts units is found in the row that stands for its direction. */
  private findItemOfValue(): OptionListItem | undefined {
    // A value LASTWEEKS and a row with the key LASTDAYS both become LAST and so match. A key that
    // counts no units, such as TODAY or LASTWEEK, stands for itself.
    const toRowKey = (key: string) => dynamicDateKeys.toPeriod(key)?.direction ?? key;
    const wanted = toRowKey(this.range.getValue()?.operator ?? '');
    return this.list
      .getItems()
      .filter((item) => item instanceof OptionListItem)
      .find((item) => toRowKey(item.getOptionKey()) === wanted);
  }

  private showOptions(): void {
    this.showFooter(false);
    // The popover may have been closed on the second page, so an opening has to go back first. On
    // the list there is nothing to go back to.
    if (this.pages.getCurrentPage() !== this.optionsPage) {
      this.pages.back();
    }
  }

  private showValueHelp(option: DynamicDateOption): void {
    const { range, valueHelpPage: page } = this;
    page.destroyContent().setTitle(option.getText(range));
    // The parameters belong to the option shown before and are dropped before the controls of the
    // new one are made.
    range._parameters.clear();
    // refresh() writes this label only when there is an output, so the dates of the previous
    // option would stay without this line.
    this.datesLabel.setText('');
    for (const control of option.createValueHelpUI(range, () => this.refresh(option))) {
      page.addContent(control);
      this.describe(control);
    }
    this.showFooter(true);
    // The first refresh sets the confirm button and the dates from the initial values, before the
    // user changes anything.
    this.refresh(option);
    // the way back takes the same transition, and an opening must not wait for one
    this.pages.to(page, 'show');
  }

  /** The days of a calendar tell their dates themselves. */
  private describe(control: Control): void {
    // The page mixes labels, fields and boxes, so an association is filled only where the
    // control's class declares it.
    const has = (name: string) => control.getMetadata().getAssociation(name);
    if (has('ariaLabelledBy')) {
      control.addAssociation('ariaLabelledBy', this.valueHelpPage.getId('title'));
    }
    if (has('ariaDescribedBy') && !control.getMetadata().getAggregation('selectedDates')) {
      control.addAssociation('ariaDescribedBy', this.datesLabel);
    }
  }

  private refresh(option: DynamicDateOption): void {
    const { range } = this;
    // The controls are aligned with each other first, and then their validity and their output are
    // read.
    option.alignValueHelpUI(range);
    this.confirm.setEnabled(option.validateValueHelpUI(range));
    const output = option.getValueHelpOutput(range);
    // While a choice is missing, or when the range does not know the operator, the label keeps its
    // last text.
    if (output && range.getOption(output.operator)) {
      this.datesLabel.setText(getText('DDR_INFO_DATES', range._toDatesString(output)));
    }
  }

  /** Phones keep Cancel: nothing lies outside their dialog. */
  private showFooter(isVisible: boolean): void {
    (deviceKind.isPhone() ? this.confirm : this.popover._getButtonFooter()).setVisible(isVisible);
    this.popover._oControl.invalidate();
  }

  /**
   * Runs after the opening and after each navigation. open() may navigate back while the popover
   * is still closed, and then the focus must not move.
   */
  private focusPage(): void {
    if (this.isOpen() && this.pages.getCurrentPage() === this.optionsPage) {
      // The row of the current value gets the focus, or else the first option; group headers are
      // passed over.
      const first = this.list.getItems().find((item) => item instanceof OptionListItem);
      (this.findItemOfValue() ?? first)?.focus();
    } else if (this.isOpen()) {
      // withLabels() puts a label in front of its control, so the first control that is no label
      // is the first field.
      const field = this.valueHelpPage.getContent().find((control) => !(control instanceof Label));
      focusRing.enter(field?.getFocusDomRef());
    }
  }

  /** While a choice is missing the popover stays open. */
  private apply(): void {
    // Options without parameters come here straight from their press, the others through the
    // confirm button. Without an option or an output nothing happens.
    const output = this.option?.getValueHelpOutput(this.range);
    if (output) {
      this.close();
      this.range._applyValue(output);
    }
  }
}

export default RangePopup;
