import type { LoadCallback } from '../types.ts';
import KernelPlugin from './KernelPlugin.ts';

/** The plug-in "service": "service!name" is the service's instance, "service!*name" all of them. */
export class ServicePlugin extends KernelPlugin {
  getService(name: string): unknown {
    return name.startsWith('*')
      ? this._kernel.getAllInstances(name.slice(1))
      : this._kernel.getInstance(name);
  }

  /** Every bundle sees the same services. */
  getServiceForBundle(_bundle: unknown, name: string): unknown {
    return this.getService(name);
  }

  load(name: string, _parent: unknown, done: LoadCallback): void {
    KernelPlugin.log(this._kernel, `ServicePlugin is loading '${name}'`);
    done(this.getService(name));
  }
}

export default ServicePlugin;
