/** The classes that the root view and the routing of a component need. */
import future from '../../../base/future.ts';
import Log from '../../../base/Log.ts';
import ObjectPath from '../../../base/util/ObjectPath.ts';
import type { ComponentMetadata } from '../ComponentMetadata.ts';
import classLoading from '../classLoading.ts';
import viewClasses from '../mvc/view/viewClasses.ts';
import type { UIComponent } from '../UIComponent.ts';

/**
 * Reads the root view and routing entries of a manifest and names the classes they call for. Those
 * names become module paths, and with an instance each path is resolved on the spot to its class,
 * first through the module loader and then through globals. Routes lead to a router class; targets
 * are considered only where there are no routes.
 */
export interface RoutingClasses {
  viewClass?: unknown;
  routerClass?: unknown;
  targetsClass?: unknown;
  views?: unknown;
}

/** The paths of their modules; with an instance, the classes themselves. */
function collectRoutingClasses(
  metadata: ComponentMetadata,
  instance?: UIComponent,
): RoutingClasses {
  const rootView = metadata._getManifestEntry('/kaw.zt5/rootView');
  // A root view given as plain text counts as an XML view; an object names its own type.
  const viewClass = viewClasses.ofType(typeof rootView === 'string' ? 'XML' : rootView?.type);
  const named = { ...(viewClass && { viewClass }), ...findRouting(metadata, instance) };

  const entries = Object.entries(named).map(([role, value]) => {
    // The static chooser or the instance may answer a class instead of a name, and that needs no
    // resolving.
    if (typeof value !== 'string') {
      return [role, value];
    }
    const path = classLoading.toPath(value);
    return [role, instance ? resolve(path) : path];
  });
  return Object.fromEntries(entries);
}

export default collectRoutingClasses;

function findRouting(metadata: ComponentMetadata, instance?: UIComponent): RoutingClasses {
  const { routes, targets, config } = metadata._getManifestEntry('/kaw.zt5/routing', true) ?? {};
  if (routes) {
    // The first truthy answer wins: the static function, the instance's method, the routing
    // configuration, then the default. Without an instance the second step drops out, so a router
    // named only there doesn't show up among the paths.
    const choose = metadata.getStaticProperty('_fnGetRouterClassName');
    const routerClass =
      (typeof choose === 'function' && choose(metadata.getManifestObject())) ||
      instance?._getRouterClassName?.() ||
      config?.routerClass ||
      'kaw.ui.core.routing.Router';
    return { routerClass };
  }
  const targetsClass = config?.targetsClass || 'kaw.ui.core.routing.Targets';
  // With neither routes nor targets nothing is added, not even the default classes.
  return targets ? { targetsClass, views: 'kaw/ui/core/routing/Views' } : {};
}

function resolve(path: string): unknown {
  // Asked before the load, so that the message below appears just for a class that wasn't there
  // until this call.
  const isAtHand = classLoading.isKnown(path);
  // A failed load becomes undefined instead of an exception, which gives the lookup through
  // globals its turn.
  const value = classLoading
    .load(path, false)
    .catch(() => undefined)
    .unwrap();
  if (!isAtHand) {
    Log.error(
      `The routing related class '${path}' was loaded synchronously as a result of a synchronous Component creation. Resolving a class in this fashion is deprecated. Please use the asynchronous Component.create() factory instead and ensure all non-default routing relevant classes are maintained in the manifest.json.`,
    );
  }
  if (value) {
    return value;
  }

  // The path is taken apart for this: "my/app/Router" is looked up as my, then app, then Router.
  const global = ObjectPath.get(path.split('/'));
  if (global) {
    Log.error(
      `The class '${path}' was accessed via globals. Retrieving routing classes via globals is deprecated and a result of synchronous Component creation, please use the asynchronous kaw.ui.core.Component.create() factory instead.`,
    );
  } else {
    future.errorThrows(`The specified class for router or targets "${path}" is undefined.`);
  }
  return global;
}
