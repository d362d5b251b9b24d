/*
 * Writes a div of the set width around the control that `_getInput` returns, with classes that
 * follow the enabled, editable and value state.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { StepInput } from './StepInput.ts';

const CSS_CLASS = 'kawMStepInput';

const StepInputRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, input: StepInput): void {
    const state = input.getValueState();

    rm.openStart('div', input).style('width', input.getWidth());
    rm.class(CSS_CLASS).class(`${CSS_CLASS}-CTX`);
    rm.class(input.getEnabled() ? '' : `${CSS_CLASS}ReadOnly`);
    rm.class(input.getEditable() ? '' : `${CSS_CLASS}NotEditable`);
    // The state's name becomes the suffix: "Error" gives kawMStepInputError, while states other
    // than these two add nothing.
    rm.class(state === 'Error' || state === 'Warning' ? CSS_CLASS + state : '');
    rm.openEnd().renderControl(input._getInput()).close('div');
  },
};

export default StepInputRenderer;
