/*
 * Checks the value of a step input and turns the first problem found into an error state, a
 * message and, where the input or one of its parents has a listener, a validationError event.
 * Without a problem the state goes back to None. A limit that the type of the value's binding also
 * checks is left to that type while someone listens, and then the state stays untouched here.
 */
import type { EventProvider } from '../../ui/base/EventProvider.ts';
import { Lib } from '../../ui/core/Lib.ts';
import type { PropertyBinding } from '../../ui/model/PropertyBinding.ts';
import { SimpleType } from '../../ui/model/SimpleType.ts';
import { ValidateValueException } from '../../ui/model/ValidateValueException.ts';
import type { StepInput } from '../StepInput.ts';
import steps from './steps.ts';

interface Problem {
  textKey: string;
  limit?: number | null;
  constraint?: 'maximum' | 'minimum';
}

/** Sets or ends the error state of a step input that is about to be rendered. */
function verifyValue(input: StepInput): void {
  const problem = findProblem(input, input.getValue());
  const isHeard = hasValidationListeners(input);
  if (problem?.constraint && isHeard && isCheckedByBinding(input, problem.constraint)) {
    return;
  }

  const texts = Lib.getResourceBundleFor('kaw.ui.core');
  // Stays undefined without a problem. A text set on the input comes before the built-in one.
  const message =
    problem && (input.getValueStateText() || texts.getText(problem.textKey, [problem.limit]));
  input._problem = message ?? '';
  input.setProperty('valueState', message ? 'Error' : 'None', true);
  if (message && isHeard) {
    input._hasReported = true;
    const violatedConstraints = problem.constraint ? [problem.constraint] : [];
    const exception = new ValidateValueException(message, violatedConstraints);
    input.fireEvent(
      'validationError',
      { element: input, exception, id: input.getId(), message, property: 'value' },
      false,
      true,
    );
  }
}

export default verifyValue;

/**
 * The order counts: while the field is unreadable, the value says nothing about its text. With a
 * max of 10, a value of 12 breaks the maximum; in multiples of 5 without limits, 12 / 5 = 2.4 is
 * off the steps.
 */
function findProblem(input: StepInput, value: number): Problem | undefined {
  if (input._isUnreadable) {
    return { textKey: 'EnterNumber' };
  }
  if (value > (input.getMax() ?? Infinity)) {
    return { textKey: 'EnterNumberMax', limit: input.getMax(), constraint: 'maximum' };
  }
  if (value < (input.getMin() ?? -Infinity)) {
    return { textKey: 'EnterNumberMin', limit: input.getMin(), constraint: 'minimum' };
  }
  const isOffSteps = steps.keepsToMultiples(input) && !steps.isMultiple(input, value);
  return isOffSteps ? { textKey: 'Float.Invalid' } : undefined;
}

function hasValidationListeners(source: EventProvider | null | undefined): boolean {
  return (
    !!source &&
    (source.hasListeners('validationError') || hasValidationListeners(source.getEventingParent()))
  );
}

function isCheckedByBinding(input: StepInput, constraint: string): boolean {
  const type = input.getBinding<PropertyBinding>('value')?.getType();
  // Compared with undefined, so that a limit of 0 counts too.
  return type instanceof SimpleType && type.getConstraints()[constraint] !== undefined;
}
