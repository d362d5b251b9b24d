import type { ComponentDeclaration, ServiceMetadata } from '../types.ts';

export interface ComponentRecord {
  service: string;
  factory?: ComponentDeclaration['factory'];
  instance?: unknown;
  dependencies: { service: string; cardinality: 'single' | 'multiple' }[];
  exportedMetadata: ServiceMetadata;
  constructing?: boolean;
}

/**
 * The components of the process by the service that they provide. Instances are built when they are
 * first asked for. A component is hidden while its factory runs, so a cycle ends at the service's
 * earlier provider; one whose factory has failed stays hidden.
 */
export class DIKernel {
  private readonly _records = new Map<string, ComponentRecord[]>();

  constructor() {
    this.register({ id: 'kernel', provide: 'kernel', instance: this });
  }

  /** The kernel that all chart engines share. */
  static ofProcess(): DIKernel {
    return (globalThis._zarn_kernel ??= new DIKernel());
  }

  register(component: ComponentDeclaration): void {
    const { id, provide, factory, instance, dependencies, framework, customProperties } = component;
    if (!factory && !instance) {
      throw new Error(
        `component ${id} cannot be registered - valid instance or factory not provided`,
      );
    }

    const records = this._records.get(provide) ?? [];
    records.push({
      service: provide,
      ...(factory ? { factory } : { instance }),
      dependencies: (dependencies ?? []).map((name) =>
        name.startsWith('*')
          ? { service: name.slice(1), cardinality: 'multiple' }
          : { service: name, cardinality: 'single' },
      ),
      exportedMetadata: { id, framework, customProperties },
    });
    this._records.set(provide, records);
  }

  /** The service's latest provider. */
  get(service: string): ComponentRecord | undefined {
    return this._records.get(service)?.findLast((record) => !record.constructing);
  }

  getAll(service: string): ComponentRecord[] {
    return this._records.get(service)?.filter((record) => !record.constructing) ?? [];
  }

  getInstance<T = unknown>(service: string): T | undefined {
    const record = this.get(service);
    return record && this.instanceOf<T>(record);
  }

  getAllInstances<T = unknown>(service: string): T[] {
    return this.getAll(service).map((record) => this.instanceOf<T>(record));
  }

  instanceOf<T = unknown>(record: ComponentRecord): T {
    if (record.instance === undefined) {
      record.constructing = true;
      record.instance = record.factory!(
        ...record.dependencies.map(({ service, cardinality }) =>
          cardinality === 'single' ? this.getInstance(service) : this.getAllInstances(service),
        ),
      );
      delete record.constructing;
    }
    return record.instance as T;
  }
}

export default DIKernel;
