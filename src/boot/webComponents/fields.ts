/** The custom elements that take a value. Each keeps a plain form control in its shadow tree. */

export type ValueState = 'None' | 'Error';

/** Shows its child of the slot "valueStateMessage" while it is in error. */
export class StateElement extends HTMLElement {
  required = false;

  protected readonly root = this.attachShadow({ mode: 'open' });
  private readonly message = document.createElement('slot');

  constructor() {
    super();
    Object.assign(this.message, { name: 'valueStateMessage', hidden: true });
    this.root.append(document.createElement('slot'), this.message);
  }

  get valueState(): ValueState {
    return this.message.hidden ? 'None' : 'Error';
  }

  set valueState(state: ValueState) {
    this.message.hidden = state !== 'Error';
  }
}

/** Frames the form controls that are its children. */
export class ChoiceSet extends StateElement {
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
  }

  get value(): string {
    return this.control.value;
  }

  set value(value: string | number) {
    this.control.value = String(value);
  }

  get placeholder(): string {
    return this.control.placeholder;
  }

  set placeholder(text: string | undefined) {
    this.write('placeholder', text);
  }

  get maxlength(): number | undefined {
    return this.readNumber('maxlength');
  }

  set maxlength(length: number | undefined) {
    this.write('maxlength', length);
  }

  override focus(): void {
    this.control.focus();
  }

  protected readNumber(attribute: string): number | undefined {
    const text = this.control.getAttribute(attribute);
    return text === null ? undefined : Number(text);
  }

  protected write(attribute: string, value: string | number | undefined): void {
    if (value === undefined) {
      this.control.removeAttribute(attribute);
    } else {
      this.control.setAttribute(attribute, String(value));
    }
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
    this.write('type', type);
  }
}

export class TextArea extends Field<HTMLTextAreaElement> {
  constructor() {
    super(document.createElement('textarea'));
  }
}

export class StepInput extends Field<HTMLInputElement> {
  constructor() {
    super(createInput('number'));
  }

  get min(): number | undefined {
    return this.readNumber('min');
  }

  set min(limit: number | undefined) {
    this.write('min', limit);
  }

  get max(): number | undefined {
    return this.readNumber('max');
  }

  set max(limit: number | undefined) {
    this.write('max', limit);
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

  get wrappingType(): 'Normal' | 'None' {
    return this.label.style.whiteSpace === 'nowrap' ? 'None' : 'Normal';
  }

  set wrappingType(type: 'Normal' | 'None') {
    this.label.style.whiteSpace = type === 'None' ? 'nowrap' : '';
  }
}

function createInput(type: string): HTMLInputElement {
  return Object.assign(document.createElement('input'), { type });
}
