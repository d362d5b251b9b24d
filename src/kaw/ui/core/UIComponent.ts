/**
 * A component with a user interface: one root control, by default the root view of its manifest, and
 * a router or targets. A `ComponentContainer` gives it a place among other controls.
 */
import future from '../../base/future.ts';
import Log from '../../base/Log.ts';
import isPlainObject from '../../base/util/isPlainObject.ts';
import { BaseObject } from '../base/BaseObject.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Settings } from '../base/ManagedObject.ts';
import { SyncPromise } from '../base/SyncPromise.ts';
import { Component } from './Component.ts';
import type { ComponentContainer } from './ComponentContainer.ts';
import ComponentHooks from './ComponentHooks.ts';
import type { Control } from './Control.ts';
import classLoading from './classLoading.ts';
import collectRoutingClasses, { type RoutingClasses } from './component/collectRoutingClasses.ts';
import { Element } from './Element.ts';
import localIds from './localIds.ts';
import { View } from './mvc/View.ts';
import type { ViewSettings } from './mvc/view/types.ts';
import type { RendererInterface } from './rendering/RendererInterface.ts';
import type { HashChanger } from './routing/HashChanger.ts';
import type { Router } from './routing/Router.ts';
import type { Targets } from './routing/Targets.ts';
import type { UIArea } from './UIArea.ts';

/**
 * Null and undefined both stand for a component without a root control; createContent gives
 * undefined when the manifest names no root view.
 */
type Content = Control | null | undefined;

export class UIComponent extends Component {
  static {
    declareClass(this, 'kaw.ui.core.UIComponent', {
      metadata: {
        abstract: true,
        library: 'kaw.ui.core',
        rootView: null,
        routing: {},
        aggregations: {
          rootControl: { type: 'kaw.ui.core.Control', multiple: false, visibility: 'hidden' },
        },
        designtime: 'kaw/ui/core/designtime/UIComponent.designtime',
      },
    });
  }

  /**
   * Waits here from _create until _createRouting passes it to the router as the last argument. The
   * fields are only declared and so emit no code; a real field could be reset after a base
   * constructor had filled it.
   */
  declare _oRouterHashChanger: HashChanger | undefined;
  declare _bRoutingPropagateTitle: boolean | undefined;
  /**
   * Stays undefined until init has run, which is how rootControlLoaded notices that an override
   * left out the super call.
   */
  declare pRootControlLoaded: Promise<Content> | undefined;
  declare _oRouter: Router | undefined;
  declare _oTargets: Targets | undefined;
  /** Set by the container that shows the component. */
  declare oContainer: ComponentContainer | undefined;

  /** For a subclass that chooses the class of its router: that, or its name. */
  _getRouterClassName?(): unknown;

  /**
   * ComponentLoad calls this on the class, before there is an instance, to load the modules;
   * _createRouting passes the instance to get the classes to construct.
   */
  static collectRoutingClasses(instance?: UIComponent): RoutingClasses {
    return collectRoutingClasses((instance ?? this).getMetadata(), instance);
  }

  /**
   * The two private settings are taken out so that the base class doesn't see them, and stored
   * first so that they are in place for whatever super._create sets off.
   */
  override _create(id: string | null | undefined, given?: Settings | null, scope?: object): void {
    const { _routerHashChanger, _propagateTitle, ...settings } = given ?? {};
    this._oRouterHashChanger = _routerHashChanger;
    this._bRoutingPropagateTitle = _propagateTitle;
    try {
      super._create(id, settings, scope);
    } catch (error) {
      // The caller gets no instance it could destroy after a failure, so the routing objects and
      // the owned elements made so far are removed here.
      this._destroyCreatedInstances();
      this._destroyOwnedElements();
      throw error;
    }
  }

  /** Overrides have to call this. Controllers find the router there when they start. */
  override init(): void {
    this._createRouting();
    // A control answered directly is in the aggregation when init returns; a promised one arrives
    // later. What createContent makes belongs to this component because it runs as the owner.
    const created = SyncPromise.resolve(this.runAsOwner(() => this.createContent())).then((root) =>
      this._takeRootControl(root),
    );
    // An error that is already known is thrown by unwrap and leaves init as an exception; a
    // creation still under way is followed as a promise.
    this.pRootControlLoaded = Promise.resolve(created.unwrap());
    // This only logs on a side branch: whoever waits for pRootControlLoaded still gets the
    // rejection.
    this.pRootControlLoaded.catch((error) =>
      Log.error(`The root control of ${this} could not be created`, error),
    );
    ComponentHooks.onUIComponentInstanceInitialized.execute(this);
  }

  /** The root view of the manifest. A subclass may answer any control, or a promise of one. */
  createContent(): Content | Promise<Content> {
    const declared = this._getManifestEntry('/kaw.zt5/rootView', true);
    if (declared === undefined || declared === null) {
      return undefined;
    }
    if (typeof declared !== 'string' && !isPlainObject(declared)) {
      throw new Error(
        `Configuration option 'rootView' of component '${this.getMetadata().getName()}' is invalid! 'rootView' must be type of string or object!`,
      );
    }

    // The copy keeps the changes below out of the manifest's own object. The string "my.app.Main"
    // becomes { viewName: "my.app.Main" }.
    const settings: ViewSettings =
      typeof declared === 'string' ? { viewName: declared } : { ...declared };
    if (!settings.type && !View._getModuleName(settings)) {
      settings.type = 'XML';
    }
    settings.id &&= this.createId(settings.id);
    // Comes after the default type is set, so that async settings without a type are covered too.
    // It replaces a processing mode given in the manifest.
    if (settings.async && settings.type === 'XML') {
      settings.processingMode = 'Sequential';
    }
    // The marker interface of the component decides between a promise and a view at once, not the
    // `async` of the settings.
    return this._createsContentLater() ? View.create(settings) : View._create(settings);
  }

  /**
   * Still empty while an asynchronous creation is under way; rootControlLoaded waits for it.
   */
  getRootControl(): Control | null {
    return this.getAggregation('rootControl');
  }

  rootControlLoaded(): Promise<Content> {
    if (!this.pRootControlLoaded) {
      future.errorThrows(
        `Mandatory init() not called for UIComponent: '${this._getComponentName()}'. A sub-class of kaw.ui.core.UIComponent which overrides the init() function must apply the super init() function as well.`,
        null,
        'kaw.ui.support',
        () => ({ type: 'missingInitInUIComponent' }),
      );
    }
    // Reached without a promise only if the report above didn't throw; then the answer is the root
    // control of this moment.
    return this.pRootControlLoaded ?? Promise.resolve(this.getRootControl());
  }

  override getRouter(): Router | undefined {
    return this._oRouter;
  }

  /**
   * False only where an override of getRouter answers something other than the router made here.
   * With no router at all both sides are undefined, and the answer is true.
   */
  hasNativeRouter(): boolean {
    return this.getRouter() === this._oRouter;
  }

  /**
   * Targets of the component's own win; otherwise those of its router count, if it has one.
   */
  getTargets(): Targets | undefined {
    return this._oTargets ?? this._oRouter?.getTargets();
  }

  createId(localId: string): string {
    return localIds.toGlobal(`${this.getId()}---`, localId);
  }

  override getLocalId(id: string): string | null {
    return localIds.toLocal(`${this.getId()}---`, id);
  }

  byId<Found extends Element = Element>(localId: string): Found | undefined {
    return Element.getElementById<Found>(this.createId(localId));
  }

  // its place among controls

  render(rm?: RendererInterface): void {
    rm?.renderControl(this.getRootControl());
  }

  getUIArea(): UIArea | null {
    return this.oContainer?.getUIArea() ?? null;
  }

  override getEventingParent(): UIArea | null {
    return this.getUIArea();
  }

  /**
   * The container has to render again in the component's place; without a container nothing
   * happens.
   */
  override invalidate(): void {
    this.oContainer?.invalidate();
  }

  onBeforeRendering(): void {}

  onAfterRendering(): void {}

  override destroy(suppressInvalidate?: boolean | string): Promise<void> | undefined {
    // Skipped when destruction is already under way. The hook goes first, so that its listeners
    // still find the router and the targets.
    if (!this._bIsBeingDestroyed) {
      ComponentHooks.onUIComponentInstanceDestroy.execute(this);
      this._destroyCreatedInstances();
      this.oContainer?.setComponent(null);
    }
    return super.destroy(suppressInvalidate);
  }

  override _whenContentCreated(): Promise<unknown> | undefined {
    return this._createsContentLater() ? this.pRootControlLoaded : undefined;
  }

  _createsContentLater(): boolean {
    return this.isA('kaw.ui.core.IAsyncContentCreation');
  }

  /** Answers the control once it is complete. */
  _takeRootControl(root: Content): Content | Promise<Content> {
    // A promised control can arrive after destruction has begun. Nothing would own it then, so it
    // is destroyed instead of being kept.
    if (this._bIsBeingDestroyed) {
      root?.destroy();
      return undefined;
    }
    this.setAggregation('rootControl', root);
    // The view is in the aggregation already, but the promise waits until its content has loaded
    // too.
    return root instanceof View && root.oAsyncState ? root.loaded() : root;
  }

  _createRouting(): void {
    const { routes, targets, config } = this._getManifestEntry('/kaw.zt5/routing', true) ?? {};
    const { routerClass, targetsClass, views } = UIComponent.collectRoutingClasses(this);
    // Anything that is no subclass of BaseObject, undefined included, gives undefined, so a
    // component without routing gets neither router nor targets.
    const construct = <Made>(found: unknown, ...args: unknown[]): Made | undefined =>
      classLoading.isSubclass(found, BaseObject) ? Reflect.construct(found, args) : undefined;

    // A false from the constructor settings beats a true in the manifest, since only null and
    // undefined fall through to it.
    const defaults = {
      ...config,
      propagateTitle: this._bRoutingPropagateTitle ?? config?.propagateTitle,
    };
    this._oRouter = construct(
      routerClass,
      routes,
      defaults,
      this,
      targets,
      this._oRouterHashChanger,
    );
    this._oTargets = construct(targetsClass, { targets, config, views: construct(views, this) });
  }

  /**
   * Serves both a failed creation and destroy. Clearing the fields makes a second call do nothing.
   */
  _destroyCreatedInstances(): void {
    this._oRouter?.destroy();
    this._oTargets?.destroy();
    this._oRouter = undefined;
    this._oTargets = undefined;
  }
}

export default UIComponent;
