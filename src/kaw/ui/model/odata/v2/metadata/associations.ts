/** How entity types hang together: where navigation properties lead, and which values both ends share. */
import type { ODataMetadata } from '../../ODataMetadata.ts';
import type { Association, AssociationEnd, EntityType, NavigationProperty } from './types.ts';

export interface PropertyLink {
  /** The navigation property. */
  name: string;
  entitySet: string | undefined;
  /** The properties of the target that the linked ones repeat. */
  keys: string[];
}

const associations = {
  /** Where a navigation property leads to. */
  findEnd(metadata: ODataMetadata, type: EntityType, name: string): AssociationEnd | null {
    const property = metadata._getNavigationProperty(type, name);
    return (property && associations.endOf(metadata, property)) ?? null;
  },

  endOf(metadata: ODataMetadata, property: NavigationProperty): AssociationEnd | undefined {
    return find(metadata, property)?.end.find(({ role }) => role === property.toRole);
  },

  /** Which properties of the far entity hold the values of which properties of this one. */
  mapConstraint(metadata: ODataMetadata, type: EntityType, name: string): Record<string, string> {
    const property = metadata._getNavigationProperty(type, name);
    const constraint = property && find(metadata, property)?.referentialConstraint;
    if (!constraint || constraint.principal.role !== property.fromRole) {
      return {};
    }
    const { principal, dependent } = constraint;
    return Object.fromEntries(
      principal.propertyRef.map((reference, index) => [
        reference.name,
        dependent.propertyRef[index]?.name,
      ]),
    );
  },

  /** The navigation property whose target a property names with its value. */
  findLink(
    metadata: ODataMetadata,
    type: EntityType,
    propertyName: string,
  ): PropertyLink | undefined {
    for (const property of metadata._getMembers(type, 'navigationProperty')) {
      const constraint = find(metadata, property)?.referentialConstraint;
      const isHere = constraint?.dependent.role === property.fromRole;
      if (isHere && constraint.dependent.propertyRef.some(({ name }) => name === propertyName)) {
        const target = metadata._getEntityTypeByNavPropertyObject(property);
        return {
          name: property.name,
          entitySet: target ? metadata._getEntitySetByType(target)?.name : undefined,
          keys: constraint.principal.propertyRef.map(({ name }) => name),
        };
      }
    }
    return undefined;
  },
};
export default associations;

function find(
  metadata: ODataMetadata,
  { relationship }: NavigationProperty,
): Association | undefined {
  const { namespace, name } = metadata._splitName(relationship);
  return metadata._getObjectMetadata('association', name, namespace);
}
