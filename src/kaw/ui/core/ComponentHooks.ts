/** The points at which others join the making of components. */
import type { Model } from '../model/Model.ts';
import type { Component } from './Component.ts';
import type { ComponentConfig } from './component/types.ts';
import type { Json, Manifest } from './Manifest.ts';
import type { UIComponent } from './UIComponent.ts';

export interface ModelCreation {
  factoryConfig: ComponentConfig | undefined;
  manifest: Manifest | undefined;
  model: Model;
  modelId: string;
  owner?: { id: string; config: ComponentConfig | undefined };
}

type Callback<Args extends unknown[], Result> = (...args: Args) => Result;

abstract class Hook<Args extends unknown[], Result> {
  protected callbacks: Callback<Args, Result>[] = [];

  /**
   * The check at run time makes a wrong argument fail here instead of later, when the hook is
   * executed.
   */
  register(callback: Callback<Args, Result>): void {
    if (typeof callback !== 'function') {
      throw new Error('Registered callback must be a function.');
    }
    this.add(callback);
  }

  isRegistered(): boolean {
    return this.callbacks.length > 0;
  }

  /**
   * Drops every callback at once, after which a single hook accepts a new one.
   */
  deregister(): void {
    this.callbacks = [];
  }

  protected add(callback: Callback<Args, Result>): void {
    this.callbacks.push(callback);
  }
}

class SingleHook<Args extends unknown[], Result = void> extends Hook<Args, Result> {
  /**
   * Without a callback the answer is undefined, which looks the same as a callback that returns
   * nothing.
   */
  execute(...args: Args): Result | undefined {
    return this.callbacks[0]?.(...args);
  }

  /**
   * A second registration throws and leaves the first callback in place; deregister() has to come
   * before a replacement.
   */
  protected override add(callback: Callback<Args, Result>): void {
    if (this.isRegistered()) {
      throw new Error(
        "Callback is already registered. The hooks are restricted to the 'kaw.ui.fl' library only.",
      );
    }
    super.add(callback);
  }
}

class MultipleHook<Args extends unknown[]> extends Hook<Args, unknown> {
  /**
   * Callbacks run in the order of their registration, and the answers come back in that order, or
   * as an empty array if there are none. One that throws keeps the later ones from running.
   */
  execute(...args: Args): unknown[] {
    return this.callbacks.map((callback) => callback(...args));
  }
}

/**
 * The hooks are created once with the module, so a callback stays in force until deregister() is
 * called on its hook.
 */
const ComponentHooks = {
  /** For each OData model that a manifest declares. */
  onModelCreated: new SingleHook<[ModelCreation]>(),
  onInstanceCreated: new MultipleHook<[Component, ComponentConfig]>(),
  /** What it answers counts as the loaded manifest. */
  onPreprocessManifest: new SingleHook<[Json, ComponentConfig], Json | Promise<Json>>(),
  /** Loading waits for what it answers. */
  onComponentLoaded: new SingleHook<[ComponentConfig, Manifest | undefined], unknown>(),
  onUIComponentInstanceInitialized: new SingleHook<[UIComponent]>(),
  onUIComponentInstanceDestroy: new SingleHook<[UIComponent]>(),
};

export default ComponentHooks;
