import type { Context } from '../model/Context.ts';
import type { Model } from '../model/Model.ts';
import type { AggregationBindingInfo, BindingInfo, ObjectBindingInfo } from './bindingRecords.ts';
import { EventProvider } from './EventProvider.ts';
import type { ManagedObjectWatcher } from './ManagedObjectWatcher.ts';

/**
 * What a parent hands down to its children. Shared by reference as long as no object on the way
 * adds anything of its own: the same record means that nothing changed.
 */
export interface PropagatedProperties {
  oModels: Record<string, Model>;
  oBindingContexts: Record<string, Context | null>;
  aPropagationListeners: PropagationListener[];
}

/** Called with each object that the propagation reaches. */
export type PropagationListener = (object: ManagedObject) => void;

export class ManagedObject extends EventProvider {
  declare sId: string;
  /** Values set so far; a property that is not here has its default value. */
  declare mProperties: Record<string, any>;
  /** Children by aggregation: one object for 0..1, a list for 0..n. */
  declare mAggregations: Record<string, any>;
  /** Ids by association: one id for 0..1, a list for 0..n. */
  declare mAssociations: Record<string, string | string[]>;
  /** Children that live in another object's aggregation, yet get models and contexts from here. */
  declare mForwardedAggregations: Record<string, ManagedObject | ManagedObject[]>;
  /** Aggregations whose children get no models and contexts from here. */
  declare mSkipPropagation: Record<string, true>;

  declare oParent: ManagedObject | null;
  /** The parent's aggregation that holds this object; null for an internal child. */
  declare sParentAggregationName: string | null;

  /** Models set here; the default model stands under "undefined". */
  declare oModels: Record<string, Model>;
  /** Contexts set here; null blocks the inherited context of that model. */
  declare oBindingContexts: Record<string, Context | null>;
  /** Contexts that the object bindings of this object point to. */
  declare mElementBindingContexts: Record<string, Context>;
  declare oPropagatedProperties: PropagatedProperties;
  declare aPropagationListeners: PropagationListener[];
  declare mBindingInfos: Record<string, BindingInfo>;
  declare mObjectBindingInfos: Record<string, ObjectBindingInfo>;

  /** Invalidation is suppressed while this is above zero. */
  declare iSuppressInvalidate: number;
  /** Told of every change while somebody watches. */
  declare _observer: ManagedObjectWatcher | undefined;
  /** Id of the component in whose scope the object was created. */
  declare _sOwnerId: string | undefined;
  declare _bIsBeingDestroyed: boolean;
  declare bIsDestroyed: boolean | undefined;

  /** Binding template of an aggregation whose owner nobody has named. */
  declare _kawui_candidateForDestroy: boolean | undefined;
  declare bUseExtendedChangeDetection: boolean;
  declare oExtendedChangeDetectionConfig: { replace?: boolean; symbol?: unknown } | undefined;

  /** Hook of objects that show the messages of their bindings. */
  declare refreshDataState?: (name: string, dataState: any) => void;
  /** Hook of objects that show a help for bound fields. */
  declare updateFieldHelp?: (name: string) => void;
}
export default ManagedObject;
