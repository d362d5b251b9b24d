/** Converts and checks one value. */
import { DataType } from '../base/DataType.ts';
import { declareClass } from '../base/declareClass.ts';
import type { ModelData } from './Model.ts';
import { Type } from './Type.ts';
import { ValidateValueException } from './ValidateValueException.ts';

/** Converts between the representation of a value inside the model and the value itself. */
export interface ModelFormat {
  format(value: ModelData): ModelData;
  parse(value: ModelData): ModelData;
}

// biome-ignore lint/suspicious/noExplicitAny: each type has options of its own
export type TypeOptions = Record<string, any>;

/** What a control property of some internal type holds. */
// biome-ignore lint/suspicious/noExplicitAny: the internal type is known at run time only
export type ControlValue = any;

/** The part of the libraries that types read. */
interface Libraries {
  getResourceBundleFor(library: string): { getText(key: string, texts?: string[]): string };
}

const IDENTITY: ModelFormat = {
  format: (value) => value,
  parse: (value) => value,
};

export abstract class SimpleType extends Type {
  static {
    declareClass(this, 'kaw.ui.model.SimpleType', { metadata: { abstract: true } });
  }

  declare oFormatOptions: TypeOptions;
  declare oConstraints: TypeOptions;
  declare oInputFormat: ModelFormat | undefined;

  constructor(formatOptions?: TypeOptions, constraints?: TypeOptions) {
    super();
    this.oInputFormat = undefined;
    this.setFormatOptions(formatOptions ?? {});
    this.setConstraints(constraints ?? {});
    this.sName = 'SimpleType';
  }

  /** The type that writes a value as the key of an entry, where that isn't how people read it. */
  forKeys?(): SimpleType;

  /** Whether two keys name one entry, also where they are written in different ways. */
  isSameKey?(first: unknown, second: unknown): boolean;

  /** The value for a control property of the internal type; raises a FormatException. */
  abstract formatValue(value: unknown, internalType: string): ControlValue;
  /** The model value of an input, or a promise for it; raises a ParseValueException. */
  abstract parseValue(value: unknown, internalType: string): ModelData;
  /** Raises a ValidateValueException when the model value is not allowed. */
  abstract validateValue(value: unknown): unknown;

  getFormatOptions(): TypeOptions {
    return { ...this.oFormatOptions };
  }

  setFormatOptions(formatOptions: TypeOptions): void {
    this.oFormatOptions = formatOptions;
  }

  getConstraints(): TypeOptions {
    return { ...this.oConstraints };
  }

  setConstraints(constraints: TypeOptions): void {
    this.oConstraints = constraints;
  }

  getModelFormat(): ModelFormat {
    return this.oInputFormat ?? IDENTITY;
  }

  /** The name of the primitive data type behind an internal type. */
  getPrimitiveType(internalType: string): string {
    return DataType.getType(internalType)?.getPrimitiveType().getName() ?? internalType;
  }

  /** A message for the user, in the user's language. */
  _getMessage(key: string, ...texts: string[]): string {
    const Lib = kaw.ui.requireSync<Libraries>('kaw/ui/core/Lib');
    return Lib.getResourceBundleFor('kaw.ui.core').getText(key, texts);
  }

  /** Refuses a value that breaks constraints, if there are any here, each with its message. */
  _raiseViolations(messages: Record<string, string>): void {
    const names = Object.keys(messages);
    if (names.length) {
      throw new ValidateValueException(this.combineMessages(Object.values(messages)), names);
    }
  }

  /** One text for all messages, each ended by a full stop when there are several. */
  combineMessages(messages: string[]): string {
    if (messages.length === 1) {
      return messages[0];
    }
    return messages.map((message) => (message.endsWith('.') ? message : `${message}.`)).join(' ');
  }
}
export default SimpleType;
