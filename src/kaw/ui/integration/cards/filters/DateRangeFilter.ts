/*
 * Lets a card be filtered through a field for dynamic date ranges. _createField resolves the
 * configured value, makes the field and listens for its changes: a valid one goes on to
 * _syncValue, an invalid one only marks the field. getValueForModel reads the field and remembers
 * the result in _lastValid, which stands in while the field holds a text that can't be parsed.
 */
import type { DynamicDateRange } from '../../../../m/DynamicDateRange.ts';
import { declareClass } from '../../../base/declareClass.ts';
import type { Arguments } from '../../../base/declared.ts';
import type { FilterSection } from '../../manifest.ts';
import CardDateInputHelper, { type DateModelValue } from '../../util/CardDateInputHelper.ts';
import cardLog from '../../util/cardLog.ts';
import resolveSection from '../../util/resolveSection.ts';
import { CardFilter, type FilterValue } from './CardFilter.ts';

const DEFAULT_OPTIONS = [
  'date',
  'today',
  'dateRange',
  'from',
  'to',
  'lastDays',
  'nextDays',
  'lastWeeks',
  'nextWeeks',
];

/** Filters by a day or a period. A text that is none marks the field, and leaves the value as it was. */
export class DateRangeFilter extends CardFilter {
  static {
    declareClass(this, 'kaw.ui.integration.cards.filters.DateRangeFilter', {
      metadata: { library: 'kaw.ui.integration' },
      renderer: { apiVersion: 2 },
    });
  }

  constructor(...args: Arguments<DateRangeFilter>) {
    super(...args);
  }

  declare _field: DynamicDateRange | undefined;
  declare _lastValid: DateModelValue | undefined;

  override getValueForModel(): FilterValue & DateModelValue {
    const field = this.getField();
    if (field.getValue()?.operator !== 'PARSEERROR') {
      this._lastValid = CardDateInputHelper.getValueForModel(field);
    }
    // Before any value has been valid, spreading undefined adds nothing, and the value stays
    // undefined.
    return { value: undefined, ...this._lastValid };
  }

  override setValueFromOutside(): void {
    cardLog.error(
      'Setting a filter value programatically on a DateRangeFilter is currently unsupported.',
    );
  }

  override writeValueToConfiguration(section: FilterSection): void {
    section.value = this.getValueForModel().value;
  }

  /**
   * The field is unchanged, but the dates that an option such as 'today' stands for move on, so
   * the model is written again.
   */
  override _followTime(): void {
    this._updateModel();
  }

  /** Bindings in the value are read once: afterwards the field is the user's. */
  override _createField(): DynamicDateRange {
    const card = this.getCardInstance();
    const { options, value }: FilterSection = this.getConfig();
    const initial = resolveSection(value, card);
    // The options are worked out from the resolved value, because a binding would not show which
    // option it leads to.
    const settings = { options: offerOptionOf(initial, options ?? DEFAULT_OPTIONS) };
    const field = CardDateInputHelper.createInput(settings, card, false);
    CardDateInputHelper.setValue(field, initial);

    return field.addStyleClass('kawFCardDateRangeField').attachChange((event) => {
      const isValid = event.getParameter('valid');
      field.setValueState(isValid ? 'None' : 'Error');
      if (isValid) {
        this._syncValue();
      }
    });
  }
}
export default DateRangeFilter;

/** A field shows nothing for an option that it doesn't offer, as if the card were not filtered. */
function offerOptionOf(value: unknown, options: string[]): string[] {
  // Object() turns null and undefined into an empty object, so without a value the options stay as
  // they are. Case doesn't count: 'TODAY' finds 'today' and adds nothing, while 'lastMonths' is
  // appended to a copy, which leaves DEFAULT_OPTIONS untouched.
  const option = String(Object(value).option ?? '');
  const isOffered = options.some((each) => each.toUpperCase() === option.toUpperCase());
  return option && !isOffered ? [...options, option] : options;
}
