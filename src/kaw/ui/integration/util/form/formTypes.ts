/** The records of a card's form. */
import type { InputBase } from '../../../../m/InputBase.ts';
import type { ValueState } from '../../../core/library.ts';
import type { Model } from '../../../model/Model.ts';
import type { Bindable } from '../../manifest.ts';
import type { DateInput } from '../CardDateInputHelper.ts';

type ShownType =
  'Status' | 'NumericData' | 'RatingIndicator' | 'Image' | 'IconGroup' | 'ButtonGroup';
type FieldType = 'Input' | 'TextArea' | 'ComboBox' | 'Duration' | 'DateRange';

/** What a form needs to know of the manifest's item for a field. */
export interface FormItem {
  /** Names a field in what is submitted, and in "{form>/<id>}". */
  id?: string;
  /** How the value is shown, as a text by default; or what kind of field asks for it. */
  type?: 'link' | 'email' | 'phone' | ShownType | FieldType;
  /** What a field has to fulfil before it is submitted. */
  validations?: ValidationEntry[];
  value?: unknown;
}

/** What a form gives a record without changing the data itself, with its place there. */
export interface UnwrittenValue {
  model: Model;
  path: string;
  value: unknown;
  /** One that has no place there, since the input computes what it shows. */
  input?: { id: string; shown: string[] };
}

/** Rules with their parameters, and what is said when one of them fails. */
export interface ValidationEntry {
  /** Whether the field must be filled in. */
  required?: Bindable<boolean | string>;
  /** Of the text. */
  minLength?: Bindable<number | string>;
  /** Of the text. */
  maxLength?: Bindable<number | string>;
  /** A regular expression for the whole text. */
  pattern?: Bindable<string>;
  /** Whether a combo box takes only one of its options. */
  restrictToPredefinedOptions?: Bindable<boolean | string>;
  /** "extension." and the name of a function, which takes the value and says whether it is valid. */
  validate?: string;
  /** "Error" (by default) holds the form back; "Warning" and "Information" don't. */
  type?: Bindable<ValueState>;
  /** What the user reads. */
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
