/** Says which extensions a controller gets: those of its component's customizing, and of a provider. */
import future from '../../../base/future.ts';
import { SyncPromise } from '../../base/SyncPromise.ts';
import classLoading from '../classLoading.ts';
import owners from '../component/owners.ts';

/**
 * Both lists are present in each result and are empty when nothing is found, so a reader can loop
 * over them without a check.
 */
export interface ControllerExtensions {
  customizingControllerNames: string[];
  providerControllers: object[];
}

/**
 * The answer is typed as unknown because it comes from a class that is loaded by name; toList
 * checks it before it is handed on.
 */
interface Provider {
  getControllerExtensions(
    controllerName: string,
    componentId: string | undefined,
    async: boolean,
    viewId: string | undefined,
  ): unknown;
}

type Customizing = string | { controllerName?: string; controllerNames?: string[] };

/** By the paths of their modules. */
const providers = new Map<string, Provider>();

/**
 * Holds one provider name for the whole module, so a later registration replaces the earlier one
 * and null turns the provider off.
 */
const ControllerExtensionProvider = {
  _sExtensionProvider: null as string | null,

  /** Takes the dotted name of the provider's class. */
  registerExtensionProvider(name: string | null): void {
    ControllerExtensionProvider._sExtensionProvider = name;
  },

  // Looks up the customizing at once, then loads and asks the provider, and joins both into one
  // result. Without a registered provider the list of provided controllers is empty, but the
  // customized names are still delivered.
  getControllerExtensions(
    controllerName: string,
    componentId: string | undefined,
    globalViewId: string | undefined,
    async = false,
  ): ControllerExtensions | Promise<ControllerExtensions> {
    // Customizing is looked up with the id that the view has inside its component. Where there is
    // no such component, or it answers null for the id, the global id is used as it is.
    const viewId =
      (globalViewId && owners.byId(componentId)?.getLocalId?.(globalViewId)) || globalViewId;
    const customizingControllerNames = findCustomized(controllerName, componentId, viewId);
    const name = ControllerExtensionProvider._sExtensionProvider;

    const provided = name
      ? getProvider(name, async)
          .then((provider) =>
            provider.getControllerExtensions(controllerName, componentId, async, viewId),
          )
          .then((answer) => toList(async ? (answer ?? []) : answer, name))
      : SyncPromise.resolve<object[]>([]);
    const result = provided.then((providerControllers) => ({
      customizingControllerNames,
      providerControllers,
    }));
    return classLoading.deliver(result, async);
  },
};

export default ControllerExtensionProvider;

/** An entry for the controller in that very view goes before one for the controller. */
function findCustomized(controllerName: string, componentId?: string, viewId?: string): string[] {
  const find = (name: string) =>
    owners.getCustomizing<Customizing>(componentId, { type: 'kaw.ui.controllerExtensions', name });
  // The first entry found is taken whole; the two are not merged. For "my.Main" in the view
  // "page", an entry "my.Main#page" hides one for "my.Main".
  const entry = find(`${controllerName}#${viewId}`) ?? find(controllerName) ?? {};
  if (typeof entry === 'string') {
    return [entry];
  }
  // The single name goes before the list: controllerName "a.A" with controllerNames ["b.B"] gives
  // ["a.A", "b.B"].
  return [
    ...(entry.controllerName ? [entry.controllerName] : []),
    ...(entry.controllerNames ?? []),
  ];
}

/**
 * The instance is kept by module path, so a provider is made once and serves all later calls,
 * synchronous or not.
 */
function getProvider(name: string, async: boolean): SyncPromise<Provider> {
  const path = classLoading.toPath(name);
  return classLoading.load<new () => Provider>(path, async).then((ProviderClass) => {
    const provider = providers.get(path) ?? new ProviderClass();
    providers.set(path, provider);
    return provider;
  });
}

/**
 * With async, the caller has already turned a missing answer into an empty list, so null is
 * reported as an error in synchronous mode only. If reporting does not throw, the controller
 * simply gets no provided extensions.
 */
function toList(answer: unknown, providerName: string): object[] {
  if (Array.isArray(answer)) {
    return answer;
  }
  future.errorThrows(
    `Controller Extension Provider: Error in ExtensionProvider.getControllerExtensions: ${providerName} - no valid extensions returned. Return value must be an array of ControllerExtensions.`,
  );
  return [];
}
