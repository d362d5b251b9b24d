/**
 * The object that elements, controls and components build on. Its class declares typed properties,
 * aggregations (children that it owns), associations (ids of other objects) and events; all of them
 * can be set, observed and bound to models.
 *
 * The operations stand in the classes below, one concern each; here are creation and end.
 */

import Log from '../../base/Log.ts';
import type { Context } from '../model/Context.ts';
import type { Model } from '../model/Model.ts';
import type { Parser } from './BindingParser.ts';
import { DataType } from './DataType.ts';
import { declareClass } from './declareClass.ts';
import { ManagedMetadata } from './ManagedMetadata.ts';
import applySettings, { type Settings } from './managed/applySettings.ts';
import cloneObject, { type CloneOptions } from './managed/cloneObject.ts';
import creation, { type Preprocessors } from './managed/creation.ts';
import { ObjectWithBindings } from './managed/ObjectWithBindings.ts';
import settingsParser from './managed/settingsParser.ts';
import unfinishedWork from './unfinishedWork.ts';

export type { PropagatedProperties, PropagationListener } from './managed/ObjectWithModels.ts';
export type { Settings };

export interface ManagedObject {
  getMetadata(): ManagedMetadata;
  /** Hook of composites, before `init`. */
  _initCompositeSupport?(settings: Settings): void;
  /** Hook of objects that show the messages of their bindings. */
  refreshDataState?(name: string, dataState: unknown): void;
  /** Hook of objects that show a help for bound fields. */
  updateFieldHelp?(name: string): void;
  /** Hook of objects that can have the focus: the child in which the user is working. */
  _findFocusedChild?(aggregationName: string): ManagedObject | undefined;
  /** Hook of the same: whether the user is typing here, and has not finished. */
  _isTypedInto?(): boolean;
  /** While the user is typing there: the context for its entry by now, where a model's paths are places. */
  _findTypedEntry?(modelName: string | undefined, model: Model | undefined): Context | undefined;
  /** Hook of the same: whether the user is in a field here, and may be about to type. */
  _hasEnteredField?(): boolean;
  /**
   * Hook of the same: what is typed here is committed, and further keys don't come here. The object may stand
   * for another entry next if its own is gone; what is open for that closes.
   */
  _endTyping?(modelName?: string, isEntryGone?: boolean): void;
  /**
   * Whether these children hold what the user has done to their entries, such as a selection. Each then stays
   * with its entry when others come or go; other children move on to the entry that takes their place.
   */
  _holdsUserState?(aggregationName: string): boolean;
}

// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the interface narrows and adds hooks
export class ManagedObject extends ObjectWithBindings {
  declare static getMetadata: () => ManagedMetadata;

  static {
    declareClass(
      this,
      'kaw.ui.base.ManagedObject',
      {
        metadata: {
          abstract: true,
          library: 'kaw.ui.core',
          events: {
            formatError: { enableEventBubbling: true, parameters: errorParameters() },
            parseError: { enableEventBubbling: true, parameters: errorParameters() },
            validationError: { enableEventBubbling: true, parameters: errorParameters() },
            validationSuccess: { enableEventBubbling: true, parameters: valueParameters() },
            modelContextChange: {},
          },
        },
      },
      ManagedMetadata,
    );
  }

  declare _bIsBeingCreated: boolean;
  declare bIsDestroyed: boolean;
  /** For the binding of aggregations: children follow a list of differences. */
  declare bUseExtendedChangeDetection: boolean;
  declare oExtendedChangeDetectionConfig: Record<string, unknown> | undefined;

  /**
   * Takes an id and settings, or settings alone. Names of functions in binding strings are looked
   * up in `scope`.
   */
  constructor(id?: string | Settings | null, settings?: Settings | null, scope?: object) {
    super();
    if (id && typeof id !== 'string') {
      this._create(undefined, id, settings as object | undefined);
    } else {
      this._create(id, settings, scope);
    }
  }

  // creation

  /** Id of the component that owns the objects being created just now. */
  static get _sOwnerId(): string | undefined {
    return creation.ownerId;
  }

  static set _sOwnerId(ownerId: string | undefined) {
    creation.ownerId = ownerId;
  }

  /** Objects that the function creates belong to that owner. */
  static runWithOwner<Result>(callback: () => Result, ownerId: string | undefined): Result {
    return creation.runWithOwner(callback, ownerId);
  }

  static getOwnerIdFor(object: ManagedObject | null | undefined): string | undefined {
    return object instanceof ManagedObject ? object._sOwnerId : undefined;
  }

  /** Ids and settings of objects that the function creates go through the preprocessors. */
  static runWithPreprocessors<Result>(
    callback: () => Result,
    preprocessors?: Preprocessors,
  ): Result {
    return creation.runWithPreprocessors(callback, preprocessors);
  }

  /** Reads binding strings in settings. */
  static get bindingParser(): Parser {
    return settingsParser.current;
  }

  static set bindingParser(parser: Parser | undefined) {
    settingsParser.current = parser;
  }

  /** The text in a form that settings take as plain text, whatever it contains. */
  static escapeSettingsValue<Value>(value: Value): Value {
    return typeof value === 'string' ? (ManagedObject.bindingParser.escape(value) as Value) : value;
  }

  _create(givenId: string | null | undefined, settings?: Settings | null, scope?: object): void {
    this._initState(givenId || settings?.id);
    this.register();
    unfinishedWork.note(this);
    try {
      this._initCompositeSupport?.(settings ?? {});
      this.init();
      this.applySettings(settings, scope);
      this._bIsBeingCreated = false;
    } catch (error) {
      // whoever tries again may want the same ids; overrides expect an object that is complete
      ManagedObject.prototype.destroy.call(this, true);
      throw error;
    }
  }

  /** All fields have their start values before a hook of a subclass runs. */
  _initState(givenId: string | null | undefined): void {
    this.sId = givenId ? this._checkId(givenId) : this.getMetadata().uid();
    this.mProperties = {};
    this.mAggregations = {};
    this.mAssociations = {};
    this.mForwardedAggregations = {};
    this.mSkipPropagation = {};
    this.oParent = null;
    this.sParentAggregationName = null;
    this.aDeclaringParents = undefined;

    this.oModels = {};
    this.oBindingContexts = {};
    this.mElementBindingContexts = {};
    this.oPropagatedProperties = ManagedObject._oEmptyPropagatedProperties;
    this.aPropagationListeners = [];
    this.mBindingInfos = {};
    this.mObjectBindingInfos = {};

    this.iSuppressInvalidate = 0;
    this._observer = undefined;
    this._sOwnerId = creation.ownerId;
    this._bIsMoving = false;
    this._following = undefined;
    this._bIsBeingCreated = true;
    this._bIsBeingDestroyed = false;
    this.bIsDestroyed = false;
  }

  _checkId(givenId: string): string {
    const preprocess = creation.preprocessors.id;
    const id = preprocess ? preprocess.call(this, givenId) : givenId;
    if (!DataType.getType('kaw.ui.core.ID')!.isValid(id)) {
      throw new Error(`"${id}" is not a valid ID.`);
    }
    return id;
  }

  /** Hook: the object is there, its settings are not yet applied. */
  init(): void {}

  /** Hook: the object is about to go, its children are still there. */
  exit(): void {}

  /** Hook of classes whose objects can be found by their ids. */
  register(): void {}

  deregister(): void {}

  /** Hook: nobody owns the object any more, so its registry must not keep it alive. */
  loosen(): void {}

  applySettings(settings: Settings | null | undefined, scope?: object): this {
    if (settings) {
      const preprocess = creation.preprocessors.settings;
      applySettings(this, preprocess ? preprocess.call(this, settings) : settings, scope);
    }
    return this;
  }

  /** With a suffix, the id of a part of this object. */
  getId(suffix?: string): string {
    return suffix ? `${this.sId}-${suffix}` : this.sId;
  }

  override toString(): string {
    return `${this.getMetadata().getName()}#${this.sId}`;
  }

  /** A copy whose ids, and those of its children, are the old ones with a suffix. */
  clone(idSuffix?: string, localIds?: string[], options?: CloneOptions): this {
    return cloneObject(this, idSuffix, localIds, options) as this;
  }

  // end

  /**
   * Destroys the object with its children and bindings and takes it out of its parent. "KeepDom"
   * asks elements to leave their nodes in the document; like true, it suppresses the invalidation.
   */
  override destroy(suppressInvalidate?: boolean | string): void {
    if (this._bIsBeingDestroyed) {
      return;
    }
    this._bIsBeingDestroyed = true;
    this.iSuppressInvalidate++;

    try {
      this.exit();
    } catch (error) {
      // everything else has to go all the same
      Log.error(`${this} failed to exit`, error, this.getMetadata().getName());
    }
    this._releaseContents(suppressInvalidate);
    if (this.oParent) {
      if (this.sParentAggregationName) {
        this.oParent._removeChild(this, this.sParentAggregationName, !!suppressInvalidate);
      }
      this._leaveParent();
    }
    this._observer?.objectDestroyed(this);
    this.deregister();
    super.destroy();
    this.bIsDestroyed = true;
  }

  isDestroyed(): boolean {
    return this.bIsDestroyed;
  }

  _releaseContents(suppressInvalidate?: boolean | string): void {
    for (const name of Object.keys(this.mAggregations)) {
      this.destroyAggregation(name, suppressInvalidate);
    }
    for (const [name, info] of Object.entries(this.mBindingInfos)) {
      if (info.factory) {
        this.unbindAggregation(name, true);
      } else {
        this.unbindProperty(name, true);
      }
    }
    for (const { model } of Object.values(this.mObjectBindingInfos)) {
      this.unbindObject(model, true);
    }
  }
}
export default ManagedObject;

function valueParameters(): Record<string, string> {
  return {
    element: 'kaw.ui.base.ManagedObject',
    property: 'string',
    type: 'kaw.ui.model.Type',
    newValue: 'object',
    oldValue: 'object',
  };
}

function errorParameters(): Record<string, string> {
  return { ...valueParameters(), exception: 'object', message: 'string' };
}
