/**
 * Shows a component among other controls: one that it is given, or one that it makes from a manifest
 * and destroys with itself.
 */
import Log from '../../base/Log.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import type { Settings } from '../base/ManagedObject.ts';
import { SyncPromise } from '../base/SyncPromise.ts';
import { Component } from './Component.ts';
import ComponentContainerRenderer from './ComponentContainerRenderer.ts';
import { Control } from './Control.ts';
import { UIComponent } from './UIComponent.ts';

export class ComponentContainer extends Control {
  static {
    declareClass(this, 'kaw.ui.core.ComponentContainer', {
      metadata: {
        library: 'kaw.ui.core',
        properties: {
          /** The manifest of the component to make, or its URL. */
          manifest: { type: 'any', defaultValue: null },
          async: { type: 'boolean', defaultValue: false },
          /** For the constructor of the component. */
          settings: { type: 'object', defaultValue: null },
          /** Whether the component sees the models and contexts of the container. */
          propagateModel: { type: 'boolean', defaultValue: false },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
        },
        associations: { component: { type: 'kaw.ui.core.Component' } },
        events: {
          componentCreated: { parameters: { component: { type: 'kaw.ui.core.Component' } } },
          /** The failure is logged, unless a listener prevents that. */
          componentFailed: { allowPreventDefault: true, parameters: { reason: { type: 'any' } } },
        },
      },
      renderer: ComponentContainerRenderer,
    });
  }

  /** The container tries once. */
  declare _creation: SyncPromise<unknown> | undefined;
  declare _ownComponent: Component | undefined;

  constructor(...args: Arguments<ComponentContainer>) {
    super(...args);
  }

  /** Doesn't wait for a rendering, which a card that is only resolved never has. */
  override applySettings(settings: Settings | null | undefined, scope?: object): this {
    super.applySettings(settings, scope);
    this._createComponent();
    return this;
  }

  override exit(): void {
    this.setComponent(null);
    this._ownComponent?.destroy();
  }

  getComponentInstance(): Component | undefined {
    return Component.getComponentById(this.getComponent());
  }

  setComponent(component: Component | string | null | undefined): this {
    const former = this._getShownComponent();
    if (former?.oContainer === this) {
      former.oContainer = undefined;
    }
    this.setAssociation('component', component ?? null);

    const shown = this._getShownComponent();
    if (shown) {
      shown.oContainer = this;
      // says so where the component has forgotten to make its content
      shown.rootControlLoaded();
    }
    this.propagateProperties(true);
    return this;
  }

  override propagateProperties(what?: string | boolean): void {
    super.propagateProperties(what);
    const component = this.getPropagateModel() && this.getComponentInstance();
    if (component) {
      this._propagateProperties(what, component);
    }
  }

  override onBeforeRendering(): void {
    this._createComponent();
    this._getShownComponent()?.onBeforeRendering();
  }

  override onAfterRendering(): void {
    this._getShownComponent()?.onAfterRendering();
  }

  _getShownComponent(): UIComponent | undefined {
    const component = this.getComponentInstance();
    return component instanceof UIComponent ? component : undefined;
  }

  _createComponent(): void {
    const manifest = this.getManifest();
    if (!manifest || this._creation || this.getComponent()) {
      return;
    }
    const config = { manifest, async: this.getAsync(), settings: this.getSettings() ?? undefined };
    this._creation = SyncPromise.resolve()
      .then(() => Component._createComponent(config, Component.getOwnerComponentFor(this)))
      .then(
        (component) => this._takeComponent(component),
        (reason) => this._reportFailure(reason),
      );
  }

  _takeComponent(component: Component): void {
    if (this._bIsBeingDestroyed) {
      component.destroy();
      return;
    }
    this._ownComponent = component;
    this.setComponent(component).fireComponentCreated({ component });
  }

  _reportFailure(reason: unknown): void {
    if (!this._bIsBeingDestroyed && this.fireComponentFailed({ reason })) {
      Log.error(`The component of ${this} could not be created`, reason);
    }
  }
}

export default ComponentContainer;
