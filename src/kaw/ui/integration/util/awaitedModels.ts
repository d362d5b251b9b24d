/**
 * The models whose first data is still on its way. What authors of cards write counts on that data, so a
 * binding that calls it is put off until then.
 */
import type { ManagedObject } from '../../base/ManagedObject.ts';
import type { Model } from '../../model/Model.ts';
import type { DataError } from './dataTypes.ts';
import foreignData from './foreignData.ts';

/** For each, whether a binding has been put off. */
const awaited = new WeakMap<Model, boolean>();

/** Of those that have no data, since it has failed to come. */
const failures = new WeakMap<Model, DataError>();

const awaitedModels = {
  add(model: Model): void {
    awaited.set(model, false);
  },

  /** Whether the model has yet to get its data, or has lost it to a failure. */
  has(model: Model): boolean {
    return awaited.has(model) || failures.has(model);
  },

  /** Whether the object would read one of them under these names. Then the data brings another try. */
  putOff(object: ManagedObject, names: (string | undefined)[]): boolean {
    const models = names
      .map((name) => object.getModel(name))
      .filter((model) => !!model && awaited.has(model));
    for (const model of models) {
      awaited.set(model!, true);
    }
    return models.length > 0;
  },

  /** Why a value is absent that the property shows: the data that should have brought it has failed. */
  findFailure(
    object: ManagedObject,
    property: string,
    isIgnored: (modelName: string | undefined) => boolean = () => false,
  ): DataError | undefined {
    for (const part of object.getBindingInfo(property)?.parts ?? []) {
      const { path, model: name } = typeof part === 'string' ? { path: part } : part;
      const model = object.getModel(name);
      const failure = model && (failures.get(model) ?? foreignData(model));
      const isAbsent = () => model?.getProperty(path, object.getBindingContext(name)) === undefined;
      if (failure && isAbsent() && !isIgnored(name)) {
        return failure;
      }
    }
    return undefined;
  },

  /** Why the model has no data. */
  getFailure(model: Model | undefined): DataError | undefined {
    return model && failures.get(model);
  },

  /** To be called right before the data goes into the model, or when it won't come. */
  settle(model: Model | undefined, failure?: DataError): void {
    const isDue = model && awaited.get(model);
    if (model && !failure) {
      failures.delete(model);
    } else if (model && failure && awaited.has(model)) {
      failures.set(model, failure);
    }
    if (model) {
      awaited.delete(model);
    }
    if (isDue) {
      // the next change reaches all bindings, also those whose value stays absent
      model.checkUpdate(true, true);
    }
  },
};

export default awaitedModels;
