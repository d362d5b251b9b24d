import type { LoadCallback, ServiceMetadata } from '../types.ts';
import KernelPlugin from './KernelPlugin.ts';

/** The plug-in "serviceMetadata": what the kernel tells of a service's latest provider, or of all. */
export class ServiceMetadataPlugin extends KernelPlugin {
  getServiceMetadata(name: string): ServiceMetadata | ServiceMetadata[] | undefined {
    return name.startsWith('*')
      ? this._kernel.getAll(name.slice(1)).map((record) => record.exportedMetadata)
      : this._kernel.get(name)?.exportedMetadata;
  }

  load(name: string, _parent: unknown, done: LoadCallback): void {
    KernelPlugin.log(this._kernel, `ServiceMetadataPlugin is loading '${name}'`);
    done(this.getServiceMetadata(name));
  }
}

export default ServiceMetadataPlugin;
