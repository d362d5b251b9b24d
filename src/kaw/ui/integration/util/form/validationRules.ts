/** The rules that a manifest can name for each kind of field. Only `required` minds an empty field. */
import { BoundedPattern } from '../../../../base/strings/BoundedPattern.ts';
import type { ComboBox } from '../../../../m/ComboBox.ts';
import Utils from '../Utils.ts';
import type { Choice, FormControl } from './formTypes.ts';

export interface Rule<Value> {
  isMet(value: Value, parameter: unknown, field: FormControl): boolean;
  /** Of the card's texts. The text gets the parameter as {0}. */
  textKey: string;
}

export type Rules<Value> = ReadonlyMap<string, Rule<Value>>;

const validationRules = {
  text: toRules<string>({
    required: required('CARD_FORM_TEXT_REQUIRED', (text) => text !== ''),
    minLength: {
      isMet: (text, least) => !text || text.length >= (Utils.toCount(least) ?? 0),
      textKey: 'CARD_FORM_MIN_LENGTH',
    },
    maxLength: {
      isMet: (text, most) => text.length <= (Utils.toCount(most) ?? Infinity),
      textKey: 'CARD_FORM_MAX_LENGTH',
    },
    pattern: {
      isMet: (text, pattern) => !text || new BoundedPattern(String(pattern ?? '')).test(text),
      textKey: 'CARD_FORM_PATTERN',
    },
  }),

  choice: toRules<Choice>({
    required: required('CARD_FORM_CHOICE_REQUIRED', ({ key, value }) => !!(key || value)),
    restrictToPredefinedOptions: {
      isMet: (choice, flag, box: ComboBox) =>
        !Utils.toFlag(flag) || !(choice.key || choice.value) || isOption(choice, box),
      textKey: 'CARD_FORM_ONLY_OPTIONS',
    },
  }),

  duration: toRules<string>({
    required: required('CARD_FORM_DURATION_REQUIRED', (duration) => duration !== 'PT0S'),
  }),

  date: toRules<{ value?: unknown }>({
    required: required('CARD_FORM_DATE_REQUIRED', ({ value }) => !!value),
  }),
};

export default validationRules;

/** The chosen one may have gone since. One such as "None" can have no key, as a text of the user's own has none. */
function isOption({ key, value }: Choice, box: ComboBox): boolean {
  return box
    .getItems()
    .some((item) => (key ? item.getKey() === key : !item.getKey() && item.getText() === value));
}

function toRules<Value>(rules: Record<string, Rule<Value>>): Rules<Value> {
  return new Map(Object.entries(rules));
}

function required<Value>(textKey: string, isFilled: (value: Value) => boolean): Rule<Value> {
  return { isMet: (value, flag) => !Utils.toFlag(flag) || isFilled(value), textKey };
}
