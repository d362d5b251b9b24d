import type DIKernel from '../kernel/DIKernel.ts';

/** A loader plug-in that answers from the kernel. */
export class KernelPlugin {
  protected readonly _kernel: DIKernel;

  constructor(kernel: DIKernel) {
    this._kernel = kernel;
  }

  /** What a build tool gets, which has no kernel. */
  static load(_name: string, _parent: unknown, done: (value: object) => void): void {
    done({});
  }

  /** Writes to the service "core.logger", where there is one. */
  static log(kernel: DIKernel, text: string): void {
    kernel.getInstance<(text: string) => void>('core.logger')?.(text);
  }
}

export default KernelPlugin;
