/** The services that a manifest declares under "/kaw.zt5/services". */
import Log from '../../../base/Log.ts';
import requireModule from '../../../base/util/requireModule.ts';
import type { Component } from '../Component.ts';
import type { ServiceInstance } from '../service/ServiceFactoryRegistry.ts';

/**
 * The promise is there from the first request on; instance and interface are added only once the
 * service has been made, so both are missing while it is pending and after a failure.
 */
export interface ServiceRecord {
  promise: Promise<object>;
  instance?: ServiceInstance;
  interface?: object;
}

interface ServiceDeclaration {
  factoryName?: string;
  optional?: boolean;
  lazy?: boolean;
  /** With "waitFor", the component is handed out only when the service is there. */
  startup?: 'lazy' | 'eager' | 'waitFor';
  settings?: Record<string, unknown>;
}

const services = {
  /** One promise for each name, failed or not. */
  get(component: Component, name: string): Promise<object> {
    let record = component._mServices.get(name);
    if (!record) {
      // create gives control back at its first await, so the record is in the map before create
      // looks it up to add the instance.
      record = { promise: create(component, name) };
      component._mServices.set(name, record);
    }
    return record.promise;
  },

  /** Starts those that aren't lazy, and answers the ones to wait for. */
  start(component: Component, async: boolean | undefined): Promise<object>[] {
    const declarations = Object.entries<ServiceDeclaration>(
      component._getManifestEntry('/kaw.zt5/services', true) ?? {},
    );
    // Checked before any service is started, so a refused component leaves none running.
    if (!async && declarations.some(([, { startup }]) => startup === 'waitFor')) {
      throw new Error(
        `The specified component "${component.getMetadata().getName()}" cannot be loaded in sync mode since it has some services declared with "startup" set to "waitFor"`,
      );
    }

    const awaited: Promise<object>[] = [];
    for (const [name, { lazy, startup }] of declarations) {
      // "waitFor" wins over lazy. A service with neither field is not started here, only on
      // request.
      if (startup === 'waitFor') {
        awaited.push(component.getService(name));
      } else if (lazy === false || startup === 'eager') {
        // whoever asks for the service later gets its failure
        component.getService(name).catch(() => {});
      }
    }
    return awaited;
  },

  destroy(component: Component): void {
    // A service still being made has no instance yet; create destroys it on arrival, once it sees
    // that the component is being destroyed.
    for (const { instance } of component._mServices.values()) {
      instance?.destroy?.();
    }
    component._mServices.clear();
  },
};

export default services;

async function create(component: Component, name: string): Promise<object> {
  const declaration: ServiceDeclaration | undefined = component._getManifestEntry(
    `/kaw.zt5/services/${name}`,
    true,
  );
  const registry = await requireModule('kaw/ui/core/service/ServiceFactoryRegistry');
  if (!declaration?.factoryName) {
    throw new Error(`Service ${name} not declared!`);
  }

  const factory = registry.get(declaration.factoryName);
  if (!factory) {
    const message = `The ServiceFactory ${declaration.factoryName} for Service ${name} not found in ServiceFactoryRegistry!`;
    // An optional service that has no factory is rejected too; only the log entry is spared.
    if (declaration.optional !== true) {
      Log.error(message);
    }
    throw new Error(message);
  }

  const instance = await factory.createInstance({
    scopeObject: component,
    scopeType: 'component',
    settings: declaration.settings ?? {},
  });
  // The component may have gone during the awaits. This has to come before the record is used,
  // since destroy empties the map.
  if (component._bIsBeingDestroyed) {
    instance.destroy?.();
    throw new Error(`Service ${name} could not be loaded as its Component was destroyed.`);
  }
  const offered = instance.getInterface?.() ?? instance;
  Object.assign(component._mServices.get(name)!, { instance, interface: offered });
  return offered;
}
