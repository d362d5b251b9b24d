/** The behaviour of a view: hooks that follow its life, handlers of its controls, and fragments. */
import future from '../../../base/future.ts';
import Log from '../../../base/Log.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import ObjectPath from '../../../base/util/ObjectPath.ts';
import requireModule from '../../../base/util/requireModule.ts';
import { declareClass } from '../../base/declareClass.ts';
import { type EventHandler, EventProvider } from '../../base/EventProvider.ts';
import { ManagedObject } from '../../base/ManagedObject.ts';
import { SyncPromise } from '../../base/SyncPromise.ts';
import _enforceNoReturnValue from '../../util/_enforceNoReturnValue.ts';
import type { Component } from '../Component.ts';
import classLoading from '../classLoading.ts';
import owners from '../component/owners.ts';
import type { Element } from '../Element.ts';
import type { FragmentContent } from '../fragment/types.ts';
import controllerModules from './controller/controllerModules.ts';
import extensions, { type ExtensionEntry } from './controller/extensions.ts';
import type { View } from './View.ts';

export interface LoadFragmentOptions {
  name: string;
  type?: string;
  /**
   * With `autoPrefixId`, "dlg" becomes `view.createId('dlg')`, and a missing id becomes the id of
   * the view. Without `autoPrefixId` it is passed on as it is, even when undefined.
   */
  id?: string;
  /** By default the content gets the models of the view, and ends with it. */
  addToDependents?: boolean;
  /** By default its ids get the prefix of the view, so that `byId` finds them. */
  autoPrefixId?: boolean;
}

/** The event of the view that each hook follows, in the order of attachment. */
const HOOKS = [
  ['onInit', 'afterInit'],
  ['onExit', 'beforeExit'],
  ['destroyFragments', 'beforeExit'],
  ['onAfterRendering', 'afterRendering'],
  ['onBeforeRendering', 'beforeRendering'],
] as const;

/**
 * Each listener is a fresh wrapper around a hook, so it can't be recognised by comparing it with
 * the method. The set is weak and doesn't keep listeners alive after their view has gone.
 */
const hookListeners = new WeakSet<EventHandler>();

export class Controller extends EventProvider {
  static {
    declareClass(this, 'kaw.ui.core.mvc.Controller', { metadata: { stereotype: 'controller' } });
    // The function is declared further down, but function declarations are hoisted, so it is there
    // when the class is set up.
    kaw.ui.controller = legacyFactory;
  }

  declare oView: View | undefined;
  /** By their locations. */
  declare _kawui_Extensions: Map<string, ExtensionEntry> | undefined;
  /**
   * Keeps a controller that passes through `_provide` twice from being extended twice.
   */
  declare _kawui_isExtended: boolean | undefined;
  /** Fragments that are on their way. */
  declare _aDestroyables: Promise<unknown>[] | undefined;

  onInit?(...args: unknown[]): unknown;
  onExit?(...args: unknown[]): unknown;
  onBeforeRendering?(...args: unknown[]): unknown;
  onAfterRendering?(...args: unknown[]): unknown;

  constructor() {
    super();
    // `declare` creates no field, so a missing list later tells `_getDestroyables` that this
    // constructor was not run.
    this._aDestroyables = [];
  }

  /**
   * The owner is still read during the call itself, because an async function runs synchronously
   * up to its first await.
   */
  static async create({ name }: { name: string }): Promise<Controller> {
    return Controller._provide(name, undefined, true);
  }

  static extendByMember(controller: Controller): void {
    extensions.applyMembers(controller);
  }

  /** Those that the customizing of the owner names, and those of the provider. */
  static applyExtensions(
    controller: Controller,
    name: string,
    ownerId?: string,
    viewId?: string,
    async?: boolean,
  ): Controller | Promise<Controller> {
    const extended = controllerModules
      .findExtensions(name, ownerId, viewId, async)
      .then((found) => {
        // Extensions are applied one by one in the order found, after those that are members of
        // the controller.
        for (const extension of found) {
          extensions.apply(controller, extension);
        }
        return controller;
      });
    return classLoading.deliver(extended, async);
  }

  /** The given controller or a new one, extended for whoever is the owner at the time of the call. */
  static _provide(
    name: string,
    viewId?: string,
    async?: boolean,
    given?: Controller,
  ): SyncPromise<Controller> {
    // Read before anything is loaded, since another owner may be current by the time the callbacks
    // run. `instantiate` gets this one back through `runWithOwner`.
    const ownerId = ManagedObject._sOwnerId;
    const found = given
      ? SyncPromise.resolve(given)
      : controllerModules
          .find(name, viewId, async)
          .then((source) => ManagedObject.runWithOwner(() => instantiate(source, name), ownerId));

    return found.then((controller) => {
      if (controller._kawui_isExtended) {
        return controller;
      }
      // Set before the extensions are looked up, so that a second call finds the mark even while
      // they are still loading.
      controller._kawui_isExtended = true;
      Controller.extendByMember(controller);
      return Controller.applyExtensions(controller, name, ownerId, viewId, async);
    });
  }

  /** Whether `connectToView` has attached the listener. */
  static _isHook(listener: EventHandler): boolean {
    return hookListeners.has(listener);
  }

  /**
   * Undefined until `connectToView` has run. Until then `byId` and `createId` answer undefined
   * too, whereas `loadFragment` throws.
   */
  getView(): View | undefined {
    return this.oView;
  }

  getOwnerComponent<Kind extends Component = Component>(): Kind | undefined {
    return owners.of(this.oView) as Kind | undefined;
  }

  byId<Found extends Element = Element>(localId: string): Found | undefined {
    return this.oView?.byId<Found>(localId);
  }

  createId(localId: string): string | undefined {
    return this.oView?.createId(localId);
  }

  /**
   * Hooks are read from the controller here, once. A method that is replaced on the controller
   * afterwards is not picked up by the listeners, so extensions have to be applied before this
   * call.
   */
  connectToView(view: View): void {
    this.oView = view;
    const component = this.getMetadata().getName();

    for (const [name, event] of HOOKS) {
      const hook: Controller['onInit'] = this[name];
      // The `on...` hooks are optional, but `destroyFragments` exists on the class and needs a
      // condition of its own. When the view doesn't manage its controller, the listener is left
      // out and pending fragments are not cancelled by the exit of the view.
      if (hook && (name !== 'destroyFragments' || view.bControllerIsViewManaged)) {
        const listener = (...args: unknown[]) =>
          _enforceNoReturnValue(hook.apply(this, args), { name, component });
        hookListeners.add(listener);
        view.attachEvent(event, listener, this);
      }
    }
  }

  /**
   * Wrong use throws during the call instead of rejecting, because the method is not async.
   */
  loadFragment(options: LoadFragmentOptions): Promise<FragmentContent> {
    const view = this.oView;
    if (!view) {
      throw new Error("Calling 'loadFragment' without a view attached is not supported!");
    }
    if (!options?.name) {
      throw new Error('oOptions must provide at least a fragment name!');
    }
    const { name, type, addToDependents = true, autoPrefixId = true } = options;
    const prefixed = options.id ? view.createId(options.id) : view.getId();
    const settings = { name, type, id: autoPrefixId ? prefixed : options.id, controller: this };

    const loading: Promise<FragmentContent> = requireModule('kaw/ui/core/Fragment')
      .then((Fragment) => view.fnScopedRunWithOwner(() => Fragment.load(settings)))
      .then((content) => {
        if (addToDependents) {
          view._takeControls('dependents', content);
        }
        return content;
      })
      .finally(() => {
        // Once loaded, a fragment leaves the list, so `destroyFragments` deals with pending ones
        // alone. If that has run meanwhile, the list holds the promises derived from these, the
        // filter matches nothing, and the pending destruction stays listed.
        this._aDestroyables = this._aDestroyables?.filter((other) => other !== loading);
      });
    // The stored promise is the one that `finally` returns, the same that the filter above
    // compares with.
    this._getDestroyables().push(loading);
    return loading;
  }

  /** What is still on its way is destroyed when it comes. */
  destroyFragments(): void {
    const destroy = (content: unknown) => {
      // Content may be one control, a list or nothing; all three become a flat list.
      for (const control of [(content as FragmentContent) ?? []].flat()) {
        control.destroy();
      }
    };
    // a failure reaches whoever has asked for the fragment
    this._aDestroyables = this._getDestroyables().map((loading) => loading.then(destroy, () => {}));
  }

  _getDestroyables(): Promise<unknown>[] {
    if (!this._aDestroyables) {
      future.errorThrows(
        `${this.getMetadata().getName()}: A sub-class of kaw.ui.core.mvc.Controller which overrides the constructor must apply the super constructor as well.`,
        null,
        'kaw.ui.support',
        () => ({ type: 'missingSuperConstructor' }),
      );
      this._aDestroyables = [];
    }
    return this._aDestroyables;
  }

  /** What an extension may override; those of extensions stand under their location and a dot. */
  getPublicMethods(): Record<string, { reloadNeeded: boolean }> {
    // `in` also finds hooks inherited from a base class, and leaves out optional ones that nobody
    // has defined.
    const hooks = extensions.hooks.filter((name) => name in this);
    const names = [...this.getMetadata().getAllPublicMethods(), ...hooks];
    // A name that is both public and a hook appears once, and `reloadNeeded` is true for it
    // because it is looked up among the hooks.
    const methods = new Map(names.map((name) => [name, { reloadNeeded: hooks.includes(name) }]));
    methods.delete('extension');

    for (const { location, extension, reloadNeeded } of this._kawui_Extensions?.values() ?? []) {
      // The extension itself gives way to its members: one at "routing" with a member "open"
      // removes "routing" and adds "routing.open".
      methods.delete(location);
      for (const member of Object.keys(extension.getInterface())) {
        methods.set(`${location}.${member}`, { reloadNeeded });
      }
    }
    return Object.fromEntries(methods);
  }

  override destroy(): void {
    // The locations are cleared while the map still lists them; afterwards the controller no
    // longer refers to its extensions there.
    for (const { location } of this._kawui_Extensions?.values() ?? []) {
      ObjectPath.set(location, null, this);
    }
    this._kawui_Extensions = undefined;
    super.destroy();
  }
}

export default Controller;

function instantiate(source: object | undefined, name: string): Controller {
  if (classLoading.isSubclass(source, Controller)) {
    return new source();
  }
  if (!isPlainObject(source)) {
    throw new Error(`Controller ${name} couldn't be instantiated`);
  }
  // The members are copied onto a new controller, so one definition can serve several. The copy is
  // shallow: objects and arrays inside the definition are shared by all of them.
  return Object.assign(new Controller(), source);
}

/** With a definition it defines a controller; without, it makes one. */
function legacyFactory(
  name: string,
  definition?: object | boolean | null,
  viewId?: string,
  async?: boolean,
) {
  const support = () => ({ type: 'kaw.ui.controller', name });
  if (async) {
    Log.info(
      `Do not use deprecated factory function 'kaw.ui.controller(${name})'. Use 'kaw.ui.core.mvc.Controller.create(...)' instead.`,
      'kaw.ui.controller',
      null,
      support,
    );
  } else {
    Log.warning(
      `Do not use synchronous controller creation for controller '${name}'! Use the new asynchronous factory 'kaw.ui.core.mvc.Controller.create(...)' instead.`,
      'kaw.ui.controller',
      null,
      support,
    );
  }

  // The first check keeps out null, whose type is also "object". A boolean falls through, and a
  // controller is made as if no definition had been given.
  if (definition && typeof definition === 'object') {
    controllerModules.definitions.set(name, definition);
    Log.info('For defining controllers use Controller.extend instead');
    return undefined;
  }
  return classLoading.deliver(Controller._provide(name, viewId, async), async);
}
