/**
 * Writes types/, what the compiler can't read from the sources: `npm run types`
 * - the accessors that classes get from their metadata, one file a library, which joins them to the
 *   classes; what a class writes itself is left out;
 * - the window that src/ may rely on.
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join, relative } from 'node:path';
import { createPlatform } from '../platform/index.ts';
import type { DataType } from '../src/kaw/ui/base/DataType.ts';
import type { ManagedMetadata } from '../src/kaw/ui/base/ManagedMetadata.ts';
import type { AggregationInfo } from '../src/kaw/ui/base/metadata/AggregationInfo.ts';
import type { AssociationInfo } from '../src/kaw/ui/base/metadata/AssociationInfo.ts';
import type { PropertyInfo } from '../src/kaw/ui/base/metadata/PropertyInfo.ts';
import type { SettingInfo } from '../src/kaw/ui/base/metadata/SettingInfo.ts';
import { findSources, isTypesOnly } from './modules.ts';
import { startFromSources } from './sourceRuntime.ts';
import { printWindowTypes } from './windowTypes.ts';

const root = join(import.meta.dirname, '..');
const folder = join(root, 'types');

const COMMON_IMPORTS = `import type {
  AggregationBindingInfo,
  PropertyBindingInfo,
} from '../src/kaw/ui/base/bindingRecords.ts';
import type { EventHandler } from '../src/kaw/ui/base/EventProvider.ts';
`;

const PRIMITIVES: Record<string, string> = {
  boolean: 'boolean',
  int: 'number',
  float: 'number',
  string: 'string',
  function: '(...args: any[]) => any',
};

interface ManagedClass {
  metadata: ManagedMetadata;
  /** As the declarations import it. */
  file: string;
}

const files = new Map([['window.d.ts', printWindowTypes()]]);

createPlatform({ realm: 'shared' }).publish();
startFromSources();
const { requireSync } = (globalThis as any).kaw.ui;
const types: typeof DataType = requireSync('kaw/ui/base/DataType');
const Managed: typeof ManagedMetadata = requireSync('kaw/ui/base/ManagedMetadata');

const classes = findClasses();
const libraries = new Map<string, ManagedClass[]>();
for (const managedClass of classes.values()) {
  const name = managedClass.metadata.getLibraryName();
  libraries.set(name, [...(libraries.get(name) ?? []), managedClass]);
}

for (const [name, members] of libraries) {
  files.set(`${name}.d.ts`, printLibrary(members));
}

mkdirSync(folder, { recursive: true });
for (const [name, text] of files) {
  const file = join(folder, name);
  // what stays the same is not written, so that a compiler at work never reads half a file
  if (!existsSync(file) || readFileSync(file, 'utf8') !== text) {
    writeFileSync(file, text);
  }
}
for (const name of readdirSync(folder).filter((entry) => !files.has(entry))) {
  rmSync(join(folder, name));
}
console.log(`types/: accessors of ${classes.size} classes in ${libraries.size} libraries`);
// what the modules have started needs no end of its own
process.exit();

/** The managed classes that are the value of a module, by their registered names. */
function findClasses(): Map<string, ManagedClass> {
  const found = new Map<string, ManagedClass>();
  const misnamed = new Map<string, string>();
  for (const source of findSources().filter((entry) => !isTypesOnly(entry))) {
    const file = relative(root, source.file);
    try {
      const metadata = requireSync(source.name)?.getMetadata?.();
      if (!(metadata instanceof Managed)) {
        continue;
      }
      const name = metadata.getName();
      if (name === source.name.replaceAll('/', '.')) {
        found.set(name, { metadata, file: `../${file}` });
      } else {
        misnamed.set(name, file);
      }
    } catch (error) {
      console.warn(`${file} is left out: ${(error as Error).message}`);
    }
  }

  // a module may be a second name of a class, but one has to be the first
  for (const [name, file] of misnamed) {
    if (!found.has(name)) {
      console.warn(`${file} is left out: its class is declared as ${name}`);
    }
  }
  return found;
}

/** What the accessors of one library refer to: type aliases and imports, by the names used. */
type References = Map<string, string>;

/** An accessor and its signatures. */
type Accessor = [name: string, ...signatures: string[]];

function printLibrary(members: ManagedClass[]): string {
  const references: References = new Map();
  const modules = members.map((managedClass) => printClass(managedClass, references));
  return [COMMON_IMPORTS, [...references.values()].join('\n'), '\n', ...modules].join('');
}

function printClass({ metadata, file }: ManagedClass, references: References): string {
  const { properties, aggregations, associations, events } = metadata;
  const accessors = [
    ...Object.values(properties.own).flatMap((info) => ofProperty(info, references)),
    ...Object.values(aggregations.own).flatMap((info) => ofAggregation(info, references)),
    ...Object.values(associations.own).flatMap((info) => ofAssociation(info, references)),
    ...Object.values(events.own).flatMap(({ capitalName }) => ofEvent(capitalName)),
  ];
  const prototype = metadata.getClass().prototype;
  const lines = accessors
    .filter(([name]) => Object.hasOwn(metadata.accessors, name) && !Object.hasOwn(prototype, name))
    .flatMap(([name, ...signatures]) => signatures.map((text) => `    ${name}${text};\n`));

  const simpleName = metadata.getName().split('.').at(-1);
  return lines.length
    ? `\ndeclare module '${file}' {\n  interface ${simpleName} {\n${lines.join('')}  }\n}\n`
    : '';
}

function ofProperty(info: PropertyInfo, references: References): Accessor[] {
  const redeclared = redeclaredBy(info, 'properties');
  const ownType = toValueOrNull(info, references);
  const baseType = redeclared ? toValueOrNull(redeclared, references) : ownType;
  const fits = [ownType, `${ownType} | null`, 'any'].includes(baseType);
  const type = fits ? ownType : 'any';
  return [
    [info._sGetter, `(): ${type}`],
    [info._sMutator, `(value: ${type.replace(' | null', '')} | null | undefined): this`],
    ...ofBinding(info.capitalName, 'PropertyBindingInfo'),
  ];
}

function ofAggregation(info: AggregationInfo, references: References): Accessor[] {
  const alternatives = (info.altTypes ?? []).map((type) => toValue(type, references));
  const type = fitsBase(info, 'aggregations')
    ? [toObject(info.type, references), ...alternatives].join(' | ')
    : 'any';
  const common: Accessor[] = [
    [info._sDestructor, '(): this'],
    ...ofBinding(info.capitalName, 'AggregationBindingInfo'),
  ];
  if (!info.multiple) {
    return [
      [info._sGetter, `(): ${type} | null`],
      [info._sMutator, `(child: ${type} | null | undefined): this`],
      ...common,
    ];
  }
  return [
    [info._sGetter, `(): ${listOf(type)}`],
    [info._sMutator, `(child: ${type}): this`],
    [info._sInsertMutator, `(child: ${type}, index: number): this`],
    [
      info._sRemoveMutator,
      `(child: ${type} | string | number, suppressInvalidate?: boolean): ${type} | null`,
    ],
    [info._sRemoveAllMutator, `(): ${listOf(type)}`],
    [info._sIndexGetter, `(child: ${type}): number`],
    ...common,
  ];
}

function ofAssociation(info: AssociationInfo, references: References): Accessor[] {
  const type = fitsBase(info, 'associations') ? toObject(info.type, references) : 'any';
  const target = `string | ${type}`;
  return info.multiple
    ? [
        [info._sGetter, '(): string[]'],
        [info._sMutator, `(target: ${target}): this`],
        [info._sRemoveMutator, `(target: ${target} | number): string | null`],
        [info._sRemoveAllMutator, '(): string[]'],
      ]
    : [
        [info._sGetter, '(): string | null'],
        [info._sMutator, `(target: ${target} | null | undefined): this`],
      ];
}

function ofEvent(name: string): Accessor[] {
  const handler = 'handler: EventHandler, listener?: object | null';
  return [
    [`attach${name}`, `(${handler}): this`, `(data: any, ${handler}): this`],
    [`detach${name}`, `(${handler}): this`],
    [`fire${name}`, '(parameters?: Record<string, any>): boolean'],
  ];
}

function ofBinding(name: string, info: string): Accessor[] {
  return [
    [`bind${name}`, `(pathOrInfo: string | ${info}, ...options: any[]): this`],
    [`unbind${name}`, '(keep?: boolean): this'],
  ];
}

type Kind = 'properties' | 'aggregations' | 'associations';

/**
 * The setting of a base class that a class declares anew. The compiler wants the accessors to fit
 * those of the base class, so the ones that don't are left open.
 */
function redeclaredBy<Info extends SettingInfo>(info: Info, kind: Kind): Info | undefined {
  const base = info.objectClass.getMetadata().getParent() as ManagedMetadata | undefined;
  return base?.[kind]?.withHidden[info.name] as Info | undefined;
}

/** Whether the children or associated objects are of the class that the base class wants, too. */
function fitsBase(info: AggregationInfo | AssociationInfo, kind: Kind): boolean {
  const base = redeclaredBy(info, kind);
  return !base || info.type === base.type || !!classes.get(info.type)?.metadata.isA(base.type);
}

function toValueOrNull(info: PropertyInfo, references: References): string {
  const type = toValue(info.type, references);
  return info.getDefaultValue() === null && type !== 'any' ? `${type} | null` : type;
}

/** The type of a property's values. */
function toValue(name: string, references: References): string {
  const type = types.getType(name);
  if (type?.isArrayType()) {
    return listOf(toValue(name.slice(0, -2), references));
  }

  const enumeration = type?.getEnumValues();
  if (enumeration) {
    const values = new Set(Object.values(enumeration).map((value) => JSON.stringify(value)));
    const alias = toAlias(name);
    references.set(alias, `type ${alias} = ${[...values].join(' | ')};`);
    return alias;
  }
  return PRIMITIVES[type?.getPrimitiveType().getName() ?? ''] ?? 'any';
}

/** The class of children and associated objects. Interfaces have no type of their own. */
function toObject(name: string, references: References): string {
  const file = classes.get(name)?.file;
  if (!file) {
    return 'any';
  }
  const alias = toAlias(name);
  references.set(alias, `import type { ${name.split('.').at(-1)} as ${alias} } from '${file}';`);
  return alias;
}

/** Full names keep apart what has the same name in two libraries. */
function toAlias(name: string): string {
  return name.replaceAll('.', '_');
}

function listOf(type: string): string {
  return /[|>]/.test(type) ? `(${type})[]` : `${type}[]`;
}
