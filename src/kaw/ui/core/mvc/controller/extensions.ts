/** Joins extensions to a controller: objects of their own, or records of methods that override. */
import isForbiddenName from '../../../../base/util/isForbiddenName.ts';
import ObjectPath from '../../../../base/util/ObjectPath.ts';
import classLoading from '../../classLoading.ts';
import type { Controller } from '../Controller.ts';
import { ControllerExtension } from '../ControllerExtension.ts';

export interface ExtensionEntry {
  /** The path of the member of the controller that holds the extension. */
  location: string;
  extension: ControllerExtension;
  /** It has hooks, which a view that exists has missed. */
  reloadNeeded: boolean;
}

type Members = Record<string, unknown>;

/** Whether an extension's hook runs before or after the controller's: it ends first, and starts last. */
const LIFECYCLE = new Map<string, 'Before' | 'After'>([
  ['onInit', 'After'],
  ['onExit', 'Before'],
  ['onBeforeRendering', 'Before'],
  ['onAfterRendering', 'After'],
]);

const extensions = {
  hooks: [...LIFECYCLE.keys()],

  /** Without a location, an object stands under "extension" and the name of its class. */
  apply(controller: Controller, extension: object, location?: string): void {
    if (classLoading.isSubclass(extension, ControllerExtension)) {
      register(controller, new extension(), location);
    } else if (extension instanceof ControllerExtension) {
      register(controller, extension, location);
    } else {
      for (const [name, member] of Object.entries(extension)) {
        override(controller, name, member, controller);
      }
    }
  },

  /** Each controller gets objects of its own for the classes among its members. */
  applyMembers(controller: Controller): void {
    const members = membersOf(controller);
    const names: string[] = [];
    for (const name in members) {
      const member = members[name];
      if (classLoading.isSubclass(member, ControllerExtension)) {
        members[name] = new member();
      }
      names.push(name);
    }
    for (const name of names) {
      const member = members[name];
      if (member instanceof ControllerExtension) {
        register(controller, member, name);
      }
    }
  },
};

export default extensions;

function register(controller: Controller, extension: ControllerExtension, given?: string): void {
  const name = extension.getMetadata().getName();
  const location = given ?? `extension.${name}`;
  const hooks = extensions.hooks.filter((hook) => membersOf(extension)[hook]);

  extension.base = controller;
  ObjectPath.set(location, extension, controller);
  controller._kawui_Extensions ??= new Map();
  controller._kawui_Extensions.set(location, {
    location,
    extension,
    reloadNeeded: hooks.length > 0,
  });
  for (const hook of hooks) {
    override(controller, hook, membersOf(extension)[hook], extension);
  }
}

/** Hooks join those of the controller; any other member takes the place of the controller's. */
function override(controller: Controller, name: string, added: unknown, context: object): void {
  const members = membersOf(controller);
  const original = members[name];
  const order = LIFECYCLE.get(name);
  if (!order || typeof added !== 'function') {
    if (!isForbiddenName(name)) {
      members[name] = added;
    }
    return;
  }

  members[name] = (...args: unknown[]) => {
    const before = order === 'Before' ? added.apply(context, args) : undefined;
    const own = typeof original === 'function' ? original.apply(controller, args) : undefined;
    const after = order === 'After' ? added.apply(context, args) : undefined;
    return own ?? before ?? after;
  };
}

function membersOf(object: object): Members {
  return object as Members;
}
