import Log from '../../base/Log.ts';
import excerpt from '../../base/strings/excerpt.ts';
import { Type } from '../model/Type.ts';
import type { NameResolver } from './NameResolver.ts';

type TypeClass = new (formatOptions?: object, constraints?: object) => Type;

export interface TypeSettings {
  formatOptions?: object;
  constraints?: object;
}

/**
 * Of our modules that have not run, only the folder "type" tells which are types. Applications call
 * theirs as they like.
 */
const TYPE_MODULE = /^kaw\/[\w/]*\/type\/\w+$|^(?!kaw\/)\w+(\/\w+)+$/;

/**
 * Makes a model type from the name of its class, which is found as binding texts find names, or in a
 * module that is there but has not run. Anything else is loaded if the caller can take the type
 * later, and reported if not. None of our own modules runs for this but a type.
 */
function createType(
  name: string,
  { formatOptions, constraints }: TypeSettings,
  names: NameResolver,
  takeLater?: (type: Promise<Type | undefined>) => void,
): Type | undefined {
  const create = (value: unknown) => {
    if (isTypeClass(value)) {
      return new value(formatOptions, constraints);
    }
    Log.error(
      `"${excerpt(name)}" is no type that a binding can use`,
      undefined,
      'kaw.ui.model.Type',
    );
    return undefined;
  };

  const known = names.resolve(name)?.value;
  const module = name.replaceAll('.', '/');
  if (known !== undefined || !TYPE_MODULE.test(module)) {
    return create(known);
  }
  if (kaw.ui.loader._.getModuleState(`${module}.js`) !== 0) {
    return create(kaw.ui.requireSync(module));
  }
  if (!takeLater) {
    return create(undefined);
  }
  takeLater(
    new Promise((resolve, reject) => {
      kaw.ui.require([module], (value) => resolve(create(value)), reject);
    }),
  );
  return undefined;
}

export default createType;

function isTypeClass(value: unknown): value is TypeClass {
  return typeof value === 'function' && value.prototype instanceof Type;
}
