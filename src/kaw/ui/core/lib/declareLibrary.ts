import frameworkVersion from '../../../base/frameworkVersion.ts';
import enumOf, { type Enumeration } from '../../../base/util/enumOf.ts';
import { DataType } from '../../base/DataType.ts';
import { Lib } from '../Lib.ts';
import type { LibrarySettings } from './settings.ts';

/** The members as they were declared, with an enumeration in place of each list of names. */
type Declared<Member> = Member extends readonly (infer Name extends string)[]
  ? Enumeration<Name>
  : Member extends string | number | boolean | CallableFunction
    ? Member
    : { readonly [Key in keyof Member]: Declared<Member[Key]> };

/**
 * Declares a library of the runtime with its enumerations, which may stand in groups. One whose
 * values are its names is given as the list of those. Each becomes a type that properties can have.
 * The answer is the value of the "library" module: the enumerations.
 *
 * Its classes are not listed here: each joins the library that its metadata names when it is loaded.
 */
function declareLibrary<const Members extends object>(
  settings: LibrarySettings & { controls?: never; elements?: never },
  members: Members,
): Declared<Members> {
  const types: string[] = [];
  const enumerations = registerEnums(settings.name, members, types);
  const namespace = Lib.init({
    apiVersion: 2,
    version: frameworkVersion,
    ...settings,
    types: [...types, ...(settings.types ?? [])],
  });
  return Object.assign(namespace, enumerations as Declared<Members>);
}

/** Answers the enumeration or the group of them, and adds the full names to `types`. */
function registerEnums(name: string, member: object, types: string[]): object {
  const values = Array.isArray(member) ? enumOf(...member) : member;

  if (Object.keys(values).length > 0 && DataType._isEnumCandidate(values)) {
    DataType.registerEnum(name, values);
    types.push(name);
    return values;
  }
  return Object.fromEntries(
    Object.entries(values).map(([key, inner]) => [
      key,
      registerEnums(`${name}.${key}`, inner, types),
    ]),
  );
}

export default declareLibrary;
