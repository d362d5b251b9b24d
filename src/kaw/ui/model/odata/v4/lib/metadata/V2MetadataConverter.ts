/**
 * Turns the metadata of an OData 2.0 service into the form of a newer one: associations become navigation
 * properties that know their partners, and function imports operations.
 */

import isForbiddenName from '../../../../../../base/util/isForbiddenName.ts';
import type { MetadataValue } from '../queryOptions.ts';
import { Aliases } from './Aliases.ts';
import elements from './elements.ts';
import type { Scope } from './Scope.ts';

type Item = Record<string, MetadataValue>;

const { attribute, below, childrenOf } = elements;

/** The names of types that have changed since. */
const NEW_TYPES: Record<string, string> = {
  'Edm.DateTime': 'Edm.DateTimeOffset',
  'Edm.Float': 'Edm.Double',
  'Edm.Time': 'Edm.TimeOfDay',
};

/**
 * All results come from convertXMLMetadata: it first fills the three fields from the whole
 * document, and the private readers then resolve aliases and look up types and associations there.
 * The fields are unset before the first call and replaced by each later one, so no reader may run
 * outside a conversion.
 */
export class V2MetadataConverter {
  private aliases!: Aliases;
  private associations!: Map<string, Element>;
  private types!: Map<string, Element>;

  convertXMLMetadata(document: Document, url: string): Scope {
    const root = elements.rootOf(document, url, /^1\.0$/);
    const schemas = below(root, 'DataServices', 'Schema');
    // Maps the children of one kind by qualified name across all schemas; if a name occurs twice,
    // the later element wins.
    const named = (kind: string) =>
      new Map(
        schemas.flatMap((schema) =>
          childrenOf(schema, kind).map((child): [string, Element] => [
            nameIn(schema, child),
            child,
          ]),
        ),
      );
    // These tables must be complete before a type is read: a navigation property may refer to an
    // association or type of a schema further down, and do so by alias.
    this.aliases = new Aliases(root);
    this.associations = named('Association');
    this.types = named('EntityType');

    const scope: Scope = { $Version: '4.0' };
    for (const schema of schemas) {
      scope[attribute(schema, 'Namespace')] = { $kind: 'Schema' };
      for (const type of childrenOf(schema, 'EntityType', 'ComplexType')) {
        scope[nameIn(schema, type)] = this.readType(type);
      }
      for (const container of childrenOf(schema, 'EntityContainer')) {
        this.readContainer(schema, container, scope);
      }
    }
    return scope;
  }

  /**
   * $Key is left out if the type declares none itself, as with a derived type that has its key
   * from $BaseType.
   */
  private readType(element: Element): Item {
    const keys = below(element, 'Key', 'PropertyRef').map((key) => attribute(key, 'Name'));
    return {
      $kind: element.localName,
      ...this.named(element, 'BaseType'),
      ...(keys.length > 0 && { $Key: keys }),
      ...byName(childrenOf(element, 'Property'), (property) => ({
        $kind: 'Property',
        ...this.typed(property),
      })),
      ...byName(childrenOf(element, 'NavigationProperty'), (property) => this.navigation(property)),
    };
  }

  /**
   * The property names only a relationship and two roles, so its type comes from the association's
   * end with the target role. With FromRole Order and ToRole Item, the end Item gives $Type, and
   * its multiplicity * gives $isCollection. If the association or the end is not found, $Type is
   * undefined and there is no partner.
   */
  private navigation(element: Element): Item {
    const relationship = this.aliases.resolve(attribute(element, 'Relationship'));
    const [from, to] = [attribute(element, 'FromRole'), attribute(element, 'ToRole')];
    const association = this.associations.get(relationship);
    const end = association && withRole(childrenOf(association, 'End'), to);
    const type = end && this.aliases.resolve(attribute(end, 'Type'));
    // The partner is the target type's property for the same relationship with the roles swapped.
    // The roles matter if a type is related to itself: both properties then belong to one type and
    // share the relationship.
    const partner = this.navigationsOf(type).find(
      (other) =>
        this.aliases.resolve(attribute(other, 'Relationship')) === relationship &&
        attribute(other, 'FromRole') === to &&
        attribute(other, 'ToRole') === from,
    );

    // Multiplicity 0..1 adds neither entry: the target is single and may be null.
    return {
      $kind: 'NavigationProperty',
      $Type: type,
      ...(end?.getAttribute('Multiplicity') === '*' && { $isCollection: true }),
      ...(end?.getAttribute('Multiplicity') === '1' && { $Nullable: false }),
      ...(partner && { $Partner: attribute(partner, 'Name') }),
      ...this.constraint(association, from),
    };
  }

  /**
   * Covers what the type declares itself, not what its base type does; an unknown or undefined
   * type name gives an empty list.
   */
  private navigationsOf(typeName: string | undefined): Element[] {
    const type = this.types.get(typeName ?? '');
    return type ? childrenOf(type, 'NavigationProperty') : [];
  }

  /** The properties that hold the keys of the other end. */
  private constraint(association: Element | undefined, role: string): Item {
    const [constraint] = association ? childrenOf(association, 'ReferentialConstraint') : [];
    // Only the dependent end holds foreign keys, so for a property that starts at the principal
    // this finds nothing and the result stays empty.
    const dependent = constraint && withRole(childrenOf(constraint, 'Dependent'), role);
    if (!dependent) {
      return {};
    }
    // The two lists are paired by position: a dependent with OrderID, Pos and a principal with ID,
    // ItemNo give { OrderID: 'ID', Pos: 'ItemNo' }.
    const own = childrenOf(dependent, 'PropertyRef');
    const others = below(constraint!, 'Principal', 'PropertyRef');
    return {
      $ReferentialConstraint: Object.fromEntries(
        own.map((property, index) => [
          attribute(property, 'Name'),
          others[index] && attribute(others[index], 'Name'),
        ]),
      ),
    };
  }

  private readContainer(schema: Element, container: Element, scope: Scope): void {
    const associationSets = childrenOf(container, 'AssociationSet');
    const name = nameIn(schema, container);
    const imports = childrenOf(container, 'FunctionImport');

    for (const operation of imports) {
      // A function import describes its operation itself, so one is made from it under the
      // schema's namespace, as a list with a single overload; the import record below refers to it
      // by that name.
      scope[nameIn(schema, operation)] = [this.readOperation(operation)];
    }
    scope[name] = {
      $kind: 'EntityContainer',
      ...byName(childrenOf(container, 'EntitySet'), (set) => this.readSet(set, associationSets)),
      ...byName(imports, (operation) => {
        const kind = kindOf(operation);
        return {
          $kind: `${kind}Import`,
          [`$${kind}`]: nameIn(schema, operation),
          ...this.named(operation, 'EntitySet'),
        };
      }),
    };
    scope.$EntityContainer = name;
  }

  private readSet(set: Element, associationSets: Element[]): Item {
    const $Type = this.aliases.resolve(attribute(set, 'EntityType'));
    // Several association sets can belong to one association, so the one that counts has a
    // FromRole end that names this very set. For ToItems of Orders, with the ends Order in Orders
    // and Item in Items, the binding is { ToItems: 'Items' }. Without a match the property gets no
    // binding.
    const bindings = this.navigationsOf($Type).flatMap((property) => {
      const relationship = this.aliases.resolve(attribute(property, 'Relationship'));
      const target = associationSets
        .filter((one) => this.aliases.resolve(attribute(one, 'Association')) === relationship)
        .map((one) => childrenOf(one, 'End'))
        .find(
          (ends) =>
            withRole(ends, attribute(property, 'FromRole'))?.getAttribute('EntitySet') ===
            attribute(set, 'Name'),
        );
      const end = target && withRole(target, attribute(property, 'ToRole'));
      return end ? [[attribute(property, 'Name'), attribute(end, 'EntitySet')]] : [];
    });
    return {
      $kind: 'EntitySet',
      $Type,
      ...(bindings.length > 0 && { $NavigationPropertyBinding: Object.fromEntries(bindings) }),
    };
  }

  private readOperation(element: Element): Item {
    const parameters = childrenOf(element, 'Parameter');
    const returnType = element.getAttribute('ReturnType');
    return {
      $kind: kindOf(element),
      ...(parameters.length > 0 && {
        $Parameter: parameters.map((parameter) => ({
          $Name: attribute(parameter, 'Name'),
          ...this.typed(parameter),
        })),
      }),
      ...(returnType && { $ReturnType: this.typeOf(returnType) }),
    };
  }

  private typed(element: Element): Item {
    // Only plain digits count, so a MaxLength of Max gives no entry, while a Scale of 0 is kept
    // because the text is tested, not the number.
    const numbers = ['MaxLength', 'Precision', 'Scale'].flatMap((name) => {
      const text = element.getAttribute(name);
      return text && /^\d+$/.test(text) ? [[`$${name}`, Number(text)]] : [];
    });
    return {
      ...this.typeOf(attribute(element, 'Type')),
      ...(element.getAttribute('Nullable') === 'false' && { $Nullable: false }),
      ...Object.fromEntries(numbers),
    };
  }

  /**
   * Collection(Edm.DateTime) becomes { $isCollection: true, $Type: 'Edm.DateTimeOffset' }. The
   * alias is resolved before the lookup in NEW_TYPES, whose keys are whole names.
   */
  private typeOf(text: string): Item {
    const [, itemType] = /^Collection\((.+)\)$/.exec(text) ?? [];
    const type = this.aliases.resolve(itemType ?? text);
    return { ...(itemType && { $isCollection: true }), $Type: NEW_TYPES[type] ?? type };
  }

  /**
   * An absent or empty attribute gives an empty record, so that spreading it adds nothing.
   */
  private named(element: Element, name: string): Item {
    const text = element.getAttribute(name);
    return text ? { [`$${name}`]: this.aliases.resolve(text) } : {};
  }
}
export default V2MetadataConverter;

function nameIn(schema: Element, element: Element): string {
  return `${attribute(schema, 'Namespace')}.${attribute(element, 'Name')}`;
}

function byName(list: Element[], read: (element: Element) => Item): Item {
  return Object.fromEntries(
    list
      .filter((element) => !isForbiddenName(attribute(element, 'Name')))
      .map((element) => [attribute(element, 'Name'), read(element)]),
  );
}

function withRole(ends: Element[], role: string): Element | undefined {
  return ends.find((end) => attribute(end, 'Role') === role);
}

/** What only reads is a function. The attribute has a namespace, whose prefix can be any. */
function kindOf(operation: Element): 'Function' | 'Action' {
  const method = Array.from(operation.attributes).find(
    ({ localName }) => localName === 'HttpMethod',
  );
  // Without the attribute the import counts as reading; the comparison is exact, so a value other
  // than GET makes an action.
  return !method || method.value === 'GET' ? 'Function' : 'Action';
}
