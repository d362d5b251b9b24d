/** Loads a module without blocking; fails with the error that the module loader reports. */
function requireModule<T = any>(name: string): Promise<T> {
  return new Promise((resolve, reject) => {
    kaw.ui.require([name], resolve, reject);
  });
}

export default requireModule;
