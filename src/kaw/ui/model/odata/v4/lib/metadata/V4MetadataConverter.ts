/**
 * Turns the metadata of an OData 4.0 service into records by qualified name. Names are written out, so nobody
 * behind it meets an alias; annotations stand apart from what they belong to, by target and term.
 */

import isForbiddenName from '../../../../../../base/util/isForbiddenName.ts';
import type { MetadataValue } from '../queryOptions.ts';
import { Aliases } from './Aliases.ts';
import elements from './elements.ts';
import expressions from './expressions.ts';
import type { Scope } from './Scope.ts';

type Item = Record<string, MetadataValue>;

const { attribute, childrenOf } = elements;

/** Attributes that are taken over, with how their text is read. */
const FACETS: Record<string, (text: string) => unknown> = {
  DefaultValue: (text) => text,
  // Undefined makes typed write no entry, so max reads like a missing limit.
  MaxLength: (text) => (text === 'max' ? undefined : Number(text)),
  Nullable: (text) => text === 'true',
  Precision: Number,
  Scale: (text) => (/^\d+$/.test(text) ? Number(text) : 'variable'),
  SRID: (text) => text,
  Unicode: (text) => text === 'true',
};

/**
 * convertXMLMetadata sets the shared fields and walks the schemas. The readers below return the
 * record of an element and, on the way, put its annotations into this.annotations through
 * annotate, so reading an element has a side effect and must happen while its own schema is being
 * read. Each call starts a new scope, and an instance can therefore be used again.
 */
export class V4MetadataConverter {
  private aliases!: Aliases;
  private scope!: Scope;
  /** Of the schema that is being read. */
  private annotations!: Record<string, Item>;

  /** With `withoutAnnotations` those in the document are left out, for callers that have their own. */
  convertXMLMetadata(document: Document, url: string, withoutAnnotations = false): Scope {
    const root = elements.rootOf(document, url, /^4\.\d+$/);
    this.aliases = new Aliases(root);
    this.scope = { $Version: attribute(root, 'Version') };

    const references = childrenOf(root, 'Reference');
    if (references.length > 0) {
      this.scope.$Reference = Object.fromEntries(
        references.map((reference) => [attribute(reference, 'Uri'), this.readReference(reference)]),
      );
    }
    for (const schema of elements.below(root, 'DataServices', 'Schema')) {
      this.readSchema(schema, withoutAnnotations);
    }
    return this.scope;
  }

  /**
   * Aliases of included namespaces are not recorded here: Aliases has read them already, and names
   * in the scope are written out.
   */
  private readReference(reference: Element): Item {
    const included = childrenOf(reference, 'Include').map((one) => attribute(one, 'Namespace'));
    const annotations = childrenOf(reference, 'IncludeAnnotations').map((one) => ({
      $TermNamespace: attribute(one, 'TermNamespace'),
      ...this.named(one, 'TargetNamespace', 'Qualifier'),
    }));
    return {
      ...(included.length > 0 && { $Include: included }),
      ...(annotations.length > 0 && { $IncludeAnnotations: annotations }),
    };
  }

  private readSchema(schema: Element, withoutAnnotations: boolean): void {
    const namespace = attribute(schema, 'Namespace');
    // Each schema starts with an empty record. It must exist before the first annotate, and is
    // stored with the schema only after all children have added to it.
    this.annotations = {};

    this.annotate(schema, namespace);
    for (const child of childrenOf(schema)) {
      const name = `${namespace}.${attribute(child, 'Name')}`;
      this.readSchemaChild(child, name);
    }

    // Annotations are collected even if the caller does not want them; they are only left out
    // here.
    const hasAnnotations = !withoutAnnotations && Object.keys(this.annotations).length > 0;
    this.scope[namespace] = {
      $kind: 'Schema',
      ...(hasAnnotations && { $Annotations: this.annotations }),
    };
  }

  /**
   * The name serves children that have a Name; an Annotations element goes by its Target instead.
   * Kinds that are not listed are skipped.
   */
  private readSchemaChild(element: Element, name: string): void {
    const { localName: kind } = element;

    switch (kind) {
      case 'Annotations': {
        const target = this.aliases.resolve(attribute(element, 'Target'));
        this.annotate(element, target, element.getAttribute('Qualifier'));
        break;
      }
      case 'EntityType':
      case 'ComplexType':
        this.scope[name] = this.readStructuredType(element, name);
        break;
      case 'Action':
      case 'Function':
        // Overloads share a qualified name, so each is appended to the list that the first one
        // creates; a plain assignment would keep only the last.
        (this.scope[name] ??= []).push(this.readOperation(element, name));
        break;
      case 'EntityContainer':
        this.scope[name] = this.readContainer(element, name);
        this.scope.$EntityContainer = name;
        break;
      case 'EnumType':
        this.scope[name] = this.readEnumeration(element, name);
        break;
      case 'Term':
      case 'TypeDefinition':
        this.annotate(element, name);
        this.scope[name] = {
          $kind: kind,
          ...this.named(element, 'BaseTerm'),
          ...this.typed(element),
        };
        break;
    }
  }

  private readStructuredType(element: Element, name: string): Item {
    // A key with an alias becomes a record: Name Address/City with Alias city gives { city:
    // 'Address/City' }. A key without one stays a string, so readers of $Key meet both forms.
    const keys = elements.below(element, 'Key', 'PropertyRef').map((key) => {
      const [path, alias] = [attribute(key, 'Name'), key.getAttribute('Alias')];
      return alias ? { [alias]: path } : path;
    });

    this.annotate(element, name);
    return {
      $kind: element.localName,
      ...this.named(element, 'BaseType'),
      ...this.flags(element, 'Abstract', 'OpenType', 'HasStream'),
      ...(keys.length > 0 && { $Key: keys }),
      ...this.members(element, name, 'Property', (property) => this.typed(property)),
      ...this.members(element, name, 'NavigationProperty', (property) => this.navigation(property)),
    };
  }

  /**
   * Type, collection and nullability come from typed, as for a property. Each constraint maps the
   * dependent property to the one it refers to, such as { CustomerID: 'ID' }.
   */
  private navigation(element: Element): Item {
    const constraints = childrenOf(element, 'ReferentialConstraint').map((one) => [
      attribute(one, 'Property'),
      attribute(one, 'ReferencedProperty'),
    ]);
    return {
      ...this.typed(element),
      ...this.named(element, 'Partner'),
      ...this.flags(element, 'ContainsTarget'),
      ...(constraints.length > 0 && { $ReferentialConstraint: Object.fromEntries(constraints) }),
    };
  }

  /** One overload. Its annotations name the types by which it is told from others. */
  private readOperation(element: Element, name: string): Item {
    const isBound = element.getAttribute('IsBound') === 'true';
    const parameters = childrenOf(element, 'Parameter');
    const [returnType] = childrenOf(element, 'ReturnType');
    // A function is told apart by all its parameter types, an action only by its binding
    // parameter: slice up to undefined keeps all, Number(isBound) keeps one or none. A bound
    // action shop.Approve with shop.Order and Edm.String gives shop.Approve(shop.Order), an
    // unbound one shop.Approve(), and a function with both parameters
    // shop.Approve(shop.Order,Edm.String).
    const signature = parameters
      .slice(0, element.localName === 'Function' ? undefined : Number(isBound))
      .map((parameter) => this.aliases.resolve(attribute(parameter, 'Type')));
    const target = `${name}(${signature.join(',')})`;

    this.annotate(element, target);
    if (returnType) {
      this.annotate(returnType, `${target}/$ReturnType`);
    }
    return {
      $kind: element.localName,
      ...this.flags(element, 'IsBound', 'IsComposable'),
      ...this.named(element, 'EntitySetPath'),
      ...(parameters.length > 0 && {
        $Parameter: parameters.map((parameter) => {
          const $Name = attribute(parameter, 'Name');
          // The target of a parameter starts with that of its overload, so parameters of the same
          // name in two overloads stay apart.
          this.annotate(parameter, `${target}/${$Name}`);
          return { $Name, ...this.typed(parameter) };
        }),
      }),
      ...(returnType && { $ReturnType: this.typed(returnType) }),
    };
  }

  private readContainer(element: Element, name: string): Item {
    const operation = (one: Element) => this.named(one, 'Action', 'Function', 'EntitySet');
    // Entity sets name their type in EntityType and singletons in Type, hence the fallback.
    // Binding paths can hold type casts and targets a container name, so both are resolved.
    const resource = (one: Element) => {
      const bindings = childrenOf(one, 'NavigationPropertyBinding').map((binding) => [
        this.aliases.resolve(attribute(binding, 'Path')),
        this.aliases.resolve(attribute(binding, 'Target')),
      ]);
      return {
        $Type: this.aliases.resolve(attribute(one, 'EntityType') || attribute(one, 'Type')),
        ...(bindings.length > 0 && { $NavigationPropertyBinding: Object.fromEntries(bindings) }),
      };
    };

    this.annotate(element, name);
    return {
      $kind: 'EntityContainer',
      ...this.named(element, 'Extends'),
      ...this.members(element, name, 'EntitySet', resource),
      ...this.members(element, name, 'Singleton', resource),
      ...this.members(element, name, 'ActionImport', operation),
      ...this.members(element, name, 'FunctionImport', operation),
    };
  }

  /** Members without a value count on from the one before. */
  private readEnumeration(element: Element, name: string): Item {
    let next = 0;
    const members = childrenOf(element, 'Member').map((member) => {
      // An explicit value also moves the count: members A, B with Value 5 and C give 0, 5 and 6.
      const value = Number(member.getAttribute('Value') ?? next);
      next = value + 1;
      this.annotate(member, `${name}/${attribute(member, 'Name')}`);
      return [attribute(member, 'Name'), value];
    });

    this.annotate(element, name);
    return {
      $kind: 'EnumType',
      ...this.flags(element, 'IsFlags'),
      ...this.named(element, 'UnderlyingType'),
      ...Object.fromEntries(members),
    };
  }

  // what the elements have in common

  /** The children of a kind by name, each with its annotations. */
  private members(
    element: Element,
    owner: string,
    $kind: string,
    read: (child: Element) => Item,
  ): Item {
    // Forbidden names are dropped before reading, so they leave neither a member nor annotations.
    const entries = childrenOf(element, $kind)
      .map((child) => [attribute(child, 'Name'), child] as const)
      .filter(([name]) => !isForbiddenName(name));

    return Object.fromEntries(
      entries.map(([name, child]) => {
        this.annotate(child, `${owner}/${name}`);
        return [name, { $kind, ...read(child) }];
      }),
    );
  }

  private annotate(element: Element, target: string, qualifier?: string | null): void {
    // Annotations of one target may stand inside its element and in separate Annotations blocks,
    // so terms already collected are extended, not replaced. Object.hasOwn keeps an inherited name
    // such as constructor from passing for a known target.
    const terms: Item = Object.hasOwn(this.annotations, target) ? this.annotations[target]! : {};
    expressions.readAnnotations(element, this.aliases, terms, '', qualifier);
    // readAnnotations fills the terms in place. A target without terms gets no entry, so that
    // readSchema can tell by the keys whether there are annotations.
    if (Object.keys(terms).length > 0 && !isForbiddenName(target)) {
      this.annotations[target] = terms;
    }
  }

  /** The type and its facets. */
  private typed(element: Element): Item {
    // Resolving leaves the parentheses alone, so Collection(self.Item) becomes
    // Collection(shop.Item), and then $Type shop.Item with $isCollection. A type definition has an
    // UnderlyingType in place of a Type and gets no $Type.
    const type = this.aliases.resolve(attribute(element, 'Type'));
    const [, itemType] = /^Collection\((.+)\)$/.exec(type) ?? [];
    const result: Item = {
      ...(itemType && { $isCollection: true }),
      ...(type && { $Type: itemType ?? type }),
      ...this.named(element, 'UnderlyingType'),
    };

    for (const [name, read] of Object.entries(FACETS)) {
      // Only an absent attribute is skipped before it is read; Nullable false, Scale 0 and an
      // empty DefaultValue are values and are kept.
      const text = element.getAttribute(name);
      const value = text === null ? undefined : read(text);
      if (value !== undefined) {
        result[`$${name}`] = value;
      }
    }
    return result;
  }

  /** Attributes that hold names or paths. */
  private named(element: Element, ...names: string[]): Item {
    const present = names.filter((name) => element.hasAttribute(name));
    return Object.fromEntries(
      present.map((name) => [`$${name}`, this.aliases.resolve(attribute(element, name))]),
    );
  }

  private flags(element: Element, ...names: string[]): Item {
    // Only true is recorded, so a missing flag stands for false.
    const present = names.filter((name) => element.getAttribute(name) === 'true');
    return Object.fromEntries(present.map((name) => [`$${name}`, true]));
  }
}
export default V4MetadataConverter;
