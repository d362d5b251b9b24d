/** The two pickers of a time picker, each made when it is first opened: the clocks, and inputs for numbers. */
import Log from '../../base/Log.ts';
import followLanguage from '../../ui/core/followLanguage.ts';
import { InvisibleText } from '../../ui/core/InvisibleText.ts';
import focusWithoutKeyboard from '../../ui/dom/focusWithoutKeyboard.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import { Button } from '../Button.ts';
import createPickerPopover from '../datePicker/createPickerPopover.ts';
import fieldDates from '../datePicker/fieldDates.ts';
import { Popover } from '../Popover.ts';
import type { ResponsivePopover } from '../ResponsivePopover.ts';
import getText from '../shared/getText.ts';
import type { TimePicker } from '../TimePicker.ts';
import { TimePickerClocks } from '../TimePickerClocks.ts';
import { TimePickerInputs } from '../TimePickerInputs.ts';
import type { RememberedParts, TimePickerInternals } from '../TimePickerInternals.ts';
import { Toolbar } from '../Toolbar.ts';
import { ToolbarSpacer } from '../ToolbarSpacer.ts';

export class TimePopups {
  /** From an opening until the closing has given the focus back. */
  holdsFocus = false;

  private readonly field: TimePicker;
  private readonly remembered: RememberedParts = { M: 0, S: 0 };
  private clocks: { popover: ResponsivePopover; panel: TimePickerClocks } | undefined;
  private inputs: { popover: Popover; panel: TimePickerInputs } | undefined;

  constructor(field: TimePicker) {
    this.field = field;
  }

  areClocksOpen(): boolean {
    return !!this.clocks?.popover.isOpen();
  }

  areInputsOpen(): boolean {
    return !!this.inputs?.popover.isOpen();
  }

  openClocks(): void {
    this.leaveInputs();
    this.clocks ??= this.createClocks();
    const { popover, panel } = this.clocks;
    this.fill(panel);
    // a finger opens them before the field has the focus, which would go back to the field before
    focusWithoutKeyboard(this.field.getFocusDomRef(), () => this.field.focus());
    popover.insertContent(this.field._getValueStateHeader(), 0);
    popover.setInitialFocus(panel.prepareForOpen()).openBy(this.field);
  }

  openInputs(): void {
    this.inputs ??= this.createInputs();
    const { popover, panel } = this.inputs;
    this.fill(panel);
    // as above, but these need the keyboard, which may be there
    this.field.focus();
    popover.setCustomHeader(this.field._getValueStateHeader()).openBy(this.field);
  }

  /** The value or the format of the field has changed. */
  followField(): void {
    for (const picker of [this.clocks, this.inputs]) {
      if (picker?.popover.isOpen()) {
        this.fill(picker.panel);
      }
    }
  }

  closeClocks(): void {
    this.clocks?.popover.close();
  }

  closeInputs(): void {
    if (this.inputs) {
      this.inputs.popover.close();
      this.field.selectText(0);
    } else {
      Log.warning('There is no picker to close.');
    }
  }

  /** For a press on the field itself: what has been typed counts, as after any press beside the inputs. */
  leaveInputs(): void {
    const popup = this.inputs?.popover.oPopup;
    if (popup?._isShown()) {
      popup._closeByPress();
    }
  }

  private fill(panel: TimePickerInternals): void {
    const { field } = this;
    const pattern = field._getPattern(true);
    const time = field._getTime();
    panel._remembered = this.remembered;
    panel
      .setDisplayFormat(pattern)
      .setValueFormat(pattern)
      .setLocaleId(field.getLocaleId())
      .setSupport2400(field.getSupport2400())
      .setMinutesStep(field.getMinutesStep())
      .setSecondsStep(field.getSecondsStep())
      .setShowCurrentTimeButton(field.getShowCurrentTimeButton())
      ._setTimeValues(time?.date ?? field.getInitialFocusedDateValue(), time?.isEndOfDay);
    this.holdsFocus = true;
  }

  /** The same time again is no change. */
  private commit(panel: TimePickerInternals, close?: () => void): void {
    const { field } = this;
    const time = { date: panel._applyTo(fieldDates.timeOfDay()), isEndOfDay: panel._isAt24() };
    const text = field._write(time, true);
    close?.();
    if (!field.isValidValue() || text !== field._getShownText()) {
      field._handleInputChange(text);
    }
  }

  private onClosed(): void {
    this.holdsFocus = this.areClocksOpen() || this.areInputsOpen();
  }

  private createClocks() {
    const panel = new TimePickerClocks(this.field.getId('clocks'));
    const popover = createPickerPopover(this.field, {
      okKey: 'TIMEPICKER_SET',
      cancelKey: 'TIMEPICKER_CANCEL',
      getNameKey: () => 'TIMEPICKER_SET_TIME',
      onOK: () => this.commit(panel, () => this.closeClocks()),
    });
    // the keys that have opened the clocks close them, and the field doesn't hear them from here
    const close = (event: ControlEvent) => {
      event.preventDefault();
      this.closeClocks();
    };
    popover._oControl.addEventDelegate({ onkawshow: close, onkawhide: close });
    popover.addContent(panel).attachAfterClose(() => this.onClosed());
    return { popover, panel };
  }

  private createInputs() {
    const { field } = this;
    const panel = new TimePickerInputs(field.getId('inputs'));
    const ok = new Button(field.getId('NumericOK'), {
      type: 'Emphasized',
      press: () => this.commit(panel, () => this.closeInputs()),
    });
    const cancel = new Button(field.getId('NumericCancel'), {
      press: () => this.closeInputs(),
    });
    followLanguage(ok, () => ok.setText(getText('TIMEPICKER_SET')));
    followLanguage(cancel, () => cancel.setText(getText('TIMEPICKER_CANCEL')));
    const popover = new Popover(field.getId('NP'), {
      showArrow: false,
      showHeader: false,
      horizontalScrolling: false,
      verticalScrolling: false,
      placement: 'VerticalPreferredBottom',
      content: panel,
      footer: new Toolbar({ content: [new ToolbarSpacer(), ok, cancel] }),
      ariaLabelledBy: InvisibleText.getStaticId('kaw.m', 'TIMEPICKER_SET_TIME'),
      afterOpen: () => field.fireAfterValueHelpOpen(),
      afterClose: () => {
        this.onClosed();
        field.fireAfterValueHelpClose();
      },
    });
    // who types and goes on has entered it, as in any other field
    let isTyped = false;
    panel.attachEvent('change', () => {
      isTyped = panel._isFilled();
    });
    const forget = () => {
      isTyped = false;
    };
    popover.attachEvent('beforeOpen', forget);
    // the first Escape takes back only the part that has the focus
    panel.addEventDelegate({ onkawescape: forget });
    popover.oPopup.onLeft = () => isTyped && this.commit(panel);
    field.setAggregation('_numPicker', popover, true);
    return { popover, panel };
  }
}

export default TimePopups;
