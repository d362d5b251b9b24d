/**
 * Prints what managed classes get from their metadata. Each class has four tables, which extend those
 * of its base class: properties, aggregations, events and settings. Its accessors and the member
 * `$declared` join the class itself; what the class writes by hand is left out.
 */
import type { ManagedMetadata } from '../../src/kaw/ui/base/ManagedMetadata.ts';
import type { AggregationInfo } from '../../src/kaw/ui/base/metadata/AggregationInfo.ts';
import type { EventInfo } from '../../src/kaw/ui/base/metadata/EventInfo.ts';
import type { SettingInfo } from '../../src/kaw/ui/base/metadata/SettingInfo.ts';
import { type Accessor, accessorsOf } from './accessors.ts';
import type { Classes } from './findClasses.ts';
import { fileOf, listOf, redeclaredBy, TypeNames, toAlias } from './TypeNames.ts';

/**
 * Every helper type named in the printed strings, here or in accessors.ts, has to be imported in
 * this text. The paths go one folder up, so the output belongs in a folder beside `src`. The
 * imports also make the output a module, which lets its `declare module` blocks extend the real
 * modules instead of replacing them.
 */
const IMPORTS = `import type { AggregationBindingInfo, PropertyBindingInfo } from '../src/kaw/ui/base/bindingRecords.ts';
import type { Bindable, Children, CommonSettings, Given, Listener } from '../src/kaw/ui/base/declared.ts';
import type { Event } from '../src/kaw/ui/base/Event.ts';
import type { EventHandler } from '../src/kaw/ui/base/EventProvider.ts';
`;

/** Their code reads the settings of any subclass by name, so these take any name. */
export const OPEN_CLASSES = [
  'kaw.ui.base.ManagedObject',
  'kaw.ui.core.Element',
  'kaw.ui.core.Control',
];

export function printClasses(classes: Classes): string {
  const names = new TypeNames(classes);
  // Runs before `names.printDeclarations()` is called, so that call follows all the lookups the
  // classes make on the shared `names`, although its text comes first in the output.
  const printed = [...classes.values()].map(
    (metadata) => printTables(metadata, classes, names) + printMembers(metadata, names),
  );
  return [IMPORTS, names.printDeclarations(), '\n', ...printed].join('');
}

function printTables(metadata: ManagedMetadata, classes: Classes, names: TypeNames): string {
  const { properties, aggregations, associations, events } = metadata;
  const self = names.ofName(metadata.getName());
  const base = findBase(metadata, classes);

  // Without a base the table extends `root`, or nothing if that is empty. Only the settings pass a
  // root, so `CommonSettings` enters at the top of a chain and the classes below inherit it.
  const table = (kind: string, lines: string[], root = '') => {
    const parent = base ? `${toAlias(base.getName())}$${kind}` : root;
    const body = lines.map((line) => `  ${line};\n`).join('');
    return `\ninterface ${self}$${kind}${parent && ` extends ${parent}`} {\n${body}}`;
  };
  const contentOf = (info: AggregationInfo) =>
    info.multiple ? listOf(names.ofChild(info)) : names.ofChild(info);
  // What may be passed in settings, which is wider than what `contentOf` says the aggregation
  // holds. For many children of type `Item` with alternative types, this gives `Children<Item> |
  // Bindable<never>`; an empty `altTypes` adds nothing.
  const childrenOf = (info: AggregationInfo) => {
    const type = names.ofChild(info);
    const plain = info.multiple ? `Children<${type}>` : type;
    return info.altTypes?.length ? `${plain} | Bindable<never>` : plain;
  };
  // All four kinds of member share this one table. Associations have no table of their own and
  // appear only here.
  const settings = [
    ...settingsOf(properties.own, (info) => `Bindable<${names.ofProperty(info)}>`),
    ...settingsOf(aggregations.own, childrenOf),
    ...settingsOf(associations.own, (info) => {
      const target = names.ofTarget(info);
      return info.multiple ? `${target} | ${listOf(target)}` : target;
    }),
    ...settingsOf(events.own, ({ name }) => `Listener<Event<${self}$Events['${name}'], ${self}>>`),
  ];

  return [
    table(
      'Properties',
      rowsOf(properties.own, (info) => names.ofProperty(info)),
    ),
    table('Aggregations', rowsOf(aggregations.own, contentOf)),
    table(
      'Events',
      rowsOf(events.own, (info) => parametersOf(info, names)),
    ),
    table('Settings', settings, 'CommonSettings'),
  ].join('');
}

function printMembers(metadata: ManagedMetadata, names: TypeNames): string {
  const className = metadata.getName();
  const self = toAlias(className);
  // The order of the overloads matters, as TypeScript takes the first that fits: a name from the
  // table gets its exact type, and any other string falls through to `unknown`.
  const readers: Accessor[] = [
    [
      'getProperty',
      `<Name extends keyof ${self}$Properties>(name: Name): ${self}$Properties[Name]`,
      '(name: string): unknown',
    ],
    [
      'getAggregation',
      `<Name extends keyof ${self}$Aggregations, Default = null>(name: Name, defaultValue?: Default): ${self}$Aggregations[Name] | NoInfer<Default>`,
      '(name: string, defaultValue?: unknown): unknown',
    ],
  ];

  // Only the prototype's own names count as written by hand. An accessor whose name is found just
  // on a base class's prototype is still printed.
  const { prototype } = metadata.getClass();
  const lines = [
    ...accessorsOf(metadata, names),
    ...(OPEN_CLASSES.includes(className) ? [] : readers),
  ]
    .filter(([name]) => !Object.hasOwn(prototype, name))
    .flatMap(([name, ...signatures]) => signatures.map((text) => `    ${name}${text};\n`));

  // The interface merges with the class only under the same name, which is taken from the last
  // part: `kaw.ui.core.Control` gives `Control`.
  return `
declare module '${fileOf(className)}' {
  interface ${className.split('.').at(-1)} {
    readonly $declared: { settings: ${self}$Settings; events: ${self}$Events };
${lines.join('')}  }
}
`;
}

/** The nearest base class that is the value of a module. */
function findBase(metadata: ManagedMetadata, classes: Classes): ManagedMetadata | undefined {
  // Steps over bases that `classes` lacks, since no tables are printed for them to extend. The
  // result is undefined once the chain runs out.
  let base = metadata.getParent();
  while (base && !classes.has(base.getName())) {
    base = base.getParent();
  }
  return base && classes.get(base.getName());
}

/**
 * Keeps hidden members, unlike `settingsOf`, so they can still be read by name.
 */
function rowsOf<Info extends SettingInfo>(
  infos: Record<string, Info>,
  typeOf: (info: Info) => string,
): string[] {
  return Object.values(infos).map((info) => `'${info.name}': ${typeOf(info)}`);
}

function settingsOf<Info extends SettingInfo>(
  infos: Record<string, Info>,
  typeOf: (info: Info) => string,
): string[] {
  // Each setting is optional and also takes null, whatever its type says.
  return Object.values(infos)
    .filter((info) => !info.isHidden())
    .map((info) => `'${info.name}'?: ${typeOf(info)} | null`);
}

/** An event that a class declares anew keeps the parameters of the base class. */
function parametersOf(info: EventInfo, names: TypeNames): string {
  // A parameter is declared either by its type alone or by an object with a `type`; if that is
  // missing, it becomes `any`.
  const members = Object.entries(info.parameters).map(([name, declaration]) => {
    const type = typeof declaration === 'string' ? declaration : declaration.type;
    return `'${name}': ${names.ofName(type ?? 'any')}`;
  });
  // Goes up through each redeclaration and joins the parameters with `&`, as in `{ 'a': string } &
  // { 'b': any }`. The row thus stays assignable to the one in the base table, which an interface
  // that extends it requires.
  const redeclared = redeclaredBy(info, 'events');
  return `{ ${members.join('; ')} }${redeclared ? ` & ${parametersOf(redeclared, names)}` : ''}`;
}
