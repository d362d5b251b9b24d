import type { DataType } from '../../src/kaw/ui/base/DataType.ts';
import type { ManagedMetadata } from '../../src/kaw/ui/base/ManagedMetadata.ts';
import type { AggregationInfo } from '../../src/kaw/ui/base/metadata/AggregationInfo.ts';
import type { AssociationInfo } from '../../src/kaw/ui/base/metadata/AssociationInfo.ts';
import type { PropertyInfo } from '../../src/kaw/ui/base/metadata/PropertyInfo.ts';
import type { SettingInfo } from '../../src/kaw/ui/base/metadata/SettingInfo.ts';
import type { Classes } from './findClasses.ts';

const PRIMITIVES: Record<string, string> = {
  boolean: 'boolean',
  int: 'number',
  float: 'number',
  string: 'string',
  function: '((...args: any[]) => any)',
};

type Kind = 'properties' | 'aggregations' | 'associations' | 'events';

/**
 * Says in the compiler's words what the metadata calls a type, and collects the aliases and imports
 * that these words need. A setting that a class declares anew must fit that of its base class, so
 * one that doesn't is left open.
 */
export class TypeNames {
  readonly #classes: Classes;
  readonly #types = kaw.ui.requireSync<typeof DataType>('kaw/ui/base/DataType');
  readonly #declarations = new Map<string, string>();

  constructor(classes: Classes) {
    this.#classes = classes;
  }

  printDeclarations(): string {
    return [...this.#declarations.values()].join('\n');
  }

  ofProperty(info: PropertyInfo): string {
    const redeclared = redeclaredBy(info, 'properties');
    const own = this.#ofValueOrNull(info);
    const base = redeclared ? this.ofProperty(redeclared) : own;
    return [own, `${own} | null`, 'any'].includes(base) ? own : 'any';
  }

  ofChild(info: AggregationInfo): string {
    const alternatives = (info.altTypes ?? []).map((type) => this.ofName(type));
    return this.#fitsBase(info, 'aggregations')
      ? [this.ofName(info.type), ...alternatives].join(' | ')
      : 'any';
  }

  ofTarget(info: AssociationInfo): string {
    return `string | ${this.#fitsBase(info, 'associations') ? this.ofName(info.type) : 'any'}`;
  }

  /** A data type, an enumeration, a class or a list of one. Interfaces have no type of their own. */
  ofName(name: string): string {
    if (name.endsWith('[]')) {
      return listOf(this.ofName(name.slice(0, -2)));
    }

    const alias = toAlias(name);
    if (this.#classes.has(name)) {
      const imported = `{ ${name.split('.').at(-1)} as ${alias} }`;
      this.#declarations.set(alias, `import type ${imported} from '${fileOf(name)}';`);
      return alias;
    }

    // the parameters of events also name what is no data type, as "Date"
    const type = this.#types.getType(name);
    const enumeration = type?.getEnumValues();
    if (enumeration) {
      const values = new Set(Object.values(enumeration).map((value) => JSON.stringify(value)));
      this.#declarations.set(alias, `type ${alias} = ${[...values].join(' | ')};`);
      return alias;
    }
    return PRIMITIVES[type?.getPrimitiveType().getName() ?? ''] ?? 'any';
  }

  #ofValueOrNull(info: PropertyInfo): string {
    const type = this.ofName(info.type);
    return info.getDefaultValue() === null && type !== 'any' ? `${type} | null` : type;
  }

  #fitsBase(info: AggregationInfo | AssociationInfo, kind: Kind): boolean {
    const base = redeclaredBy(info, kind);
    return !base || info.type === base.type || !!this.#classes.get(info.type)?.isA(base.type);
  }
}

/** The setting of a base class that a class declares anew. */
export function redeclaredBy<Info extends SettingInfo>(info: Info, kind: Kind): Info | undefined {
  const base = info.objectClass.getMetadata().getParent() as ManagedMetadata | undefined;
  return base?.[kind]?.withHidden[info.name] as Info | undefined;
}

/** Full names keep apart what has the same name in two libraries. */
export function toAlias(name: string): string {
  return name.replaceAll('.', '_');
}

export function fileOf(className: string): string {
  return `../src/${className.replaceAll('.', '/')}.ts`;
}

export function listOf(type: string): string {
  return type.includes('|') ? `(${type})[]` : `${type}[]`;
}
