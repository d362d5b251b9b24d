/** How an input that draws with a custom element is labelled, marked as required and shown in error. */
import type { CardElement, Input } from 'adaptivecards';
import type {} from '../../../../../../boot/webComponents/index.ts';
import { Element } from '../../../../core/Element.ts';
import { InvisibleText } from '../../../../core/InvisibleText.ts';
import AdaptiveCards from '../../../thirdparty/adaptivecards.ts';
import cardText from '../../../util/cardText.ts';

type LabellingAttribute = 'accessible-name-ref' | 'aria-labelledby';

// biome-ignore-start lint/complexity/useLiteralKeys: the renderer keeps the elements that it builds private
const overwrites = {
  /** Gives an input class all that the six have in common. Its own part is `internalRender`. */
  install({ prototype }: { prototype: Input }, attribute: LabellingAttribute): void {
    const generic = AdaptiveCards.TextInput.prototype;

    Object.assign(prototype, {
      overrideInternalRender(this: Input) {
        const element = generic['overrideInternalRender'].call(this);
        overwrites.overwriteLabel(this);
        overwrites.overwriteRequired(this);
        return element;
      },
      updateInputControlAriaLabelledBy(this: Input) {
        overwrites.overwriteAriaLabelling(this, attribute);
      },
      showValidationErrorMessage(this: Input) {
        reveal(this);
        setValueState(this, 'Error');
        controlOf(this)?.dispatchEvent(new Event('invalid'));
      },
      resetValidationFailureCue(this: Input) {
        generic['resetValidationFailureCue'].call(this);
        setValueState(this, 'None');
      },
    });
  },

  /** The input learns of each value that is typed into the field, and the field of its error message. */
  connect<Field extends HTMLElement>(input: Input, field: Field, eventName = 'input'): Field {
    field.addEventListener(eventName, () => input['valueChanged']());
    overwrites.createValueStateElement(input, field);
    return field;
  },

  overwriteRequired(input: Input): void {
    const control = controlOf(input);
    const role = control?.getAttribute('role');
    if (!control || role === 'radiogroup') {
      return;
    }

    control.removeAttribute('aria-required');
    if (!role) {
      Object.assign(control, { required: input.isRequired });
    } else if (role === 'group' && input.isRequired) {
      const text = cardText('ADAPTIVE_CARDS_REQUIRED_FIELD');
      const description = new InvisibleText(descriptionIdOf(control), { text }).toStatic();
      control.setAttribute('aria-describedby', description.getId());
    }
  },

  overwriteLabel(input: Input): void {
    const former: HTMLElement | undefined = input['_renderedLabelElement'];
    if (!former) {
      return;
    }

    const { hostConfig } = input;
    const label = document.createElement('zt5-label');
    label.id = former.id;
    label.textContent = input.label ?? '';
    label.for = controlOf(input)?.id ?? '';
    label.required = input.isRequired;
    label.style.marginBottom = `${hostConfig.getEffectiveSpacing(hostConfig.inputs.label.inputSpacing)}px`;

    former.remove();
    input['_renderedLabelElement'] = label;
    input['inputControlContainerElement'].before(label);
  },

  overwriteAriaLabelling(input: Input, attribute: LabellingAttribute): void {
    const label: HTMLElement | undefined = input['_renderedLabelElement'];
    if (label) {
      controlOf(input)?.setAttribute(attribute, label.id);
    } else {
      controlOf(input)?.removeAttribute(attribute);
    }
  },

  createValueStateElement({ errorMessage }: Input, field: HTMLElement): void {
    if (errorMessage) {
      const message = field.appendChild(document.createElement('div'));
      message.setAttribute('slot', 'valueStateMessage');
      message.textContent = errorMessage;
    }
  },

  /** Takes away what the input has put outside of its card. */
  release(input: Input): void {
    const control = controlOf(input);
    if (control) {
      Element.getElementById(descriptionIdOf(control))?.destroy();
    }
  },
};

export default overwrites;

function controlOf(input: Input): HTMLElement | undefined {
  return input['renderedInputControlElement'];
}
// biome-ignore-end lint/complexity/useLiteralKeys: see above

/** A button that is refused for what its user has hidden would seem to do nothing. */
function reveal(input: Input): void {
  for (let part: CardElement | undefined = input; part; part = part.parent) {
    if (!part.isVisible) {
      part.isVisible = true;
    }
  }
}

function descriptionIdOf(control: HTMLElement): string {
  return `${control.id}-InvisibleText`;
}

function setValueState(input: Input, valueState: 'None' | 'Error'): void {
  const control = controlOf(input);
  if (control) {
    Object.assign(control, { valueState });
  }
}
