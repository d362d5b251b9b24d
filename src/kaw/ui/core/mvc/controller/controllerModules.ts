/** Finds controllers and their extensions by name: "my.app.Main" is the module "my/app/Main.controller". */
import future from '../../../../base/future.ts';
import Log from '../../../../base/Log.ts';
import ObjectPath from '../../../../base/util/ObjectPath.ts';
import { BaseObject } from '../../../base/BaseObject.ts';
import { SyncPromise } from '../../../base/SyncPromise.ts';
import classLoading from '../../classLoading.ts';
import ControllerExtensionProvider from '../ControllerExtensionProvider.ts';

/** Controllers of old are records of methods, defined by the global factory. */
const definitions = new Map<string, object>();

/**
 * Turns a dotted name into a module path and settles on a controller or its extensions, with three
 * sources behind each name: a module already loaded, the shared map of older definitions, and a
 * global class. The lookup of extensions asks the provider for names first, then loads each one
 * through a helper that comes back to the lookup of a single controller.
 */
const controllerModules = {
  definitions,

  /** The class, or the older definition. */
  find(name: string, viewId: string | undefined, async?: boolean): SyncPromise<object | undefined> {
    if (!name) {
      throw new Error("Controller name ('sName' parameter) is required");
    }
    // Tries the sources in a fixed order, and a null or undefined value passes on to the next. It
    // is used twice, before and after loading, because running a module can add an older
    // definition without giving a value of its own.
    const orFallback = (value: object | undefined) =>
      value ?? definitions.get(name) ?? findGlobal(name);
    const found = orFallback(kaw.ui.require<object>(pathOf(name)));
    // This error, like the one for an empty name, is thrown straight from the call and not
    // delivered through the promise.
    if (isClassOf(found, 'kaw.ui.core.mvc.View')) {
      throw new Error(
        `The controller '${name}' define for the View with ID '${viewId}' is not a valid Controller, but rather a View. ` +
          'This happens when the View and Controller classes have the same fully qualified class name. Please make sure that the class names in' +
          'Controller.extend("...") and the View.extend("...")' +
          " call differ. If you migrated a 'JSView' to a 'Typed View' please refer to the documentation section under 'Typed View'",
      );
    }
    return found
      ? SyncPromise.resolve(found)
      : classLoading.load<object | undefined>(pathOf(name), async).then(orFallback);
  },

  /** Those of the customizing in its order, then those of the provider. What fails is left out. */
  findExtensions(
    name: string,
    ownerId: string | undefined,
    viewId: string | undefined,
    async?: boolean,
  ): SyncPromise<object[]> {
    const named = ControllerExtensionProvider.getControllerExtensions(name, ownerId, viewId, async);
    // The two loaders differ in what they accept: the asynchronous one also takes the value of the
    // module, the synchronous one does not.
    const load = async ? loadExtension : loadExtensionSync;

    // The error handler is the second argument of the same `then`, so it hears only of a failing
    // provider and not of a failure while the named extensions load.
    return SyncPromise.resolve(named).then(
      ({ customizingControllerNames, providerControllers }) =>
        SyncPromise.all(customizingControllerNames.map((each) => load(each, viewId))).then(
          (loaded) => [...loaded.filter((extension) => !!extension), ...providerControllers],
        ),
      (error) => {
        future.errorThrows(
          `Controller Extension Provider: Error '${error}' thrown in ${ControllerExtensionProvider._sExtensionProvider}.`,
          { suffix: 'Extension provider is ignored.' },
        );
        // An empty list lets the caller carry on as if there were no extensions.
        return [];
      },
    );
  },
};

export default controllerModules;

function loadExtension(name: string, viewId: string | undefined): SyncPromise<object | undefined> {
  return controllerModules.find(name, viewId, true).then(
    (loaded) => {
      // The older definition wins over the value of the module here, the reverse of the order in
      // `find`. A module that both returns something and defines the name is therefore represented
      // by its definition.
      const extension = definitions.get(name) ?? loaded;
      if (!isClassOf(extension, 'kaw.ui.core.mvc.Controller')) {
        return extension;
      }
      future.fatalThrows(
        `Attempt to load Extension Controller ${name} was not successful. Controller extension should be a plain object.`,
        null,
        null,
        () => ({ type: 'ControllerExtension', name }),
      );
      // Turns the class into a plain record from the prototype's own enumerable members, so
      // inherited ones are not copied. Without the filter, `constructor` could end up among the
      // methods of the extension.
      return Object.fromEntries(
        Object.entries(extension.prototype).filter(([key]) => key !== 'constructor'),
      );
    },
    (cause) => void future.errorThrows(notLoaded(name), { cause }),
  );
}

/** Only an older definition counts here, not the value of the module. */
function loadExtensionSync(
  name: string,
  viewId: string | undefined,
): SyncPromise<object | undefined> {
  if (!definitions.has(name)) {
    // Called for its side effect: loading may fill `definitions`, which is why the map is asked
    // again afterwards.
    controllerModules.find(name, viewId).caught();
  }
  if (!definitions.has(name)) {
    Log.error(notLoaded(name), null, null, () => ({ type: 'ControllerExtension', name }));
  }
  // A name that is still missing resolves to undefined, which `findExtensions` filters out.
  return SyncPromise.resolve(definitions.get(name));
}

function notLoaded(name: string): string {
  return `Attempt to load Extension Controller ${name} was not successful - is the Controller correctly defined in its file?`;
}

function pathOf(name: string): string {
  return `${classLoading.toPath(name)}.controller`;
}

/** The name stands in a view or a manifest, so it reaches no global but a class of ours. */
function findGlobal(name: string): object | undefined {
  const found = ObjectPath.get(name);
  return classLoading.isSubclass(found, BaseObject) ? found : undefined;
}

function isClassOf(value: unknown, className: string): value is typeof BaseObject {
  // The subclass test must come first, since it keeps `getMetadata` from being called on undefined
  // or on a plain record.
  return classLoading.isSubclass(value, BaseObject) && value.getMetadata().isA(className);
}
