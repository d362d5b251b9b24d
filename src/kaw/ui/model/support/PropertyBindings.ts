/** The binding support of managed objects: properties. */

import Log from '../../../base/Log.ts';
import directionMarks from '../../../base/strings/directionMarks.ts';
import type { BindingPart, PropertyBindingInfo } from '../../base/bindingRecords.ts';
import type { BindingSupport } from '../../base/bindingSupport.ts';
import changeRound from '../../base/changeRound.ts';
import createType, { type TypeSettings } from '../../base/createType.ts';
import type { ManagedObject } from '../../base/ManagedObject.ts';
import accessorsOf from '../../base/metadata/accessorsOf.ts';
import { NameResolver } from '../../base/NameResolver.ts';
import { SyncPromise } from '../../base/SyncPromise.ts';
import BindingMode from '../BindingMode.ts';
import { CompositeBinding } from '../CompositeBinding.ts';
import { CompositeType } from '../CompositeType.ts';
import { FormatException } from '../FormatException.ts';
import { ParseValueException } from '../ParseValueException.ts';
import type { Formatter, PropertyBinding } from '../PropertyBinding.ts';
import type { SimpleType } from '../SimpleType.ts';
import { StaticBinding } from '../StaticBinding.ts';
import { ValidateValueException } from '../ValidateValueException.ts';
import attachDataStateHandler from './attachDataStateHandler.ts';
import keepWithEntry from './keepWithEntry.ts';

type Counter = 'skipModelUpdate' | 'skipPropertyUpdate';

/** Properties such as `key` and `selectedKey`, which name an entry. People don't read them. */
const KEY = /^(?:k|.*K)ey$/;

const PropertyBindings: Pick<
  BindingSupport,
  | '_bindProperty'
  | '_unbindProperty'
  | '_detachPropertyBindingHandlers'
  | 'updateProperty'
  | 'updateModelProperty'
> &
  ThisType<ManagedObject> = {
  _bindProperty(name, info) {
    const partBindings = info.parts!.map((part) => createPartBinding(this, name, part, info));
    const binding = joinParts(this, name, info, partBindings);

    info.aBindings = partBindings;
    info.binding = binding;
    info.modelChangeHandler = () => {
      // what was said about an earlier input is over
      binding._removeValidationMessages();
      binding.oDataState?.setInvalidValue(undefined);
      changeRound.attempt(this, () => this.updateProperty(name));
      leaveModelIfReadOnce(binding);
    };

    binding.attachChange(info.modelChangeHandler);
    binding.attachEvents(info.events);
    partBindings.forEach((part, index) => {
      part.attachEvents(info.parts![index].events);
    });
    attachDataStateHandler(this, info, name);

    if (info.suspended) {
      binding.suspend();
    }
    binding.initialize();
    if (!info.suspended) {
      changeRound.attempt(this, () => this.updateProperty(name));
      leaveModelIfReadOnce(binding);
    }
    this._observer?.bindingChange(this, name, 'ready', info, 'property');
  },

  _unbindProperty(info, name) {
    const { binding } = info;
    if (binding) {
      if (!this._bIsBeingDestroyed) {
        this._detachPropertyBindingHandlers(name);
      }
      binding.destroy();
      if (!this._bIsBeingDestroyed && info.dataStateChangeHandler) {
        binding.detachAggregatedDataStateChange(info.dataStateChangeHandler);
      }
      info.binding = undefined;
    }
    this.updateFieldHelp?.(name);
  },

  _detachPropertyBindingHandlers(name) {
    const info = this.mBindingInfos[name];
    const binding = info?.binding;
    if (!binding) {
      return;
    }

    binding.detachChange(info.modelChangeHandler!);
    binding.detachEvents(info.events);
    if (this._bIsBeingDestroyed && info.dataStateChangeHandler) {
      binding.detachAggregatedDataStateChange(info.dataStateChangeHandler);
    }
    info.aBindings?.forEach((part, index) => {
      part.detachEvents(info.parts![index].events);
    });
  },

  updateProperty(name) {
    const info = this.mBindingInfos[name];
    const binding = info?.binding as PropertyBinding | undefined;
    if (!binding || info.skipPropertyUpdate) {
      return;
    }

    const mutator = this._classMetadata.getPropertyLikeSetting(name)!._sMutator;
    info.updateCount! += 1;
    const count = info.updateCount;
    // a value that took its time may come when there is a newer one, or the property is bound to something else
    const isLatest = () =>
      info.updateCount === count && info.binding === binding && this.mBindingInfos[name] === info;
    const show = (value: unknown) => {
      if (isLatest()) {
        info.isWithoutKey = (value ?? null) === null && KEY.test(name);
        withCounter(info, 'skipModelUpdate', () => accessorsOf(this)[mutator](value));
      }
    };
    const report = (error: unknown) => {
      const isFormatError = error instanceof FormatException;
      if (isFormatError) {
        reportFormatError(this, name, binding, error);
      }
      if (isLatest()) {
        withCounter(info, 'skipModelUpdate', () => leaveFormerValue(this, mutator));
      }
      if (!isFormatError) {
        throw error;
      }
    };

    let value: unknown;
    try {
      value = binding.getExternalValue();
      if (!SyncPromise.isThenable(value)) {
        show(value);
        return;
      }
    } catch (error) {
      report(error);
      return;
    }
    SyncPromise.resolve(value).then(show).catch(report).unwrap();
  },

  updateModelProperty(name, newValue, oldValue) {
    const info = this.mBindingInfos[name];
    const binding = info?.binding as PropertyBinding | undefined;
    if (
      !binding ||
      info.skipModelUpdate ||
      binding.isSuspended() ||
      binding.getBindingMode() !== BindingMode.TwoWay
    ) {
      return;
    }

    const parameters = () => ({
      element: this,
      property: name,
      type: binding.getType(),
      newValue,
      oldValue,
    });

    info.skipPropertyUpdate! += 1;
    SyncPromise.resolve()
      .then(() => {
        for (const { model } of info.parts!) {
          expectEntry(this, model);
        }
        // the model had no key: an empty text in its place would count as a change
        return binding.setExternalValue(info.isWithoutKey && newValue === '' ? null : newValue);
      })
      .finally(() => {
        info.skipPropertyUpdate! -= 1;
      })
      .then(() => showNormalizedValue(this, name, binding, newValue))
      .then(() => {
        if (binding.hasValidation()) {
          this.fireEvent('validationSuccess', parameters(), false, true);
        }
      })
      .catch((exception) => {
        const event = INPUT_ERRORS.find(([errorClass]) => exception instanceof errorClass)?.[1];
        if (!event) {
          throw exception;
        }
        keepWithEntry(this);
        const { message } = exception;
        this.fireEvent(event, { ...parameters(), exception, message }, false, true);
      })
      .unwrap();
  },
};
export default PropertyBindings;

const INPUT_ERRORS: [errorClass: new (message?: string) => Error, event: string][] = [
  [ParseValueException, 'parseError'],
  [ValidateValueException, 'validationError'],
];

// creating bindings

function createPartBinding(
  object: ManagedObject,
  name: string,
  part: BindingPart,
  info: PropertyBindingInfo,
): PropertyBinding {
  const binding: PropertyBinding =
    part.value === undefined
      ? object
          .getModel(part.model)!
          .bindProperty(part.path!, object.getBindingContext(part.model), part.parameters)
      : new StaticBinding(part.value);

  const type = toType(part);
  binding._isForKey = KEY.test(name);
  if (!(type instanceof CompositeType)) {
    binding.setType(type, part.targetType ?? getInternalType(object, name));
  }
  binding.setFormatter(withReceiver(part.formatter, object, name));
  if (part.suspended) {
    binding.suspend();
  }

  // what a formatter has made of a value doesn't lead back to it
  const mode = part.mode ?? info.mode ?? (part.formatter ? BindingMode.OneWay : undefined);
  if (mode && mode !== BindingMode.Default) {
    binding.setBindingMode(mode);
  }
  return binding;
}

/** One part stands for itself; several, or the values for a composite type, make a composite. */
function joinParts(
  object: ManagedObject,
  name: string,
  info: PropertyBindingInfo,
  parts: PropertyBinding[],
): PropertyBinding {
  const type = toType(info) ?? (parts.length === 1 ? toType(info.parts![0]) : undefined);
  const [first] = parts;
  if (parts.length === 1 && !(type instanceof CompositeType)) {
    first.setType(type, info.targetType ?? first.sInternalType);
    addFormatter(
      first,
      withReceiver(info.formatter, object, name),
      info.mode ?? info.parts![0].mode,
    );
    return first;
  }

  const binding = new CompositeBinding(parts);
  binding.setType(type, info.targetType ?? getInternalType(object, name));
  binding.setFormatter(withReceiver(info.formatter, object, name));
  binding.setBindingMode(getCompositeMode(info, parts));
  return binding;
}

/** What a formatter has made of a value doesn't lead back to it, so an input stays with the control. */
function addFormatter(
  binding: PropertyBinding,
  formatter: Formatter | undefined,
  mode: BindingMode | undefined,
): void {
  if (!formatter) {
    return;
  }
  const partFormatter = binding.getFormatter();
  binding.setFormatter(partFormatter ? (value) => formatter(partFormatter(value)) : formatter);
  if (!mode && binding.getBindingMode() === BindingMode.TwoWay) {
    binding.setBindingMode(BindingMode.OneWay);
  }
}

function getCompositeMode(info: PropertyBindingInfo, parts: PropertyBinding[]): BindingMode {
  if (info.mode && info.mode !== BindingMode.Default) {
    return info.mode;
  }
  const modes = parts.map((part) => part.getBindingMode());
  return (
    [BindingMode.TwoWay, BindingMode.OneWay].find((mode) => modes.includes(mode)) ??
    BindingMode.OneTime
  );
}

/** Records written in code may name their type, as binding texts do. */
function toType(record: BindingPart | PropertyBindingInfo): SimpleType | undefined {
  if (typeof record.type === 'string') {
    record.type = createType(record.type, record as TypeSettings, new NameResolver({}));
  }
  return record.type as SimpleType | undefined;
}

function getInternalType(object: ManagedObject, name: string): string {
  const setting = object._classMetadata.getPropertyLikeSetting(name)!;
  return 'altTypes' in setting && setting.altTypes ? setting.altTypes[0] : setting.type!;
}

/** Another context still brings another value, so the object goes on listening. */
function leaveModelIfReadOnce(binding: PropertyBinding): void {
  if (binding._isReadOnce()) {
    binding.getModel()?.removeBinding(binding);
  }
}

function withReceiver(
  formatter: Formatter | undefined,
  receiver: ManagedObject,
  name: string,
): ((...values: unknown[]) => unknown) | undefined {
  if (!formatter) {
    return undefined;
  }
  // what stands in a field is sent as well
  const isShown =
    name !== 'value' && !KEY.test(name) && getInternalType(receiver, name) !== 'kaw.ui.core.URI';
  return isShown
    ? (...values) => formatter.apply(receiver, values)
    : (...values) => directionMarks.leaveOut(() => formatter.apply(receiver, values));
}

// copying values

/** Where the entry of a field isn't there, object bindings hide what lies above them. */
function expectEntry(object: ManagedObject, modelName?: string): void {
  if (!object.getBindingContext(modelName)) {
    const parent = object.getParent();
    if (parent) {
      expectEntry(parent, modelName);
    }
    object.getObjectBinding(modelName)?._expectEntry(object._getBindingContext(modelName));
  }
}

function withCounter(info: PropertyBindingInfo, counter: Counter, action: () => void): void {
  info[counter]! += 1;
  try {
    action();
  } finally {
    info[counter]! -= 1;
  }
}

/** It may be that of another record. Where it is isn't known here: tiles hand theirs on to their parts. */
function leaveFormerValue(object: ManagedObject, mutator: string): void {
  try {
    accessorsOf(object)[mutator](null);
  } catch {
    // some dates can't be empty; what was wrong with the value itself says more
  }
}

/** After an input, the property takes the form that the type has given to the value. */
function showNormalizedValue(
  object: ManagedObject,
  name: string,
  binding: PropertyBinding,
  input: unknown,
): unknown {
  return SyncPromise.resolve()
    .then(() => binding.getExternalValue())
    .then(
      // a combo box would take no key for another record, and its text from who is still typing
      (value) => isSameValue(value ?? (KEY.test(name) ? '' : value), input),
      // the update reports what is wrong with it
      () => false,
    )
    .then((isSame) => {
      if (!isSame) {
        object.updateProperty(name);
      }
    });
}

/** A number and a text that reads as that number are the same. */
function isSameValue(value: unknown, input: unknown): boolean {
  const isNumeric = (text: unknown) => typeof text === 'string' && text.trim() !== '';
  return (
    Object.is(value, input) ||
    (typeof value === 'number' && isNumeric(input) && Number(input) === value) ||
    (typeof input === 'number' && isNumeric(value) && Number(value) === input)
  );
}

function reportFormatError(
  object: ManagedObject,
  name: string,
  binding: PropertyBinding,
  exception: FormatException,
): void {
  const { message } = exception;
  const getter = object._classMetadata.getPropertyLikeSetting(name)!._sGetter;
  const parameters = {
    element: object,
    property: name,
    type: binding.getType(),
    newValue: binding.getValue(),
    oldValue: accessorsOf(object)[getter](),
    exception,
    message,
  };
  object.fireEvent('formatError', parameters, false, true);
  Log.error(
    `FormatException in property '${name}' of '${object}': ${message}\n` +
      'Hint: single properties referenced in composite bindings and within binding expressions are ' +
      "automatically converted into the type of the bound control property, unless a different 'targetType' " +
      "is specified. targetType:'any' may avoid the conversion and lead to the expected behavior.",
  );
}
