/** A type whose model value is a list with one entry for each part of a composite binding. */
import { declareClass } from '../base/declareClass.ts';
import type { ModelData } from './Model.ts';
import type { ControlValue } from './SimpleType.ts';
import { SimpleType } from './SimpleType.ts';
import type { Type } from './Type.ts';

export abstract class CompositeType extends SimpleType {
  static {
    declareClass(this, 'kaw.ui.model.CompositeType', { metadata: { abstract: true } });
    Object.assign(this.prototype, {
      bUseRawValues: false,
      bUseInternalValues: false,
      bParseWithValues: false,
    });
  }

  /** The parts hand over their model values as they are. */
  declare bUseRawValues: boolean;
  /** The parts hand over their values in the internal format of their own types. */
  declare bUseInternalValues: boolean;
  /** Parsing needs the present values of the parts. */
  declare bParseWithValues: boolean;

  abstract override formatValue(values: unknown[], internalType: string): ControlValue;
  /** Parts that are not written stay as they are, whatever the text says of them. */
  abstract override parseValue(
    value: unknown,
    internalType: string,
    currentValues?: unknown[],
    areWritten?: boolean[],
  ): ModelData;
  abstract override validateValue(values: unknown[]): unknown;

  getUseRawValues(): boolean {
    return this.bUseRawValues;
  }

  getUseInternalValues(): boolean {
    return this.bUseInternalValues;
  }

  getParseWithValues(): boolean {
    return this.bParseWithValues;
  }

  /** Whether what is typed is a value for the first part, such as an amount, to which the others only add. */
  _isForFirstPart(): boolean {
    return this.getParseWithValues();
  }

  /** Indexes of the parts whose messages are not to be shown. */
  getPartsIgnoringMessages(): number[] {
    return [];
  }

  /** Indexes of the parts that must report a change of their type. */
  getPartsListeningToTypeChanges(): number[] {
    return [];
  }

  /** Receives the types of all parts when this type is set, and when a reported type changes. */
  processPartTypes(_types: (Type | null | undefined)[]): void {}
}
export default CompositeType;
