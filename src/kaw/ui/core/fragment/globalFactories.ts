/** The older factories of fragments, which stand in `kaw.ui`. */
import Log from '../../../base/Log.ts';
import type { Fragment } from '../Fragment.ts';
import codeFragment from './codeFragment.ts';
import type { CodeFragment, FragmentSettings } from './types.ts';

/**
 * Wraps one `create` function in the deprecated global factories. The typed factories sort their
 * arguments and put in the type, then end in `fragment`, which brings the call into one settings
 * record, logs the deprecation and hands the record to `create`. `jsfragment` can instead pass a
 * definition to `codeFragment`, and then nothing is created.
 */
type Create = (settings: FragmentSettings) => Fragment | Promise<Fragment>;
type First = string | FragmentSettings;
type Second = string | object | undefined;

function globalFactories(create: Create) {
  /** A name, a type and a controller; or settings and a controller. */
  function fragment(first: First, second?: Second, controller?: object) {
    const settings = toSettings(first, second, controller);
    const type = settings.type?.toLowerCase() ?? '';
    const factory = `kaw.ui.${type}fragment`;
    // A call for 'my.Form' with the type 'XML' is logged as 'my.Form.fragment.xml' under
    // 'kaw.ui.xmlfragment'.
    const name = settings.fragmentContent ? '' : `${settings.fragmentName}.fragment.${type}`;
    Log.info(`Do not use deprecated factory function '${factory}'.`, factory, null, () => ({
      type: factory,
      name,
    }));
    return create(settings);
  }

  /** An id, a name and a controller; the same without id; or settings and a controller. */
  const ofType = (type: string) => (first: First, second?: Second, controller?: object) => {
    // The type is written into the caller's own record, and the second argument is the controller.
    if (typeof first !== 'string') {
      return fragment(first && Object.assign(first, { type }), second);
    }
    // Two strings are id and name: ('f1', 'my.Form', c) puts 'f1' into `sId`. After a single
    // string, the second argument is the controller.
    return typeof second === 'string'
      ? fragment({ fragmentName: second, sId: first, type }, controller)
      : fragment(first, type, second);
  };

  /** With a name and a definition, it defines a fragment. */
  function jsfragment(first: First, second?: Second, controller?: object) {
    if (
      typeof first === 'string' &&
      typeof second === 'object' &&
      second &&
      'createContent' in second
    ) {
      codeFragment.define(first, second as CodeFragment);
      return undefined;
    }
    // Two strings pass only together with a controller; without one the call logs an error and
    // answers undefined.
    const isNamed = typeof first === 'string' && (typeof second !== 'string' || !!controller);
    if (!isNamed && typeof first !== 'object') {
      Log.error(`kaw.ui.jsfragment() was called with wrong parameter set: ${first} + ${second}`);
      return undefined;
    }
    return ofType('JS')(first, second, controller);
  }

  return { fragment, jsfragment, xmlfragment: ofType('XML'), htmlfragment: ofType('HTML') };
}

export default globalFactories;

function toSettings(first: First, second: Second, oController?: object): FragmentSettings {
  if (typeof first === 'string') {
    return { fragmentName: first, type: second as string, oController };
  }
  if (first && typeof first === 'object') {
    // Any value but `true` becomes `async: false`. Without a second argument, a controller already
    // in the record stays.
    return Object.assign(first, { async: first.async === true }, second && { oController: second });
  }
  Log.error(
    `kaw.ui.fragment() must be called with Fragment name or config object as first parameter, but is: ${first}`,
  );
  return {};
}
