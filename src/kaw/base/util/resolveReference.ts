import isForbiddenName from './isForbiddenName.ts';
import ObjectPath from './ObjectPath.ts';

/**
 * Resolves a dotted name, as views and bindings use it for functions. A name that begins with a dot
 * belongs to the dot context, the variable named "."; other names are looked up in the variables,
 * then among the loaded modules if asked for, then on the global object.
 */

export interface ResolveOptions {
  /** Whether a function found in the variables is bound to the object that holds it. */
  bindContext?: boolean;
  /** The same for functions of the dot context, which are bound to the dot context itself. */
  bindDotContext?: boolean;
  /** Whether the dot context is asked first for names without a leading dot. */
  preferDotContext?: boolean;
  /** Whether a module of that name counts, if it has run already. */
  useProbingRequire?: boolean;
}

// biome-ignore lint/suspicious/noExplicitAny: names stand for anything
type Variables = Record<string, any>;

/** A member that exists counts as found even if its value is undefined. */
type Found = { value: unknown } | undefined;

function resolveReference(
  name: string,
  variables: Variables = {},
  {
    bindContext = true,
    bindDotContext = true,
    preferDotContext = false,
    useProbingRequire = false,
  }: ResolveOptions = {},
  // biome-ignore lint/suspicious/noExplicitAny: names lead anywhere
): any {
  const parts = name.split('.');
  if (parts.some(isForbiddenName)) {
    return undefined;
  }
  const dotContext = variables['.'];
  const isDotName = parts[0] === '';
  let found: Found;

  if (isDotName) {
    parts[0] = '.';
    found = lookUp(parts, variables, bindContext && bindDotContext, dotContext);
  } else {
    if (preferDotContext) {
      found = lookUp(parts, dotContext, bindContext && bindDotContext, dotContext);
    }
    found ??= lookUp(parts, variables, bindContext && parts.length > 1);
  }
  if (found || isDotName) {
    return found?.value;
  }
  const module = useProbingRequire ? kaw.ui.require(parts.join('/')) : undefined;
  return module ?? globalValue(parts);
}

/** Names come with card manifests, so they must not reach what runs a text as code. */
function globalValue(parts: string[]): unknown {
  const value = ObjectPath.get(parts);
  // biome-ignore lint/security/noGlobalEval: it is kept out of reach here
  const runsText = [globalThis.eval, Function, globalThis.setTimeout, globalThis.setInterval];
  return runsText.includes(value) ? undefined : value;
}

// biome-ignore lint/suspicious/noExplicitAny: names lead anywhere
function lookUp(parts: string[], record: any, bind: boolean, rootContext?: object): Found {
  if (record === null || record === undefined || !(parts[0] in Object(record))) {
    return undefined;
  }

  let holder: unknown;
  let value = record;
  for (const part of parts) {
    holder = value;
    value = value?.[part];
  }
  return { value: bind && typeof value === 'function' ? value.bind(rootContext ?? holder) : value };
}

export default resolveReference;
