/**
 * Finds functions, classes and values by the dotted names that binding texts use for them: among the
 * names that the caller passes, and in loaded modules of applications. The texts come from outside, so
 * global names mean nothing here, nor do the modules of this system: they send requests and run script.
 */
import textMethods from './textMethods.ts';

export interface Resolved {
  // biome-ignore lint/suspicious/noExplicitAny: names lead anywhere
  value: any;
  /** The object that has the value as a member. */
  holder?: unknown;
}

export interface NameScope {
  /** Names that begin with a dot are members of this object; others may be. */
  context?: unknown;
  /** Further names, which go before the members of the context. */
  locals?: Record<string | symbol, unknown>;
  /** Functions of the context run on the bound object instead of the context. */
  staticContext?: boolean;
  /** The members of the context go before the other names. */
  preferContext?: boolean;
}

/** The methods of lists that change their receiver. */
const WRITERS = new Set<unknown>(
  (
    ['copyWithin', 'fill', 'pop', 'push', 'reverse', 'shift', 'sort', 'splice', 'unshift'] as const
  ).map((name) => Array.prototype[name]),
);

/** No module lies deeper, so a long name costs no more look-ups than this. */
const MAX_MODULE_DEPTH = 16;

export class NameResolver {
  /** As a member of the locals, for texts that may come from a server: they find nothing in modules but types. */
  static readonly WITHOUT_MODULES = Symbol('without modules');

  readonly _scope: NameScope;

  constructor(scope: NameScope) {
    this._scope = scope;
  }

  /** Names that lead out of the data, to what all objects or functions share. */
  static isRefused(name: string): boolean {
    return /^(constructor|prototype|__.*__)$/.test(name);
  }

  /** The member of an object. What all functions inherit is nobody's member. */
  // biome-ignore lint/suspicious/noExplicitAny: names lead anywhere
  static readMember(owner: any, name: unknown): unknown {
    // an object may give another text each time it is asked for its name
    const key = String(name);
    if (NameResolver.isRefused(key)) {
      throw new TypeError(`The member "${key}" is not accessible`);
    }
    return typeof owner === 'function' && isShared(owner, key) ? undefined : owner[key];
  }

  /**
   * A member as a text may have it. A method is tied to its holder, or `forEach(method, other)` would
   * run it on any object, and one that changes a list or a date is tied to a copy. Those of texts that
   * could hold the thread have a bound.
   */
  static bind(member: unknown, holder: unknown): unknown {
    if (typeof member !== 'function' || holder === undefined) {
      return member;
    }
    if (isDateSetter(member, holder)) {
      return member.bind(copyOfDate(holder));
    }
    const ofText = typeof holder === 'string' ? textMethods.find(member, holder) : undefined;
    return ofText ?? member.bind(WRITERS.has(member) ? Array.prototype.slice.call(holder) : holder);
  }

  resolve(name: string): Resolved | undefined {
    const parts = name.split('.');
    if (parts.some(NameResolver.isRefused)) {
      return undefined;
    }

    const { context, locals, preferContext } = this._scope;
    if (parts[0] === '') {
      const found = lookUp(context, parts.slice(1));
      return found && { value: found.value, holder: context };
    }
    const [first, second] = preferContext ? [context, locals] : [locals, context];
    const found = lookUp(first, parts) ?? lookUp(second, parts);
    return found || locals?.[NameResolver.WITHOUT_MODULES] ? found : lookUpInModules(parts);
  }

  /**
   * The function of that name, bound to the object that holds it. The form "name.bind(other)" binds
   * it to the other object.
   */
  resolveFunction(name: string): ((...args: unknown[]) => unknown) | undefined {
    const [, functionName, receiverName] = /^([\w$.]+)\.bind\(([\w$.]+)\)$/.exec(name) ?? [];
    const { value, holder } = this.resolve(functionName ?? name) ?? {};
    if (typeof value !== 'function' || WRITERS.has(value) || isDateSetter(value, holder)) {
      return undefined;
    }
    if (functionName) {
      const receiver = this.resolve(receiverName)?.value;
      return receiver ? value.bind(receiver) : undefined;
    }

    const isFree = holder === undefined || (this._scope.staticContext && name.startsWith('.'));
    return isFree ? value : value.bind(holder);
  }
}
export default NameResolver;

function isDateSetter(method: { name: string }, holder: unknown): holder is Date {
  return holder instanceof Date && /^_?set/.test(method.name);
}

/** A date of a time zone copies itself. */
function copyOfDate(date: Date & { clone?(): Date }): Date {
  return date.clone?.() ?? new Date(date);
}

function lookUp(root: unknown, parts: string[]): Resolved | undefined {
  if (!hasMember(root, parts[0])) {
    return undefined;
  }

  // biome-ignore lint/suspicious/noExplicitAny: names lead anywhere
  let holder: any;
  let value = root;
  for (const part of parts) {
    holder = value;
    value = hasMember(holder, part) ? holder[part] : undefined;
  }
  return { value, holder: parts.length > 1 ? holder : undefined };
}

/** Modules that have run already; the longest name that is one wins. */
function lookUpInModules(parts: string[]): Resolved | undefined {
  if (parts[0] === 'kaw' || !parts.every((part) => /^[\w$]+$/.test(part))) {
    return undefined;
  }
  for (let length = Math.min(parts.length, MAX_MODULE_DEPTH); length > 1; length -= 1) {
    const module = kaw.ui.require(parts.slice(0, length).join('/'));
    if (module !== undefined) {
      return length < parts.length ? lookUp(module, parts.slice(length)) : { value: module };
    }
  }
  return undefined;
}

function hasMember(owner: unknown, name: string): boolean {
  return owner !== null && owner !== undefined && name in Object(owner) && !isShared(owner, name);
}

/** Whether all objects, or all functions, have inherited the member. */
function isShared(owner: object, name: string): boolean {
  const prototype = typeof owner === 'function' ? Function.prototype : Object.prototype;
  return name in prototype && !Object.hasOwn(owner, name);
}
