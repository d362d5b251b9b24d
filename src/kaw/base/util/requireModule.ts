/** Loads a module without blocking; fails with the error that the module loader reports. */
function requireModule<Name extends keyof KawModules>(name: Name): Promise<KawModules[Name]>;
function requireModule<T = unknown>(name: string): Promise<T>;
function requireModule(name: string): Promise<unknown> {
  return new Promise((resolve, reject) => {
    kaw.ui.require([name], resolve, reject);
  });
}

export default requireModule;
