/** The namespace of an element names a library or a package, and its tag a class there. */
import future from '../../../base/future.ts';
import ObjectPath from '../../../base/util/ObjectPath.ts';
import { ManagedObject } from '../../base/ManagedObject.ts';
import type { SyncPromise } from '../../base/SyncPromise.ts';
import classLoading from '../classLoading.ts';
import { Lib } from '../Lib.ts';
import type { ControlClass } from './types.ts';

/** A library may declare another namespace than its name, and other tags than the names of its classes. */
interface TaggedLibrary {
  name: string;
  namespace?: string;
  tagNames?: Record<string, string>;
}

/** Nothing where the module has no class. Fails for a class that is none of managed objects. */
function loadControlClass(element: Element, async: boolean): SyncPromise<ControlClass | undefined> {
  const className = toClassName(element);
  return classLoading.load(classLoading.toPath(className), async).then((value) => {
    const found = value ?? findGlobal(className);
    if (found && !classLoading.isSubclass(found, ManagedObject)) {
      throw new Error(`XMLTemplateProcessor: '${className}' is no class of managed objects.`);
    }
    return found as ControlClass | undefined;
  });
}

export default loadControlClass;

function toClassName({ namespaceURI, localName }: Element): string {
  const library = Object.values<TaggedLibrary>(Lib.all()).find(
    ({ name, namespace }) => namespace === namespaceURI || name === namespaceURI,
  );
  const tagNames = library?.tagNames ?? {};
  return `${library?.name ?? namespaceURI}.${Object.hasOwn(tagNames, localName) ? tagNames[localName] : localName}`;
}

function findGlobal(className: string): unknown {
  const found = ObjectPath.get(className);
  const fallback =
    ' The control class was instead retrieved via a deprecated access to the global namespace. This fallback behavior will be removed in the next major version (2.0).';
  future.errorThrows(
    `XMLTemplateProcessor: Control '${className}' did not return a class definition from kaw.ui.define.${found ? fallback : ''}`,
  );
  return found;
}
