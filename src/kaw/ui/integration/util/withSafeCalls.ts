import type {
  BindingFormatter,
  BindingPart,
  PropertyBindingInfo,
} from '../../base/bindingRecords.ts';
import type { ManagedObject } from '../../base/ManagedObject.ts';
import { FormatException } from '../../model/FormatException.ts';
import type { SimpleType } from '../../model/SimpleType.ts';
import awaitedModels from './awaitedModels.ts';
import cardLog from './cardLog.ts';

type ModelNames = (string | undefined)[];

const CALLS_AUTHOR = /\bextension\.|\bformatter\b/;

/**
 * The binding of a text in a manifest, changed so that a function or a type of the author costs no more
 * than this text when it fails, and that no function is called before there is data for it.
 */
function withSafeCalls(
  info: PropertyBindingInfo,
  text: string,
  modelNames: ModelNames,
): PropertyBindingInfo {
  const namesToAwait = CALLS_AUTHOR.test(text) ? modelNames : [];
  for (const record of [info, ...(info.parts ?? [])]) {
    guardType(record);
    if (record.formatter) {
      record.formatter = guardFormatter(record.formatter, namesToAwait);
    }
  }
  return info;
}

export default withSafeCalls;

function guardFormatter(formatter: BindingFormatter, modelNames: ModelNames): BindingFormatter {
  const guarded: BindingFormatter = function (this: ManagedObject | undefined, ...values) {
    return this && awaitedModels.putOff(this, modelNames)
      ? undefined
      : attempt(() => formatter.apply(this, values));
  };
  return Object.assign(guarded, formatter);
}

/** Each text has made its type for itself. */
function guardType(record: BindingPart | PropertyBindingInfo): void {
  const type = record.type as SimpleType | undefined;
  if (type) {
    const format = type.formatValue;
    type.formatValue = (...value) => attempt(() => format.apply(type, value));
  }
}

/** What a value can't be formatted as is for the control to tell. */
function attempt<Result>(call: () => Result): Result | undefined {
  try {
    return call();
  } catch (error) {
    if (error instanceof FormatException) {
      throw error;
    }
    cardLog.error('A formatter or type of the card has failed', error);
    return undefined;
  }
}
