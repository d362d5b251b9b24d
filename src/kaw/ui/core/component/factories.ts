/** The ways in which a component comes into being. */
import assert from '../../../base/assert.ts';
import Log from '../../../base/Log.ts';
import merge from '../../../base/util/merge.ts';
import { ManagedObject } from '../../base/ManagedObject.ts';
import type { Component } from '../Component.ts';
import ComponentHooks from '../ComponentHooks.ts';
import retryable from '../retryable.ts';
import { ComponentLoad } from './ComponentLoad.ts';
import owners from './owners.ts';
import services from './services.ts';
import type { ComponentClass, ComponentConfig, CreationSettings, LoadOptions } from './types.ts';

/** A component that the manifest declares under "/kaw.zt5/componentUsages", and what differs. */
export interface Usage
  extends Pick<ComponentConfig, 'id' | 'async' | 'settings' | 'componentData'> {
  usage: string;
}

const LEGACY = 'kaw.ui.component';

/**
 * Asynchronous creation goes through loadAndMake and synchronous creation through createSync, but
 * both use the same instantiate and start. The legacy entries only choose between these ways.
 */
const factories = {
  /** The component belongs to whoever is the owner at the time of the call. */
  create(given: ComponentConfig): Promise<Component> {
    // The work is passed as a function, so running it builds a new ComponentLoad. The copy leaves
    // the caller's configuration without the changed flag.
    return retryable(() => loadAndMake({ ...given, async: true }));
  },

  /** The class alone, or only its modules. */
  load(config: ComponentConfig, options: LoadOptions): Promise<ComponentClass | true | undefined> {
    return retryable(() => new ComponentLoad({ ...config, async: true }, options).run());
  },

  createSync(config: ComponentConfig): Component {
    const loaded = new ComponentLoad(config, { failOnError: true }).runSync()!;
    const component = instantiate(loaded, config);
    try {
      // The promises that start answers are not awaited here, so services may still be starting
      // when the component is returned.
      start(component, config);
      return component;
    } catch (error) {
      // A component whose start throws is destroyed before the error goes on, because the caller
      // never gets hold of it.
      component.destroy();
      throw error;
    }
  },

  /** The older global factory. A text looks a component up. */
  legacy(config?: string | ComponentConfig): Component | Promise<Component> | undefined {
    // An empty string ends here too, before it could be taken for an id.
    if (!config) {
      throw new Error(`${LEGACY} cannot be called without parameter!`);
    }
    const name = typeof config === 'string' ? config : config.name;
    const report = (level: 'info' | 'warning', text: string) =>
      Log[level](text, LEGACY, null, () => ({ type: LEGACY, name }));

    if (typeof config === 'string') {
      report(
        'warning',
        `Do not use deprecated function '${LEGACY}' (${name}) + for Component instance lookup. Use 'Component.get' instead`,
      );
      return owners.byId(config);
    }
    if (config.async) {
      report(
        'info',
        `Do not use deprecated factory function '${LEGACY}' (${name}). Use 'Component.create' instead`,
      );
      return factories.create(config);
    }
    report(
      'warning',
      `Do not use synchronous component creation (${name})! Use the new asynchronous factory 'Component.create' instead`,
    );
    return factories.createSync(config);
  },

  /** The same for old callers. */
  legacyLoad(config: ComponentConfig, failOnError?: boolean): unknown {
    // The async flag decides what callers get: a promise, or the result itself.
    return config.async
      ? factories.load(config, { failOnError })
      : new ComponentLoad(config, { failOnError }).runSync();
  },

  /** The declaration of the usage with the caller's values over it. */
  configureUsage(owner: Component, given: string | Usage): ComponentConfig {
    const { usage, id, async, settings, componentData }: Partial<Usage> =
      typeof given === 'string' ? { usage: given } : { ...given };
    assert(
      typeof usage === 'string' && usage,
      'vUsage either must be a non-empty string or an object with a non-empty usage id',
    );
    // Only an absent async becomes true; an explicit false is kept.
    const values = Object.entries({ id, async: async ?? true, settings, componentData });
    // Undefined values are removed so that they don't cover what the usage declares. The text "a"
    // leaves just { async: true }, and { usage: "a", id: "x" } leaves { id: "x", async: true }.
    const defined = Object.fromEntries(values.filter(([, value]) => value !== undefined));
    return owner._enhanceWithUsageConfig(String(usage), defined);
  },
};

export default factories;

async function loadAndMake(config: ComponentConfig): Promise<Component> {
  // Read before the first await, since this shared static may name another owner once the load is
  // done. The construction below runs under the remembered one.
  const ownerId = ManagedObject._sOwnerId;
  const load = new ComponentLoad(config, { failOnError: true, createModels: true });
  const loaded = await load.run();
  // Loading was a pause, so the home is entered again before the constructor runs.
  load.enterHome();
  const component = ManagedObject.runWithOwner(
    () => instantiate(loaded as ComponentClass, config),
    ownerId,
  );

  try {
    // The component is handed out only when its services and its content are ready. A rejection of
    // either, like an error thrown by start, destroys it.
    await Promise.all([...start(component, config), component._whenContentCreated()]);
    return component;
  } catch (error) {
    component.destroy();
    throw error;
  }
}

function instantiate(componentClass: ComponentClass, config: ComponentConfig): Component {
  const creation: CreationSettings = {
    _cacheTokens: config.asyncHints?.cacheTokens,
    _activeTerminologies: config.activeTerminologies,
    _componentConfig: config,
    _syncCreation: !config.async,
  };
  const { componentData, id, settings } = config;
  // The order of the spreads matters: componentData from the configuration replaces one in the
  // settings, and the internal entries override both.
  return new componentClass(id, {
    ...settings,
    ...(componentData && { componentData }),
    ...creation,
  });
}

/** Answers the services to wait for. */
function start(component: Component, config: ComponentConfig): Promise<unknown>[] {
  // The hook runs before the services start and gets a merged copy, so entries it sets there don't
  // show up in the configuration used afterwards.
  ComponentHooks.onInstanceCreated.execute(component, merge({}, config));
  return services.start(component, config.async);
}
