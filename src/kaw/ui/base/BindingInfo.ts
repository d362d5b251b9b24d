/** Brings binding records into the form that the bind operations and the binding support expect. */
import type { Model } from '../model/Model.ts';
import type {
  AggregationBindingInfo,
  BindingRecord,
  ObjectBindingInfo,
  PropertyBindingInfo,
} from './bindingRecords.ts';

interface ModelOwner {
  getModel(name?: string): Model | undefined;
}

const BindingInfo = {
  /** The private key under which an aggregation's record remembers the object it was made for. */
  OriginalParent: Symbol('OriginalParent'),

  /** Every property record leaves with parts, and with its counters at zero. */
  createProperty(info: PropertyBindingInfo): PropertyBindingInfo {
    const { path, model, value, mode, targetType, parameters } = info;
    const parts = info.parts ?? [{ path, model, value, mode, targetType, parameters }];

    info.parts = parts.map((part) =>
      BindingInfo.splitModelPrefix(typeof part === 'string' ? { path: part } : part),
    );
    info.skipModelUpdate = 0;
    info.skipPropertyUpdate = 0;
    info.updateCount = 0;
    return info;
  },

  /** Every aggregation record leaves with a factory, unless it lacks what one is made from. */
  createAggregation(
    info: AggregationBindingInfo,
    doesNotRequireFactory = false,
  ): AggregationBindingInfo {
    const { template } = info;
    if (template) {
      // the id goes after the template's, so that two bound aggregations of one object don't clash
      info.factory = (id) => template.clone(id);
    } else if (doesNotRequireFactory) {
      info.factory ??= () => {
        throw new Error(`The binding to "${info.path}" has neither template nor factory`);
      };
    }
    return BindingInfo.splitModelPrefix(info);
  },

  createObject(info: ObjectBindingInfo): ObjectBindingInfo {
    return BindingInfo.splitModelPrefix(info);
  },

  /** Whether the object has every model that the record refers to. */
  isReady(info: BindingRecord | ObjectBindingInfo, object: ModelOwner): boolean {
    const parts = (info as BindingRecord).parts ?? [info as BindingRecord];
    return parts.every((part) => part.value !== undefined || !!object.getModel(part.model));
  },

  /** Moves the name before the first ">" of the path into the model, unless one is given. */
  splitModelPrefix<T extends { path?: string; model?: string }>(record: T): T {
    const { path = '', model } = record;
    const separator = path.indexOf('>');
    if (model === undefined && separator > 0) {
      record.model = path.slice(0, separator);
      record.path = path.slice(separator + 1);
    }
    return record;
  },
};
export default BindingInfo;
