/** Takes the query options out of the parameters of a binding, in the form in which caches use them. */
import isPlainObject from '../../../../../base/util/isPlainObject.ts';
import type { BindingParameters } from '../../../Binding.ts';
import _Helper from '../lib/_Helper.ts';
import ODataUrlParser from '../lib/ODataUrlParser.ts';
import type { QueryOptions } from '../lib/queryOptions.ts';

const SHARED = ['$count', '$expand', '$filter', '$orderby', '$search', '$select'];
const AT_TOP = [...SHARED, '$apply'];
const IN_EXPAND = [...SHARED, '$levels'];

/**
 * Throws for what the service must not get. Names that begin with "kaw-" are the server's own, so that only
 * the URL of the service may have them.
 */
function buildQueryOptions(
  parameters?: BindingParameters | null,
  allowsSystemOptions?: boolean,
  allowsServerOptions?: boolean,
): QueryOptions {
  // Deleting and replacing below happens on this copy, so the caller's parameters keep their
  // entries. Null or undefined gives empty options.
  const options: QueryOptions = { ...parameters };

  for (const name of Object.keys(options)) {
    // Has to be tested before the single '$', or else binding parameters such as `$$groupId` would
    // be refused as unknown system options.
    if (name.startsWith('$$')) {
      delete options[name];
    } else if (name.startsWith('@')) {
      throw new Error(`Parameter ${name} is not supported`);
    } else if (name.startsWith('$')) {
      // With the empty list every system option throws.
      checkSystemOption(options, name, allowsSystemOptions ? AT_TOP : []);
    } else if (!allowsServerOptions && /^kaw-(?!valid-)/.test(name)) {
      throw new Error(`Custom query option ${name} is not supported`);
    }
  }
  return options;
}

export default buildQueryOptions;

/**
 * Checks one option and replaces its value in `options` by the parsed form. Options without a
 * branch here, such as `$filter`, keep their value as given.
 */
function checkSystemOption(options: QueryOptions, name: string, allowed: string[]): void {
  if (!allowed.includes(name)) {
    throw new Error(`System query option ${name} is not supported`);
  }
  const value = options[name];

  if (name === '$count') {
    // 'TRUE' becomes true; 'yes' becomes undefined and throws.
    const isCounted = typeof value === 'string' ? readBoolean(value) : value;
    if (typeof isCounted !== 'boolean') {
      throw new Error(`Invalid value for $count: ${value}`);
    }
    if (isCounted) {
      options.$count = true;
    } else {
      // Leaves the same options as if `$count` had not been given.
      delete options.$count;
    }
  } else if (name === '$expand' || name === '$select') {
    const parsed =
      typeof value === 'string'
        ? ODataUrlParser.parseSystemQueryOption(`${name}=${value}`)[name]
        : value;
    if (name === '$select') {
      // The copy of the parameters is shallow, so without cloning the caller would share this
      // array, and `checkExpanded` would write into the caller's `$expand`.
      options.$select = _Helper.clone(parsed as string[]);
    } else {
      options.$expand = _Helper.clone(parsed as Record<string, QueryOptions>);
      checkExpanded(options.$expand);
    }
  }
}

/**
 * Calls `checkSystemOption` for each nested option, which comes back here for a nested `$expand`,
 * so any depth is covered. `{ Items: true }` becomes `{ Items: {} }`. Names without '$' are
 * refused here too, since they are not in `IN_EXPAND`.
 */
function checkExpanded(expanded: Record<string, QueryOptions>): void {
  for (const path of Object.keys(expanded)) {
    const options = isPlainObject(expanded[path]) ? expanded[path] : {};
    expanded[path] = options;
    for (const name of Object.keys(options)) {
      checkSystemOption(options, name, IN_EXPAND);
    }
  }
}

function readBoolean(text: string): boolean | undefined {
  return { true: true, false: false }[text.toLowerCase()];
}
