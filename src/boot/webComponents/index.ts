/** The script that defines the custom elements with which adaptive content draws inputs and buttons. */
import {
  CheckBox,
  ChoiceSet,
  DatePicker,
  Input,
  StepInput,
  TextArea,
  TimePicker,
} from './fields.ts';

class Label extends HTMLElement {
  /** The id of the element that a press on the label leads to. */
  for = '';
  required = false;

  constructor() {
    super();
    this.addEventListener('click', () => document.getElementById(this.for)?.focus());
  }
}

class Button extends HTMLElement {
  type = 'button';

  constructor() {
    super();
    this.addEventListener('keydown', (event) => {
      if (event.key === 'Enter' || event.key === ' ') {
        event.preventDefault();
        // a key that is held presses once: a form would be sent again and again
        if (!event.repeat) {
          this.click();
        }
      }
    });
  }
}

const ELEMENTS = {
  'zt5-button': Button,
  'zt5-checkbox': CheckBox,
  'zt5-choice-set': ChoiceSet,
  'zt5-date-picker': DatePicker,
  'zt5-input': Input,
  'zt5-label': Label,
  'zt5-step-input': StepInput,
  'zt5-textarea': TextArea,
  'zt5-time-picker': TimePicker,
};

export type WebComponents = {
  [Name in keyof typeof ELEMENTS]: InstanceType<(typeof ELEMENTS)[Name]>;
};

declare global {
  interface HTMLElementTagNameMap extends WebComponents {}
}

for (const [name, ElementClass] of Object.entries(ELEMENTS)) {
  if (!customElements.get(name)) {
    customElements.define(name, ElementClass);
  }
}
