/**
 * Builds controls from a definition, as a view does, but is no control and has no controller of its
 * own: the controls belong to whoever has loaded them.
 */
import './library.ts';
import future from '../../base/future.ts';
import Log from '../../base/Log.ts';
import { declareClass } from '../base/declareClass.ts';
import { ManagedObject, type Settings } from '../base/ManagedObject.ts';
import { SyncPromise } from '../base/SyncPromise.ts';
import { Element as ControlElement } from './Element.ts';
import codeFragment from './fragment/codeFragment.ts';
import globalFactories from './fragment/globalFactories.ts';
import type {
  FragmentContent,
  FragmentOptions,
  FragmentSettings,
  FragmentType,
} from './fragment/types.ts';
import xmlFragment from './fragment/xmlFragment.ts';
import localIds from './localIds.ts';
import type { IdScope, ProcessingMode } from './mvc/view/types.ts';
import retryable from './retryable.ts';

/**
 * Looked up afresh whenever a fragment is created, so `registerType` also changes what later
 * fragments get. An unknown or missing type finds nothing here, and `_initCompositeSupport` then
 * throws.
 */
const types = new Map<string | undefined, FragmentType>([
  ['XML', xmlFragment],
  ['JS', codeFragment],
]);

export class Fragment extends ManagedObject {
  static {
    declareClass(this, 'kaw.ui.core.Fragment', { metadata: { library: 'kaw.ui.core' } });
    // `create` is declared further down, but function declarations are hoisted, so it can be
    // handed over here already.
    Object.assign(kaw.ui, globalFactories(create));
  }

  declare oController: object | undefined;
  declare _type: string | undefined;
  declare _bAsync: boolean;
  declare _sExplicitId: string | undefined;
  declare _sFragmentName: string | undefined;
  /**
   * What the type's `init` has returned, or else a promise of the `_aContent` array. That one
   * stays an array even with a single control, unlike the answer of `getContent`.
   */
  declare _pContentPromise: PromiseLike<FragmentContent>;
  /** The controls at the top. */
  declare _aContent: ControlElement[];
  declare _xContent: Element | undefined;
  /** Who gives the ids and the handlers: a view, or the fragment itself. */
  declare _oContainingView: IdScope | undefined;
  declare _sProcessingMode: ProcessingMode | undefined;
  declare _fnSettingsPreprocessor: IdScope['_fnSettingsPreprocessor'];

  constructor(settings?: FragmentSettings) {
    super(settings);
  }

  /**
   * Answers the controls. They belong to whoever is the owner at the time of the call. What has failed can be
   * tried again, with all modules that could not be loaded.
   */
  static async load({
    name,
    definition,
    controller,
    ...options
  }: FragmentOptions): Promise<FragmentContent> {
    // This is logged but stops nothing: `createLater` clears the name as soon as there is content.
    if (name && definition) {
      Log.error(
        `The properties 'name' and 'definition' shouldn't be provided at the same time. The fragment definition will be used instead of the name. Fragment name was: ${name}`,
      );
    }
    // `createLater` writes into its settings, so each attempt builds a new object. The owner is
    // read before the first wait, as another one may be current afterwards.
    return retryable(async () => {
      const fragment = await create({
        ...options,
        type: options.type ?? 'XML',
        async: true,
        processingMode: options.processingMode ?? 'Sequential',
        fragmentName: options.fragmentName ?? name,
        fragmentContent: options.fragmentContent ?? definition,
        oController: controller,
        sOwnerId: ManagedObject._sOwnerId,
      });
      // Waiting for the content too makes its failure a failure of the attempt, not just that of
      // the creation.
      return fragment._pContentPromise;
    });
  }

  static registerType(type: string, implementation: FragmentType): void {
    if (typeof type !== 'string') {
      future.errorThrows(`Invalid non-string Fragment type: '${type}'.`, {
        suffix: 'It will be ignored.',
      });
      return;
    }
    // The built-in types XML and JS can be replaced as well; the last registration wins.
    if (types.has(type)) {
      Log.warning(
        `kaw.ui.core.Fragment.registerType(): Fragment type '${type}' is already defined. Overriding this type now!`,
      );
    }
    types.set(type, implementation);
  }

  /** An element of the fragment that was given that id. */
  static byId<Found extends ControlElement = ControlElement>(
    fragmentId: string,
    localId: string,
  ): Found | undefined {
    // The prefix is the one that `createId` puts first. What a containing view adds to it has to
    // be part of `fragmentId`.
    return ControlElement.getElementById<Found>(localIds.toGlobal(`${fragmentId}--`, localId));
  }

  getType(): string | undefined {
    return this._type;
  }

  getContent(): FragmentContent {
    // No control gives undefined, one gives the control itself, and more give the fragment's own
    // array, not a copy.
    return this._aContent.length > 1 ? this._aContent : this._aContent[0];
  }

  createId(localId: string): string {
    // With the explicit id "dlg", "ok" is first joined to the prefix "dlg--", and the result goes
    // through the view's `createId`. Without an explicit id the local id goes on unchanged. A
    // fragment can be its own scope, and would call itself endlessly without the comparison.
    const id = this._sExplicitId ? localIds.toGlobal(`${this._sExplicitId}--`, localId) : localId;
    const view = this._oContainingView;
    return view && view !== this ? view.createId(id) : id;
  }

  fnScopedRunWithOwner<Result>(callback: () => Result): Result {
    return ManagedObject.runWithOwner(callback, this._sOwnerId);
  }

  override _create(id: string | null | undefined, settings?: Settings | null): void {
    if (!settings) {
      throw new Error('Settings must be set');
    }
    super._create(id, settings);
  }

  override _initCompositeSupport(settings: FragmentSettings): void {
    if (!settings.fragmentName && !settings.fragmentContent) {
      throw new Error('Please provide a fragment name');
    }
    const implementation = types.get(settings.type);
    if (!implementation) {
      throw new Error(`No type for the fragment has been specified: ${settings.type}`);
    }

    this.oController = settings.oController;
    this._type = settings.type;
    this._bAsync = settings.async === true;
    this._sExplicitId = settings.sId ?? settings.id;
    this._sFragmentName = settings.fragmentName;
    // The owner of the containing view goes before the one that the fragment already has.
    this._sOwnerId = settings.containingView?._sOwnerId ?? this._sOwnerId;
    this._aContent = [];
    // `init` runs with the fragment as `this`, so the fields above have to be set before.
    // `_aContent` is read only after it has returned, and by then may hold the controls.
    this._pContentPromise =
      implementation.init.call(this, settings) || SyncPromise.resolve(this._aContent);
  }

  /** The settings say how the content is made; the fragment itself has none. */
  override applySettings(): this {
    return this;
  }
}

export default Fragment;

/**
 * Only the asynchronous way calls the `load` of the type. The other one builds at once, and its
 * errors are thrown straight at the caller instead of rejecting a promise.
 */
function create(settings: FragmentSettings): Fragment | Promise<Fragment> {
  return settings.async ? createLater(settings) : new Fragment(settings);
}

async function createLater(settings: FragmentSettings): Promise<Fragment> {
  const ownerId = settings.sOwnerId ?? settings.containingView?._sOwnerId;
  if (settings.fragmentContent) {
    settings.fragmentName = undefined;
  } else if (settings.fragmentName) {
    // An unknown type gives no content here and is reported by the constructor. The name stays
    // set, so the check for a name or content still passes when `load` has found nothing.
    settings.fragmentContent = await types.get(settings.type)?.load?.(settings);
  }
  // After the wait the current owner may be another one, so the one noted at the start is put in
  // place for the construction.
  return ManagedObject.runWithOwner(() => new Fragment(settings), ownerId);
}
