/** The records of a card's form. */
import type { InputBase } from '../../../../m/InputBase.ts';
import type { ValueState } from '../../../core/library.ts';
import type { Bindable } from '../../manifest.ts';
import type { DateInput } from '../CardDateInputHelper.ts';

/** What a form needs to know of the manifest's item for a field. */
export interface FormItem {
  id?: string;
  type?: string;
  validations?: ValidationEntry[];
}

/** Rules with their parameters, and what is said when one of them fails. */
export interface ValidationEntry {
  required?: Bindable<boolean | string>;
  minLength?: Bindable<number | string>;
  maxLength?: Bindable<number | string>;
  pattern?: Bindable<string>;
  restrictToPredefinedOptions?: Bindable<boolean | string>;
  /** "extension." and the name of a function, which takes the value and says whether it is valid. */
  validate?: string;
  type?: Bindable<ValueState>;
  message?: Bindable<string>;
}

export interface Finding {
  type: ValueState;
  message: string;
}

/** An entry of `records` in the card's model "messages". */
export interface MessageRecord extends Finding {
  /** "/" and the id of the field. */
  bindingPath: string;
}

/** The value of a combo box. Free text has no key. */
export interface Choice {
  key: string;
  value: string;
}

/** What the resolved manifest says of a field. */
export interface FieldState {
  value?: unknown;
  selectedKey?: string;
  valueState?: Finding;
}

export type FormControl = InputBase | DateInput;
