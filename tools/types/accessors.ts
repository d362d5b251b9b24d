/** The signatures of the accessors that a class gets from its own metadata. */
import type { ManagedMetadata } from '../../src/kaw/ui/base/ManagedMetadata.ts';
import type { AggregationInfo } from '../../src/kaw/ui/base/metadata/AggregationInfo.ts';
import type { AssociationInfo } from '../../src/kaw/ui/base/metadata/AssociationInfo.ts';
import type { EventInfo } from '../../src/kaw/ui/base/metadata/EventInfo.ts';
import type { PropertyInfo } from '../../src/kaw/ui/base/metadata/PropertyInfo.ts';
import { listOf, type TypeNames, toAlias } from './TypeNames.ts';

/** An accessor and its signatures. */
export type Accessor = [name: string, ...signatures: string[]];

/**
 * Looks only at the `own` tables, so inherited members add nothing here. The helpers offer every
 * name that a kind of member could have, and the filter at the end keeps those that
 * `metadata.accessors` holds as own keys. A helper may therefore offer too much, but a name it
 * forgets is never printed.
 */
export function accessorsOf(metadata: ManagedMetadata, names: TypeNames): Accessor[] {
  const { properties, aggregations, associations, events } = metadata;
  return [
    ...Object.values(properties.own).flatMap((info) => ofProperty(info, names.ofProperty(info))),
    ...Object.values(aggregations.own).flatMap((info) => ofAggregation(info, names.ofChild(info))),
    ...Object.values(associations.own).flatMap((info) => ofAssociation(info, names.ofTarget(info))),
    ...Object.values(events.own).flatMap((info) => ofEvent(info, toAlias(metadata.getName()))),
  ].filter(([name]) => Object.hasOwn(metadata.accessors, name));
}

function ofProperty(info: PropertyInfo, type: string): Accessor[] {
  // The first ` | null` is cut from the type before null is added for the mutator: `string | null`
  // gives `(value: string | null | undefined)`, while the getter keeps `string | null` as it is.
  return [
    [info._sGetter, `(): ${type}`],
    [info._sMutator, `(value: ${type.replace(' | null', '')} | null | undefined): this`],
    ...ofBinding(info.capitalName, 'PropertyBindingInfo'),
  ];
}

function ofAggregation(info: AggregationInfo, type: string): Accessor[] {
  const common: Accessor[] = [
    [info._sDestructor, '(): this'],
    ...ofBinding(info.capitalName, 'AggregationBindingInfo'),
  ];
  // With a single child the getter can answer null, unless the child is made on demand. The
  // mutator takes null and undefined in both cases.
  if (!info.multiple) {
    return [
      [info._sGetter, `(): ${type}${info.isMadeOnDemand ? '' : ' | null'}`],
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

/**
 * The two sides differ: getters and removers answer strings, while mutators take whatever `target`
 * allows. Only the mutator of a single association takes null or undefined.
 */
function ofAssociation(info: AssociationInfo, target: string): Accessor[] {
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

function ofEvent(info: EventInfo, alias: string): Accessor[] {
  // Points into the events table that printClasses.ts prints for the same class. With the alias
  // `A`, an event `press` gives `A$Events['press']`. The row exists because both sides go through
  // `events.own`.
  const parameters = `${alias}$Events['${info.name}']`;
  const handler = `handler: EventHandler<Event<${parameters}, this>>, listener?: object | null`;
  // The first entry has two signatures, which become overloads: the handler may come alone or
  // after a `data` value.
  return [
    [info._sMutator, `(${handler}): this`, `(data: unknown, ${handler}): this`],
    [info._sDetachMutator, `(${handler}): this`],
    [info._sTrigger, `(parameters?: Given<${parameters}>): boolean`],
  ];
}

/**
 * Expects the capitalised name: `Text` gives `bindText` and `unbindText`. The pair is offered for
 * each property and aggregation, and the filter in `accessorsOf` drops the names that the class
 * lacks.
 */
function ofBinding(name: string, info: string): Accessor[] {
  return [
    [`bind${name}`, `(pathOrInfo: string | ${info}, ...options: any[]): this`],
    [`unbind${name}`, '(keep?: boolean): this'],
  ];
}
