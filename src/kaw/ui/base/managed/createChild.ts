import Log from '../../../base/Log.ts';
import ObjectPath from '../../../base/util/ObjectPath.ts';
import { BaseObject } from '../BaseObject.ts';
import type { AggregationInfo } from '../metadata/AggregationInfo.ts';

/**
 * Makes a child from a plain settings object. Its class is the member `Type` of the settings, else
 * what the aggregation declares. Anything but a settings object is answered as it is.
 */
// biome-ignore lint/suspicious/noExplicitAny: a child, a plain value or settings for a child
function createChild(value: any, aggregation?: AggregationInfo, scope?: object): unknown {
  if (
    !value ||
    typeof value !== 'object' ||
    value instanceof BaseObject ||
    value instanceof String
  ) {
    return value;
  }

  const type =
    value.Type ??
    aggregation?.defaultClass ??
    (aggregation && findDeclaredClass(aggregation.type)) ??
    aggregation?.type;
  const ChildClass = typeof type === 'string' ? findGlobalClass(type) : type;
  if (typeof ChildClass === 'function') {
    return new ChildClass(value, scope);
  }

  const message = `Don't know how to create a ManagedObject from ${value} (${typeof value})`;
  Log.fatal(message);
  throw new Error(message);
}
export default createChild;

/** The class that an aggregation names, if it is at hand and can have objects of its own. */
function findDeclaredClass(name: string): unknown {
  const path = name.replaceAll('.', '/');
  if (!kaw.ui.loader._.getModuleState(`${path}.js`)) {
    return undefined;
  }
  const found = kaw.ui.requireSync<typeof BaseObject | undefined>(path);
  return found?.getMetadata?.().isAbstract() ? undefined : found;
}

/** The name may stand in data, so it reaches nothing but classes of ours: no other global function. */
function findGlobalClass(name: string): unknown {
  const found = ObjectPath.get(name) as { prototype?: unknown } | undefined;
  if (!(found?.prototype instanceof BaseObject)) {
    return undefined;
  }
  Log.error(
    `Defining the object type ('${name}') via its string name is deprecated, since it leads to accesses to the global namespace. ` +
      "Require the module of the class beforehand and give the class as 'Type', or define a 'defaultClass' for the aggregation.",
  );
  return found;
}
