import Log from '../../../base/Log.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import { DataType } from '../../base/DataType.ts';

/**
 * Guards the namespace of a library that doesn't register its enumerations: each one that the library
 * puts there is registered under its full name, also in nested namespaces.
 */

const GUARDED = Symbol('guarded');

type Namespace = Record<PropertyKey, unknown>;

function namespaceGuard(namespace: Namespace, name: string): Namespace {
  const prefix = `${name}.`;

  return new Proxy(namespace, {
    get: (target, member) => (member === GUARDED ? true : target[member]),

    set(target, member, value) {
      const isGuardable = typeof member === 'string' && isPlainObject(value);
      target[member] = isGuardable ? guardMember(value as Namespace, prefix, member) : value;
      return true;
    },
  });
}

function guardMember(value: Namespace, prefix: string, member: string): unknown {
  if (value[GUARDED]) {
    return value;
  }
  const name = prefix + member;

  if (isNamespace(value)) {
    return namespaceGuard(value, name);
  }
  if (DataType._isEnumCandidate(value)) {
    DataType.registerEnum(name, value);
    Log.debug(
      `[Library API-Version 2] If you intend to use API-Version 2 in your library, make sure to call 'kaw/ui/base/DataType.registerEnum' for ${name}.`,
    );
    return value;
  }
  return isLowerCase(member[0]) ? namespaceGuard(value, name) : value;
}

/** An empty record is one that will be filled. */
function isNamespace(value: Namespace): boolean {
  return Object.keys(value).length === 0;
}

function isLowerCase(letter = ''): boolean {
  return letter === letter.toLowerCase() && letter !== letter.toUpperCase();
}

export default namespaceGuard;
