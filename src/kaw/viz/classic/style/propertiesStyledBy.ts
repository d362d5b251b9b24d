import definitions from '../manifests/definitions.ts';
import type { PropertyDefinition, PropertyDefinitions } from '../manifests/types.ts';

export interface StyleChange {
  /** The class whose style changes. */
  className: string;
  style: string;
  value: unknown;
}

/** The properties that a change of style sets, as a tree; one that stands for no property gives an empty one. */
function propertiesStyledBy(
  all: PropertyDefinitions | null | undefined,
  change: StyleChange,
): Record<string, unknown> {
  const styled = definitions
    .entries(all)
    .filter(([, definition]) => isFor(definition, change.className));
  return changesOf(Object.fromEntries(styled), change);
}

function changesOf(all: PropertyDefinitions, change: StyleChange): Record<string, unknown> {
  const values = definitions
    .entries(all)
    .map(([name, definition]) => [name, changeOf(definition, change)])
    .filter(([, value]) => value);
  return Object.fromEntries(values);
}

function changeOf(definition: PropertyDefinition, change: StyleChange): unknown {
  const members = definitions.membersOf(definition);

  if (!members) {
    return definition.cssStyle?.split(/\s+/).includes(change.style) ? change.value : undefined;
  }
  if (definition.cssClass && !isFor(definition, change.className)) {
    return undefined;
  }
  const values = changesOf(members, change);
  return Object.keys(values).length > 0 ? values : undefined;
}

/** Classes are written with or without their dot. */
function isFor({ cssClass = [] }: PropertyDefinition, className: string): boolean {
  const classes = [cssClass].flat().flatMap((text) => text.trim().split(/\s+/));
  return classes.some((name) => name.replace(/^\./, '') === className.replace(/^\./, ''));
}

export default propertiesStyledBy;
