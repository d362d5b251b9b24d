/** The custom elements that take a value. Each keeps a plain form control in its shadow tree. */

export type ValueState = 'None' | 'Error';

/**
 * Shows its child of the slot "valueStateMessage" while it is in error.
 *
 * Names of elements don't reach into a shadow tree. So what lies outside of it and is said of the
 * control (its label and the message) is handed to it as text.
 */
export abstract class StateElement extends HTMLElement {
  static readonly observedAttributes = ['accessible-name-ref', 'aria-labelledby'];

  protected readonly root = this.attachShadow({ mode: 'open' });
  private readonly message = document.createElement('slot');
  private isRequired = false;

  constructor() {
    super();
    Object.assign(this.message, { name: 'valueStateMessage', hidden: true });
    this.root.append(document.createElement('slot'), this.message);
  }

  /** The form control that the label names; none where it names the whole element. */
  protected abstract readonly labelled: Element | null;

  /** All that a screen reader tells the state of. */
  protected abstract readonly stateful: Element[];

  get required(): boolean {
    return this.isRequired;
  }

  set required(isRequired: boolean) {
    this.isRequired = isRequired;
    this.labelled?.setAttribute('aria-required', String(isRequired));
  }

  get valueState(): ValueState {
    return this.message.hidden ? 'None' : 'Error';
  }

  set valueState(state: ValueState) {
    const isError = state === 'Error';
    const message = this.querySelector(':scope > [slot="valueStateMessage"]')?.textContent;

    this.message.hidden = !isError;
    for (const element of this.stateful) {
      write(element, 'aria-invalid', isError ? 'true' : undefined);
      write(element, 'aria-description', isError ? message : undefined);
    }
  }

  /** Only now can the label be found. */
  connectedCallback(): void {
    this.takeName();
  }

  attributeChangedCallback(): void {
    this.takeName();
  }

  protected nameFor(label: string): string {
    return label;
  }

  private takeName(): void {
    const [id] = StateElement.observedAttributes
      .map((name) => this.getAttribute(name))
      .filter(Boolean);
    const label = id && document.getElementById(id)?.textContent;

    if (this.labelled) {
      write(this.labelled, 'aria-label', label ? this.nameFor(label) : undefined);
    }
  }
}

/** Frames the form controls that are its children. */
export class ChoiceSet extends StateElement {
  protected get labelled(): Element | null {
    return this.querySelector('select');
  }

  protected get stateful(): Element[] {
    return this.getAttribute('role') === 'radiogroup'
      ? [this]
      : [...this.querySelectorAll('input, select')];
  }

  override focus(): void {
    this.querySelector<HTMLElement>('input, select')?.focus();
  }
}

class Field<Control extends HTMLInputElement | HTMLTextAreaElement> extends StateElement {
  protected readonly control: Control;

  constructor(control: Control) {
    super();
    this.control = control;
    // by this name the theme's style sheet reaches it
    control.setAttribute('part', 'control');
    this.root.prepend(control);
    // unlike "input", this event does not leave a shadow tree
    control.addEventListener('change', () =>
      this.dispatchEvent(new Event('change', { bubbles: true })),
    );
    control.addEventListener('compositionstart', () => this.toggleAttribute('composing', true));
    control.addEventListener('compositionend', () => this.toggleAttribute('composing', false));
  }

  protected get labelled(): Element {
    return this.control;
  }

  protected get stateful(): Element[] {
    return [this.control];
  }

  get value(): string {
    return this.control.value;
  }

  set value(value: string | number) {
    this.control.value = String(value);
  }

  /** The browser gives no value for a part of a date or a time, though it shows what is typed. */
  get isIncomplete(): boolean {
    return this.control.validity.badInput;
  }

  get placeholder(): string {
    return this.control.placeholder;
  }

  set placeholder(text: string | undefined) {
    write(this.control, 'placeholder', text);
  }

  get maxlength(): number | undefined {
    return this.readNumber('maxlength');
  }

  set maxlength(length: number | undefined) {
    write(this.control, 'maxlength', length);
  }

  override focus(options?: FocusOptions): void {
    this.control.focus(options);
  }

  protected readNumber(attribute: string): number | undefined {
    const text = this.control.getAttribute(attribute);
    return text === null ? undefined : Number(text);
  }
}

export class Input extends Field<HTMLInputElement> {
  constructor() {
    super(createInput('Text'));
  }

  get type(): string {
    return this.control.getAttribute('type')!;
  }

  set type(type: string) {
    write(this.control, 'type', type);
  }
}

export class TextArea extends Field<HTMLTextAreaElement> {
  constructor() {
    super(document.createElement('textarea'));
  }
}

/** An element for numbers would make 15 of "1,5" wherever the browser writes a point. */
export class StepInput extends Field<HTMLInputElement> {
  constructor() {
    super(createInput('text'));
  }

  /** A phone offers digits in place of letters. */
  set hasNumberPad(hasPad: boolean) {
    this.control.inputMode = hasPad ? 'decimal' : 'text';
  }

  get min(): number | undefined {
    return this.readNumber('min');
  }

  set min(limit: number | undefined) {
    write(this.control, 'min', limit);
  }

  get max(): number | undefined {
    return this.readNumber('max');
  }

  set max(limit: number | undefined) {
    write(this.control, 'max', limit);
  }
}

export class DatePicker extends Field<HTMLInputElement> {
  /** That of its values. The plain control knows no other. */
  formatPattern = 'yyyy-MM-dd' as const;

  constructor() {
    super(createInput('date'));
  }

  get minDate(): string {
    return this.control.min;
  }

  set minDate(date: string) {
    this.control.min = date;
  }

  get maxDate(): string {
    return this.control.max;
  }

  set maxDate(date: string) {
    this.control.max = date;
  }
}

export class TimePicker extends Field<HTMLInputElement> {
  /** That of its values. The plain control knows no other. */
  formatPattern = 'HH:mm' as const;

  constructor() {
    super(createInput('time'));
  }
}

export class CheckBox extends Field<HTMLInputElement> {
  private readonly label = document.createElement('label');

  constructor() {
    super(createInput('checkbox'));
    this.control.id = this.label.htmlFor = 'box';
    this.label.dir = 'auto';
    this.control.after(this.label);
  }

  get checked(): boolean {
    return this.control.checked;
  }

  set checked(isChecked: boolean) {
    this.control.checked = isChecked;
  }

  get text(): string {
    return this.label.textContent;
  }

  set text(text: string) {
    this.label.textContent = text;
  }

  /** The text beside the box says what is chosen, the label above what it is about. */
  protected override nameFor(label: string): string {
    return `${label} ${this.text}`.trim();
  }

  get wrappingType(): 'Normal' | 'None' {
    return this.label.style.whiteSpace === 'nowrap' ? 'None' : 'Normal';
  }

  set wrappingType(type: 'Normal' | 'None') {
    this.label.style.whiteSpace = type === 'None' ? 'nowrap' : '';
  }
}

function write(element: Element, attribute: string, value: string | number | undefined): void {
  if (value === undefined) {
    element.removeAttribute(attribute);
  } else {
    element.setAttribute(attribute, String(value));
  }
}

function createInput(type: string): HTMLInputElement {
  return Object.assign(document.createElement('input'), { type });
}
