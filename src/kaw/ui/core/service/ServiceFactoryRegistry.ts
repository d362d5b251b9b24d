/** The factories of services, by the names that manifests give as `factoryName`. */

/** Whom a service is made for, and with what settings of the manifest. */
export interface ServiceContext {
  scopeObject: object;
  scopeType: string;
  settings: Record<string, unknown>;
}

export interface ServiceInstance {
  /** What users get of the service; without it, the instance itself. */
  getInterface?(): object;
  destroy?(): void;
}

export interface ServiceFactory {
  createInstance(context: ServiceContext): ServiceInstance | Promise<ServiceInstance>;
}

const factories = new Map<string, ServiceFactory>();

const ServiceFactoryRegistry = {
  register(name: string, factory: ServiceFactory): void {
    factories.set(name, factory);
  },

  unregister(name: string): void {
    factories.delete(name);
  },

  get(name: string): ServiceFactory | undefined {
    return factories.get(name);
  },
};

export default ServiceFactoryRegistry;
