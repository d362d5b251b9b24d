/**
 * A state of filters that travels between applications and cards: parameters with one value each, and
 * for each property a list of ranges. What comes in is checked, also against its declared type.
 */
import Log from '../../base/Log.ts';
import { BaseObject } from '../../ui/base/BaseObject.ts';
import { declareClass } from '../../ui/base/declareClass.ts';
import { NavError } from './NavError.ts';

export interface Range {
  /** "I" includes, "E" excludes. */
  Sign: string;
  Option: string;
  Low: string;
  Text?: string;
  /** Only of "BT". */
  High?: string | null;
  SemanticDates?: unknown;
}

/**
 * The same shape is read and written. In reading no member is required: only a missing
 * SelectionVariantID is noted in the log, and Version and ODataFilterExpression are not looked at.
 */
export interface SelectionVariantJSON {
  Version?: { Major: string; Minor: string; Patch: string };
  SelectionVariantID?: string;
  PresentationVariantID?: string;
  ParameterContextUrl?: string;
  FilterContextUrl?: string;
  Text?: string;
  ODataFilterExpression?: string;
  Parameters?: { PropertyName: string; PropertyValue: string }[];
  SelectOptions?: { PropertyName: string; Ranges?: Range[] }[];
}

const SIGNS = ['I', 'E'];
const OPTIONS = ['EQ', 'NE', 'BT', 'CP', 'GT', 'GE', 'LT', 'LE'];

export class SelectionVariant extends BaseObject {
  static {
    declareClass(this, 'kaw.qo.navigation.SelectionVariant');
  }

  private id = '';
  /**
   * Undefined until it is set or read. toJSONObject then writes a text made from the ID, so a
   * variant without a text has that one as its own after being written and read back.
   */
  private text: string | undefined;
  private parameterCtxUrl: string | undefined;
  private filterCtxUrl: string | undefined;
  /** A name is in one of the two, except that a parameter without a value blocks no select option. */
  private readonly parameters = new Map<string, string>();
  /**
   * A list in here is never empty, because a name is entered only together with its first range.
   */
  private readonly selectOptions = new Map<string, Range[]>();

  constructor(input?: string | SelectionVariantJSON | null) {
    super();
    if (typeof input === 'string') {
      this.parseFromString(input);
    } else if (input !== undefined) {
      // Null passes, as its typeof is "object", and is then read like a record without members.
      refuseIf(typeof input !== 'object', 'INVALID_INPUT_TYPE');
      this.parseFromObject(input);
    }
  }

  getID(): string {
    return this.id;
  }

  setID(id: string): this {
    this.id = id;
    return this;
  }

  getText(): string | undefined {
    return this.text;
  }

  setText(text: string): this {
    this.text = text;
    return this;
  }

  getParameterContextUrl(): string | undefined {
    return this.parameterCtxUrl;
  }

  setParameterContextUrl(url: string | undefined): this {
    this.parameterCtxUrl = url;
    return this;
  }

  getFilterContextUrl(): string | undefined {
    return this.filterCtxUrl;
  }

  setFilterContextUrl(url: string | undefined): this {
    this.filterCtxUrl = url;
    return this;
  }

  // parameters

  addParameter(name: string, value: string): this {
    // Values from parsed JSON can have any type, so they are tested at run time: a PropertyValue
    // of 5 is refused, "5" is taken.
    refuseIf(!areTexts(name, value), 'INVALID_INPUT_TYPE');
    refuseIf(!name, 'PARAMETER_WITHOUT_NAME');
    // Stricter than addSelectOption: a select option blocks the parameter even if the value is
    // empty. So with an empty value, adding the parameter first and the select option second
    // works, but not the other way round.
    refuseIf(this.selectOptions.has(name), 'PARAMETER_SELOPT_COLLISION');
    // A second value for the same name replaces the first, and the name keeps its place in the
    // order.
    this.parameters.set(name, value);
    return this;
  }

  renameParameter(oldName: string, newName: string): this {
    refuseIf(!areTexts(oldName, newName), 'INVALID_INPUT_TYPE');
    refuseIf(!oldName || !newName, 'PARAMETER_WITHOUT_NAME');
    // An old name that is unknown is no error and changes nothing.
    if (this.parameters.has(oldName)) {
      refuseIf(this.selectOptions.has(newName), 'PARAMETER_SELOPT_COLLISION');
      // Looks at the value and not at the name, so a parameter with an empty value is overwritten.
      // A parameter that has a value can't be renamed to its own name.
      refuseIf(this.parameters.get(newName), 'PARAMETER_COLLISION');
      move(this.parameters, oldName, newName);
    }
    return this;
  }

  getParameter(name: string): string | undefined {
    return this.parameters.get(name);
  }

  getParameterNames(): string[] {
    return [...this.parameters.keys()];
  }

  // select options

  /** A range that the property has already is left out. Only "BT" in capitals takes a high value. */
  addSelectOption(
    name: string,
    sign: string,
    option: string,
    low: string,
    high?: string | null,
    text?: string,
    semanticDates?: unknown,
  ): this {
    const isBetween = option === 'BT';
    checkPropertyName(name);
    // Must come before the checks below, which call toUpperCase and would fail with a TypeError on
    // anything but a text.
    refuseIf(!areTexts(sign, option, low) || (isBetween && !areTexts(high)), 'INVALID_INPUT_TYPE');
    refuseIf(!SIGNS.includes(sign.toUpperCase()), 'INVALID_SIGN');
    refuseIf(!OPTIONS.includes(option.toUpperCase()), 'INVALID_OPTION');
    refuseIf(this.parameters.get(name), 'PARAMETER_SELOPT_COLLISION');
    // Undefined, null and the empty text all mean that there is no high value, and are stored as
    // null. So "EQ" with an empty high value and "EQ" without one count as the same range.
    refuseIf(!isBetween && (high ?? '') !== '', 'HIGH_PROVIDED_THOUGH_NOT_ALLOWED');

    // variants are compared as texts, so the order of the members counts
    const range: Range = {
      Sign: sign.toUpperCase(),
      Option: option.toUpperCase(),
      Low: low,
      ...(text ? { Text: text } : {}),
      High: isBetween ? high : null,
      ...(semanticDates === undefined ? {} : { SemanticDates: semanticDates }),
    };
    // All checks are done by now, so a range that is refused leaves the variant as it was.
    const ranges = this.selectOptions.get(name) ?? [];
    // Adding I EQ "1" twice keeps one range, with the Text and SemanticDates of the first call.
    if (!ranges.some((other) => isSameRange(other, range))) {
      ranges.push(range);
    }
    this.selectOptions.set(name, ranges);
    return this;
  }

  /** The ranges before one that is refused stay. */
  massAddSelectOption(name: string, ranges: Range[]): this {
    refuseIf(!Array.isArray(ranges), 'INVALID_INPUT_TYPE');
    // An empty list runs no step, and so creates no select option for the name.
    for (const { Sign, Option, Low, High, Text, SemanticDates } of ranges) {
      this.addSelectOption(name, Sign, Option, Low, High, Text, SemanticDates);
    }
    return this;
  }

  renameSelectOption(oldName: string, newName: string): this {
    refuseIf(!areTexts(oldName, newName), 'SELOPT_WRONG_TYPE');
    refuseIf(!oldName || !newName, 'SELOPT_WITHOUT_NAME');
    if (this.selectOptions.has(oldName)) {
      // Unlike a parameter, an existing select option is never overwritten. Renaming one to its
      // own name is refused here too.
      refuseIf(this.selectOptions.has(newName), 'SELOPT_COLLISION');
      refuseIf(this.parameters.get(newName), 'PARAMETER_SELOPT_COLLISION');
      move(this.selectOptions, oldName, newName);
    }
    return this;
  }

  removeSelectOption(name: string): this {
    this.selectOptions.delete(name);
    return this;
  }

  /** A copy. */
  getSelectOption(name: string): Range[] | undefined {
    // A name that is empty or no text throws instead of answering undefined. The same goes for
    // getValue, which calls this method.
    checkPropertyName(name);
    const ranges = this.selectOptions.get(name);
    // The copy goes through JSON, so a Date object within SemanticDates comes back as a text.
    return ranges && JSON.parse(JSON.stringify(ranges));
  }

  getSelectOptionsPropertyNames(): string[] {
    return [...this.selectOptions.keys()];
  }

  // both

  /** The ranges of a select option, or the value of a parameter as one. */
  getValue(name: string): Range[] | undefined {
    // A parameter A with the value "5" is answered as the single range I EQ "5". If a name is in
    // both maps, the select option wins.
    const Low = this.parameters.get(name);
    const ofParameter = Low === undefined ? Low : [{ Sign: 'I', Option: 'EQ', Low, High: null }];
    return this.getSelectOption(name) ?? ofParameter;
  }

  getPropertyNames(): string[] {
    // The set keeps a name that is in both maps from appearing twice. Parameters come first.
    return [...new Set([...this.parameters.keys(), ...this.selectOptions.keys()])];
  }

  isEmpty(): boolean {
    // ID, text and context URLs don't count: a variant that has only these is empty.
    return this.parameters.size + this.selectOptions.size === 0;
  }

  // writing

  toJSONString(): string {
    return JSON.stringify(this.toJSONObject());
  }

  /** Its range records are the variant's own. */
  toJSONObject(): SelectionVariantJSON {
    // The members are always written in this order, and the two lists follow at the end, even when
    // they are empty.
    const json: SelectionVariantJSON = {
      Version: { Major: '1', Minor: '0', Patch: '0' },
      SelectionVariantID: this.id,
      ...(this.parameterCtxUrl ? { ParameterContextUrl: this.parameterCtxUrl } : {}),
      ...(this.filterCtxUrl ? { FilterContextUrl: this.filterCtxUrl } : {}),
      Text: this.text || `Selection Variant with ID ${this.id}`,
      // an expression needs the types of the properties, which a variant doesn't know
      ODataFilterExpression: '',
    };
    this.serializeParameters(json);
    this.serializeSelectOptions(json);
    return json;
  }

  serializeParameters(json: SelectionVariantJSON): void {
    json.Parameters = Array.from(this.parameters, ([PropertyName, PropertyValue]) => ({
      PropertyName,
      PropertyValue,
    }));
  }

  serializeSelectOptions(json: SelectionVariantJSON): void {
    // The lists are new, so a range added to the variant later doesn't show up in a record written
    // before.
    json.SelectOptions = Array.from(this.selectOptions, ([PropertyName, ranges]) => ({
      PropertyName,
      Ranges: [...ranges],
    }));
  }

  // reading, which adds to what is there

  parseFromString(text: string): this {
    let json: SelectionVariantJSON | null;
    // Only the parsing is inside the try. What parseFromObject refuses thus keeps its own reason.
    try {
      json = JSON.parse(text);
    } catch {
      throw new NavError('SelectionVariant.INVALID_INPUT_TYPE');
    }
    // Refuses JSON that is a bare number, text or boolean. The text "null" passes and is read as a
    // record without members.
    refuseIf(typeof json !== 'object', 'INVALID_INPUT_TYPE');
    return this.parseFromObject(json);
  }

  parseFromObject(given?: SelectionVariantJSON | null): this {
    const json = given ?? {};
    if (json.SelectionVariantID === undefined) {
      Log.warning('SelectionVariantID is not defined');
      // This writes into the caller's record, which has an ID afterwards.
      json.SelectionVariantID = '';
    }

    this.id = json.SelectionVariantID;
    // An empty or missing URL keeps the one that is there, while an empty Text below replaces the
    // earlier text. The ID is replaced in either case.
    this.parameterCtxUrl = json.ParameterContextUrl || this.parameterCtxUrl;
    this.filterCtxUrl = json.FilterContextUrl || this.filterCtxUrl;
    this.text = json.Text ?? this.text;
    // Parameters have to come first: a name that has both an empty parameter and a select option
    // is accepted only in this order, and a written variant can contain such a pair.
    this.parseFromStringParameters(json.Parameters);
    return this.parseFromStringSelectOptions(json.SelectOptions);
  }

  parseFromStringParameters(entries: SelectionVariantJSON['Parameters']): this {
    for (const { PropertyName, PropertyValue } of entries ?? []) {
      this.addParameter(PropertyName, PropertyValue);
    }
    return this;
  }

  parseFromStringSelectOptions(entries: SelectionVariantJSON['SelectOptions']): this {
    for (const { PropertyName, Ranges } of entries ?? []) {
      // A missing list is only logged and the entry skipped, but a value that is there and is no
      // array stops the reading. Entries read before that stay.
      if (Ranges) {
        refuseIf(!Array.isArray(Ranges), 'SELECT_OPTION_RANGES_NOT_ARRAY');
        this.massAddSelectOption(PropertyName, Ranges);
      } else {
        Log.warning('Select Option object does not contain a Ranges entry; ignoring entry');
      }
    }
    return this;
  }
}

export default SelectionVariant;

/**
 * Takes any truthy value as wrong, so callers can pass the value of a parameter itself: a
 * non-empty one is refused, an empty or missing one is not.
 */
function refuseIf(isWrong: unknown, reason: string): void {
  if (isWrong) {
    throw new NavError(`SelectionVariant.${reason}`);
  }
}

/**
 * An empty text is a text too, which is why names are tested for emptiness separately.
 */
function areTexts(...values: unknown[]): boolean {
  return values.every((value) => typeof value === 'string');
}

function checkPropertyName(name: string): void {
  refuseIf(!areTexts(name), 'INVALID_INPUT_TYPE');
  refuseIf(!name, 'INVALID_PROPERTY_NAME');
}

/**
 * Text and SemanticDates are not compared. Strict equality is enough, as stored signs and options
 * are in capitals and an absent high value is null.
 */
function isSameRange(one: Range, other: Range): boolean {
  return (['Sign', 'Option', 'Low', 'High'] as const).every((key) => one[key] === other[key]);
}

/**
 * The entry moves to the end of the order, unless the new name exists and keeps its place.
 * Deleting first matters when both names are equal: the other way round the value would be lost.
 */
function move<Value>(map: Map<string, Value>, from: string, to: string): void {
  const value = map.get(from)!;
  map.delete(from);
  map.set(to, value);
}
