/*
 * Gathers validation errors in a list of its own, in the order in which they were added, and hands
 * that list back.
 */
import { declareClass } from '../../../ui/base/declareClass.ts';
import { ManagedObject } from '../../../ui/base/ManagedObject.ts';
import type { ValidationError } from './calculationbuilder/tokens.ts';
import './library.ts';

/** Collects the errors that an application's own check finds in an expression. */
export class CalculationBuilderValidationResult extends ManagedObject {
  static {
    declareClass(this, 'kaw.suite.ui.commons.CalculationBuilderValidationResult', {
      metadata: { library: 'kaw.suite.ui.commons' },
    });
  }

  declare _aErrors: ValidationError[];

  override init(): void {
    this._aErrors = [];
  }

  addError(error: ValidationError): void {
    this._aErrors.push(error);
  }

  addErrors(errors: ValidationError[]): void {
    this._aErrors.push(...errors);
  }

  getErrors(): ValidationError[] {
    // This is the list itself and not a copy, so a caller that changes it changes the result.
    return this._aErrors;
  }
}
export default CalculationBuilderValidationResult;
