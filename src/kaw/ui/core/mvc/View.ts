/**
 * A tree of controls that is built from a definition and has a controller. A subclass reads its
 * definition in `initViewSettings`, and builds the controls in `createContent`.
 */
import '../library.ts';
import future from '../../../base/future.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Settings as Declared } from '../../base/declared.ts';
import { ManagedObject, type Settings } from '../../base/ManagedObject.ts';
import type { Preprocessors } from '../../base/managed/creation.ts';
import { SyncPromise } from '../../base/SyncPromise.ts';
import { Control } from '../Control.ts';
import { Element } from '../Element.ts';
import localIds from '../localIds.ts';
import { Controller } from './Controller.ts';
import ViewRenderer from './ViewRenderer.ts';
import preprocessors, {
  type PreprocessorEntry,
  type PreprocessorInfo,
} from './view/preprocessors.ts';
import type { IdScope, ViewSettings } from './view/types.ts';
import viewClasses from './view/viewClasses.ts';
import viewFactories from './view/viewFactories.ts';

type Content = Control | Control[] | null | undefined;

/** They say how the view is made, and are no properties. */
const CREATION_SETTINGS = new Set([
  ...['viewName', 'type', 'async', 'viewContent', 'definition', 'processingMode', 'controller'],
  ...['preprocessors', 'cache', 'xmlNode', 'containingView', 'locals'],
]);

/**
 * Creation passes through _create, which parts the settings and starts _build; that runs the steps
 * from reading the definition to the afterInit event. A synchronous view goes through them during
 * _create, an asynchronous one later, so until loaded() resolves it may have neither controller
 * nor content. Subclasses change single steps and leave their order to _build.
 */
export class View extends Control {
  static {
    declareClass(this, 'kaw.ui.core.mvc.View', {
      metadata: {
        library: 'kaw.ui.core',
        properties: {
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: '100%' },
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
          displayBlock: { type: 'boolean', defaultValue: false },
        },
        defaultAggregation: 'content',
        aggregations: { content: { type: 'kaw.ui.core.Control', singularName: 'content' } },
        events: { afterInit: {}, beforeExit: {}, afterRendering: {}, beforeRendering: {} },
      },
      renderer: ViewRenderer,
    });
    // Runs when the class is evaluated, so the global function is there as soon as this module has
    // been loaded.
    kaw.ui.view = viewFactories.legacy;
  }

  /** The view type of the class, under which its preprocessors are registered. */
  static _sType: string | undefined;
  /**
   * The same object that the preprocessors module uses, not a copy: a change through either is
   * seen by both.
   */
  static _mPreprocessors = preprocessors.registry;
  static _create = viewFactories.construct;
  static _getModuleName = viewClasses.getModuleName;
  static _getViewClassName = viewClasses.ofSettings;

  /**
   * These fields are only declared, because a real class field would be defined after super()
   * returns and would wipe out a value set during that call.
   */
  declare sViewName: string | undefined;
  declare oController: Controller | undefined;
  /** The view has made its controller, and destroys it. */
  declare bControllerIsViewManaged: boolean;
  /**
   * Set in _create and cleared in exit; while it is missing, runPreprocessor hands its source back
   * unchanged.
   */
  declare oPreprocessorInfo: PreprocessorInfo | undefined;
  /**
   * Present for asynchronous views only; loaded() relies on that to tell the two kinds apart.
   */
  declare oAsyncState: { promise: Promise<View>; suppressPreserve?: boolean } | undefined;
  /**
   * The view's own preprocessors by type, with a list for each type even if a single one was
   * given.
   */
  declare mPreprocessors: Map<string, Partial<PreprocessorEntry>[]>;
  /** Sees the settings of each control that is made for the view. */
  declare _fnSettingsPreprocessor: Preprocessors['settings'];
  /**
   * Kept so that clone can build a second view from the same definition.
   */
  declare _creationSettings: ViewSettings;

  createContent?(controller: Controller | undefined): Content | PromiseLike<Content>;

  constructor(
    ...args:
      | [id: string | undefined, settings?: ViewSettings & Declared<View>]
      | [settings?: ViewSettings & Declared<View>]
  ) {
    super(...args);
  }

  /** Answers the view when it has its content. */
  static create(settings: ViewSettings): Promise<View> {
    return viewFactories.create(settings);
  }

  static registerPreprocessor(...args: Parameters<typeof preprocessors.register>): void {
    preprocessors.register(...args);
  }

  /**
   * A synchronous view is complete by now and resolves with itself. For an asynchronous one the
   * promise rejects when a building step fails.
   */
  loaded(): Promise<View> {
    return this.oAsyncState?.promise ?? Promise.resolve(this);
  }

  getController<Kind extends Controller = Controller>(): Kind | undefined {
    return this.oController as Kind | undefined;
  }

  /**
   * The prefix is the view's id and two hyphens, "main--" for a view "main"; getLocalId uses the
   * same prefix for the way back, so both must change together.
   */
  createId(localId: string): string {
    return localIds.toGlobal(`${this.getId()}--`, localId);
  }

  getLocalId(id: string): string | null {
    return localIds.toLocal(`${this.getId()}--`, id);
  }

  byId<Found extends Element = Element>(localId: string): Found | undefined {
    return Element.getElementById<Found>(this.createId(localId));
  }

  // what a subclass overrides

  /** Dotted; none for a view without a controller. */
  getControllerName(): string | undefined {
    return undefined;
  }

  /** Whether the ids given in `createContent` get the prefix of the view. */
  getAutoPrefixId(): boolean {
    return false;
  }

  /** Whether it only stands for a part of another view. */
  isSubView(): boolean {
    return false;
  }

  /**
   * _build waits for the answer before it asks for the controller name, so an override may find
   * that name in the definition it reads here.
   */
  initViewSettings(settings: ViewSettings): unknown {
    return settings.async ? Promise.resolve() : undefined;
  }

  /**
   * Runs createContent with hooks that see the id and the settings of each control made meanwhile,
   * then adds what it returns to the content. A class without createContent gets no content here.
   */
  onControllerConnected(controller: Controller | undefined, { async }: ViewSettings = {}): unknown {
    if (!this.createContent) {
      return undefined;
    }
    const id = this.getAutoPrefixId() ? (localId: string) => this.createId(localId) : undefined;
    const content = ManagedObject.runWithPreprocessors(() => this.createContent!(controller), {
      id,
      settings: this._fnSettingsPreprocessor,
    });
    // A synchronous view cannot wait, so it would be handed out without its controls. The error
    // makes _build destroy the view.
    if (!async && SyncPromise.isThenable(content)) {
      throw new Error(
        `An asynchronous view (createContent) cannot be instantiated synchronously. Affected view: '${this.getMetadata().getName()}'.`,
      );
    }
    return SyncPromise.resolve(content)
      .then((controls) => this._takeControls('content', controls))
      .unwrap();
  }

  // creation

  override _create(id: string | null | undefined, given?: Settings | null, scope?: object): void {
    // Settings named in CREATION_SETTINGS are held back from the base class, which gets the rest
    // as ordinary settings. The base call comes first because the lines below need the view's id
    // and owner.
    const settings: ViewSettings = given ?? {};
    const entries = Object.entries(settings);
    const pick = (isForCreation: boolean) =>
      Object.fromEntries(entries.filter(([name]) => CREATION_SETTINGS.has(name) === isForCreation));
    super._create(id, pick(false), scope);

    const { viewName, async, preprocessors: own = {} } = settings;
    this._creationSettings = pick(true);
    this.sViewName = viewName;
    // A single entry and a list end up alike: { xml: a, controls: [b, c] } becomes xml with [a]
    // and controls with [b, c].
    this.mPreprocessors = new Map(Object.entries(own).map(([type, list]) => [type, [list].flat()]));
    this.oPreprocessorInfo = {
      id: this.getId(),
      name: viewName,
      componentId: this._sOwnerId,
      sync: !async,
    };

    // The empty promise puts the first step off until the calling code has finished, so
    // oAsyncState is set before any step runs and the caller can still attach listeners, for
    // instance to afterInit.
    if (async) {
      this.oAsyncState = { promise: Promise.resolve().then(() => this._build(settings)) };
    } else {
      this._build(settings).unwrap();
    }
  }

  /** A view that is destroyed meanwhile skips what is left; one that fails destroys itself. */
  _build(settings: ViewSettings): SyncPromise<this> {
    // The order matters: the definition may name the controller, the controls are made with the
    // controller at hand, and preprocessors for controls need the finished tree.
    const steps = [
      () => this.initViewSettings(settings),
      () => this._connectController(settings),
      () => this.onControllerConnected(this.oController, settings),
      () => this.runPreprocessor('controls', this),
      () => this.fireAfterInit(),
    ];
    let progress: SyncPromise<unknown> = SyncPromise.resolve();
    for (const step of steps) {
      // The flag is read before each step, since the view may be destroyed while an earlier one
      // waits. The remaining steps are then skipped and the promise still resolves with the view.
      // The owner is set for each step anew because a later step can run long after the creating
      // call.
      progress = progress.then(
        () => !this._bIsBeingDestroyed && this.fnScopedRunWithOwner<unknown>(step),
      );
    }
    return progress.then(
      () => this,
      (error) => {
        this.destroy();
        throw error;
      },
    );
  }

  /**
   * A given instance supplies its own class name and wins over getControllerName. It stays the
   * property of whoever passed it, so exit does not destroy it. Without any name the view gets no
   * controller.
   */
  _connectController({ controller: given, async }: ViewSettings): unknown {
    const name = given?.getMetadata().getName() ?? this.getControllerName();
    if (!name) {
      return undefined;
    }
    return Controller._provide(name, this.getId(), async, given).then((controller) => {
      if (!this._bIsBeingDestroyed) {
        this.oController = controller;
        this.bControllerIsViewManaged = !given;
        controller.connectToView(this);
      } else if (!given) {
        // The view went away while the controller was loading, so exit had no controller to
        // destroy; one made for this view has to be destroyed here.
        controller.destroy();
      }
    });
  }

  /** Controls that come when the view has gone follow it. */
  _takeControls(
    aggregation: 'content' | 'dependents',
    controls: Element | Element[] | null | undefined,
  ): void {
    // Brings the forms to one list: nothing gives [], a single control c gives [c], and a list
    // stays as it is.
    for (const control of [controls ?? []].flat()) {
      if (this._bIsBeingDestroyed) {
        control.destroy();
      } else {
        this.addAggregation(aggregation, control);
      }
    }
  }

  /**
   * Joins the preprocessors registered for the view type with those given to this view, and runs
   * them on the source. The type "controls" gets the view itself, other types what the subclass
   * passes.
   */
  runPreprocessor<Source>(type: string, source: Source): SyncPromise<Source> {
    const viewType = String(this.getMetadata().getStaticProperty('_sType'));
    const entries = preprocessors.inEffect(viewType, type, this.mPreprocessors.get(type));
    const info = this.oPreprocessorInfo;
    return info
      ? preprocessors.run(entries, source, info)
      : SyncPromise.resolve<unknown>(source).then(() => source);
  }

  /** What the function makes belongs to the owner of the view, however late it runs. */
  fnScopedRunWithOwner<Result>(callback: () => Result): Result {
    return ManagedObject.runWithOwner(callback, this._sOwnerId);
  }

  // life

  override onBeforeRendering(): void {
    // An override has to call this one, as XMLView does, or the beforeRendering event is not
    // fired.
    this.fireBeforeRendering();
  }

  override onAfterRendering(): void {
    this.fireAfterRendering();
  }

  /** The copy builds its content and its controller anew. */
  override clone(idSuffix = this.getMetadata().uid('clone'), _localIds?: string[]): this {
    future.errorThrows(
      'Cloning a View and/or using a View as a binding template is deprecated. Please call the corresponding View factory instead, e.g. XMLView.create()',
    );
    // The controller is left out so that the copy makes its own by name instead of sharing the
    // instance. Building is forced to be synchronous because the copying below needs the new
    // controller and content. A view "main" with the suffix "c1" becomes "main-c1".
    const { controller, containingView: scope, ...settings } = this._creationSettings;
    const copy: this = Reflect.construct(this.constructor, [
      `${this.getId()}-${idSuffix}`,
      { ...settings, containingView: scope && withIdSuffix(scope, idSuffix), async: false },
    ]);
    copyListeners(this, copy);
    return copyState(this, copy);
  }

  /**
   * Listeners of beforeExit still find the controller. The finally block makes sure that it is
   * destroyed even if one of them throws.
   */
  override exit(): void {
    try {
      this.fireBeforeExit();
    } finally {
      if (this.bControllerIsViewManaged) {
        this.oController?.destroy();
        this.oController = undefined;
      }
      this.oPreprocessorInfo = undefined;
    }
  }
}

export default View;

/** The copies of a sub-view share the view around them, but not the ids of their controls. */
function withIdSuffix(scope: IdScope, suffix: string): IdScope {
  // If the scope turns "ok" into "main--ok", the suffix "c1" makes it "main--ok-c1". Everything
  // else is inherited from the scope, which itself stays unchanged.
  const createId = (localId: string) => `${scope.createId(localId)}-${suffix}`;
  return Object.assign(Object.create(scope), { createId });
}

/** All but those that the copy has got from its own controller and its own definition. */
function copyListeners(view: View, copy: View): void {
  // Left out are listeners that the view has on itself, functions the copy already has for that
  // event, and controller hooks. A listener that was the old controller is exchanged for the new
  // one, so handlers do not run on the original.
  for (const [name, records] of Object.entries(view.mEventRegistry)) {
    const own = new Set(copy.mEventRegistry[name]?.map((record) => record.fFunction));
    for (const { oData, fFunction, oListener } of records) {
      if (oListener !== view && !own.has(fFunction) && !Controller._isHook(fFunction)) {
        const isController = oListener && oListener === view.oController;
        copy.attachEvent(name, oData, fFunction, isController ? copy.oController : oListener);
      }
    }
  }
}

/**
 * A bound property gets its binding and not its present value, so that the copy goes on following
 * the model. Models and contexts are handed over before the bindings that use them.
 */
function copyState<Kind extends View>(view: Kind, copy: Kind): Kind {
  copy.applySettings({ models: view.oModels, bindingContexts: view.oBindingContexts });
  for (const name of Object.keys(view.getMetadata().getAllProperties())) {
    if (view.isBound(name)) {
      copy.bindProperty(name, view.mBindingInfos[name]);
    } else if (name in view.mProperties) {
      copy.setProperty(name, view.mProperties[name]);
    }
  }
  for (const info of Object.values(view.mObjectBindingInfos)) {
    copy.bindObject(info);
  }
  return copy.addStyleClass(view.aCustomStyleClasses?.join(' ') ?? '');
}
