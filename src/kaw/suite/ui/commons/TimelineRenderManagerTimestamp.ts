/*
 * Builds the two panels of a custom date range, one with radio buttons for its kind and one with
 * the labels and date pickers, and turns what is picked into a start and an end moment. Both
 * panels are made in init and handed out by getters for others to place. A change of kind or of a
 * date first brings the pickers, their limits and their value states into line and then fires
 * dateChanged, so a listener can read the dates and the validity at once.
 */
import './library.ts';
import { DatePicker } from '../../../m/DatePicker.ts';
import { FlexBox } from '../../../m/FlexBox.ts';
import { Label } from '../../../m/Label.ts';
import { RadioButton } from '../../../m/RadioButton.ts';
import { RadioButtonGroup } from '../../../m/RadioButtonGroup.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { ManagedObject } from '../../../ui/base/ManagedObject.ts';
import marks from './timeline/marks.ts';
import dates from './util/dates.ts';
import getText from './util/getText.ts';
import withTexts from './util/withTexts.ts';

interface DateField {
  label: Label;
  /** Stands in for the picker where the range is open at this end. */
  openEnd: Label;
  picker: DatePicker;
}

/**
 * The order counts: the radio buttons are made from this list, and the index of the selected one
 * looks its entry up again. Index 1, for example, gives a start without an end.
 */
const KINDS = [
  {
    id: 'range-of-dates',
    textKey: 'TIMELINE_TIMESTAMP_RANGE_OF_DATES',
    hasStart: true,
    hasEnd: true,
  },
  {
    id: 'starting-date',
    textKey: 'TIMELINE_TIMESTAMP_STARTING_DATE',
    hasStart: true,
    hasEnd: false,
  },
  { id: 'ending-date', textKey: 'TIMELINE_TIMESTAMP_ENDING_DATE', hasStart: false, hasEnd: true },
];

/** The custom range of a timeline's filter: two date pickers, and the choice of which of them count. It shares the timeline's id, so it is no element. */
export class TimelineRenderManagerTimestamp extends ManagedObject {
  static {
    declareClass(this, 'kaw.suite.ui.commons.TimelineRenderManagerTimestamp', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: { visible: { type: 'boolean', defaultValue: false } },
        events: { dateChanged: {} },
      },
    });
  }

  declare _start: DateField;
  declare _end: DateField;
  declare _kinds: RadioButtonGroup;
  declare _radioPanel: FlexBox;
  declare _datePanel: FlexBox;

  constructor(...args: Arguments<TimelineRenderManagerTimestamp>) {
    super(...args);
  }

  override init(): void {
    const radioId = this.getId('timestamp-panel-radio');
    this._start = this._createField('TIMELINE_FROM');
    this._end = this._createField('TIMELINE_TO');
    this._kinds = new RadioButtonGroup({
      columns: 3,
      buttons: KINDS.map(({ id, textKey }) =>
        withTexts(new RadioButton(`${radioId}-${id}`), { text: textKey }),
      ),
      // Runs after the user's choice, when both fields already exist; init creates them before
      // this group.
      select: () => this.handlerSelectRadioButton(),
    });
    this._radioPanel = new FlexBox(radioId, { visible: false, items: this._kinds });
    this._datePanel = new FlexBox(this.getId('timestamp-panel-picker'), {
      visible: false,
      items: [this._start, this._end].flatMap(({ label, openEnd, picker }) => [
        label,
        openEnd,
        picker,
      ]),
    }).addStyleClass(marks.of('RangeFilterPanel'));
  }

  /**
   * No aggregation is declared for the panels, so they have to be destroyed here by hand.
   */
  override exit(): void {
    this._radioPanel.destroy();
    this._datePanel.destroy();
  }

  getTimestampPanelRadio(): FlexBox {
    return this._radioPanel;
  }

  getTimestampPanelPicker(): FlexBox {
    return this._datePanel;
  }

  /**
   * Keeps both panels and the property in step; the panels start hidden because the property
   * defaults to false.
   */
  setVisible(isVisible: boolean): this {
    this._radioPanel.setVisible(isVisible);
    this._datePanel.setVisible(isVisible);
    return this.setProperty('visible', isVisible);
  }

  /** The first moment of the chosen day. */
  getStartDate(): Date | undefined {
    return momentOf(this._start, 0, 0, 0, 0);
  }

  /** The last moment of the chosen day. */
  getEndDate(): Date | undefined {
    return momentOf(this._end, 23, 59, 59, 999);
  }

  setDates(start: Date | null, end: Date | null): void {
    for (const [{ picker }, date] of [
      [this._start, start],
      [this._end, end],
    ] as const) {
      // The limits go first, so that the new date is not held against those of the former range.
      // Resetting the value state also clears an error left by earlier input.
      picker.setMinDate().setMaxDate().setValue('').setDateValue(date).setValueState('None');
    }
  }

  clearDates(): void {
    this.setDates(null, null);
  }

  /**
   * A hidden picker does not count, so an error in it cannot make the range invalid.
   */
  isValid(): boolean {
    return [this._start, this._end].every(
      ({ picker }) => !picker.getVisible() || picker.getValueState() === 'None',
    );
  }

  handlerSelectRadioButton(): void {
    const { hasStart, hasEnd } = KINDS[this._kinds.getSelectedIndex()];
    for (const [{ picker, openEnd }, counts] of [
      [this._start, hasStart],
      [this._end, hasEnd],
    ] as const) {
      // Exactly one of the two shows at each end: the picker where the date counts, otherwise the
      // label.
      picker.setVisible(counts);
      openEnd.setVisible(!counts);
    }
    // a date that does not count bounds nothing
    const [start, end] = [this._start.picker, this._end.picker];
    // For an ending date, the start picker is emptied and the minimum it had set on the end picker
    // is lifted; a starting date works the other way round. The full range takes neither branch
    // and keeps what the pickers hold.
    if (!hasStart) {
      start.setValue('').setValueState('None');
      end.setMinDate();
    } else if (!hasEnd) {
      end.setValue('').setValueState('None');
      start.setMaxDate();
    }
    this.fireDateChanged();
  }

  /** Each date bounds the other picker, whose calendar opens near it. */
  _handlerTimePickerRange(picker: DatePicker, isValid: boolean): void {
    const [start, end] = [this._start.picker, this._end.picker];
    // Invalid input gives null, which lifts the limit on the other picker instead of leaving an
    // outdated one there.
    const date = isValid ? picker.getDateValue() : null;
    const isReversed = dates.compare(start.getDateValue(), end.getDateValue()) > 0;

    if (picker === start) {
      // With a start of 10 May and an end of 5 May, the end's calendar opens at 10 May. An empty
      // end is treated the same way, whereas an empty start is left alone in the branch below.
      if (date && (isReversed || !end.getDateValue())) {
        end.setInitialFocusedDateValue(date);
      }
      end.setMinDate(date);
    } else {
      if (date && start.getDateValue() && isReversed) {
        start.setInitialFocusedDateValue(date);
      }
      start.setMaxDate(date);
    }
    // Set before the event, because isValid reads this state when a listener asks.
    picker.setValueState(isValid ? 'None' : 'Error');
    this.fireDateChanged();
  }

  _createField(textKey: string): DateField {
    const label = withTexts(new Label(), { text: () => `${getText(textKey)}:` });
    const openEnd = withTexts(new Label({ visible: false }), { text: 'TIMELINE_NOW' });
    const picker: DatePicker = new DatePicker({
      width: 'auto',
      ariaLabelledBy: label,
      // The handler refers to the constant that is still being assigned, which works because it
      // runs only on a later change.
      change: (event) => this._handlerTimePickerRange(picker, !!event.getParameter('valid')),
    });
    openEnd.addStyleClass(marks.of('RangeLabelNow'));
    picker.addStyleClass(marks.of('RangeDatePicker'));
    return { label, openEnd, picker };
  }
}

export default TimelineRenderManagerTimestamp;

/**
 * Answers undefined for a hidden picker or one without a date, so an open end never yields a
 * moment. Otherwise the time is set on the date converted by inZone: 5 March with 23, 59, 59, 999
 * becomes the last millisecond of that day.
 */
function momentOf(
  { picker }: DateField,
  ...time: [number, number, number, number]
): Date | undefined {
  const day = picker.getVisible() && picker.getDateValue();
  const moment = dates.isDate(day) ? dates.inZone(day) : undefined;
  moment?.setHours(...time);
  return moment;
}
