/** A service's "$metadata" document as records. Each element of the schema is one, named as in the document. */

import type { AnnotationValue } from './readAnnotation.ts';

/** What stands at some place of the metadata: an element, a list of them or a text. */
// biome-ignore lint/suspicious/noExplicitAny: its reader knows which of them
export type MetadataValue = any;

/** An attribute of a foreign namespace. */
export interface Extension {
  name: string;
  namespace: string;
  value: MetadataValue;
}

export interface SchemaElement {
  name: string;
  /** Of the schema that holds it; set when it is looked up. */
  namespace?: string;
  extensions?: Extension[];
  [member: string]: MetadataValue;
}

export interface PropertyRef {
  name: string;
}

export interface Property extends SchemaElement {
  type: string;
}

export interface NavigationProperty extends SchemaElement {
  /** Qualified name of its association. */
  relationship: string;
  fromRole: string;
  toRole: string;
}

export interface StructuredType extends SchemaElement {
  /** Qualified name of the type from which it has the rest of its members. */
  baseType?: string;
  property?: Property[];
}

export interface EntityType extends StructuredType {
  /** Its qualified name; set when it is looked up. */
  entityType?: string;
  key?: { propertyRef: PropertyRef[] };
  navigationProperty?: NavigationProperty[];
  __navigationPropertiesMap?: Record<string, NavigationProperty>;
}

export interface AssociationEnd {
  role: string;
  /** Qualified name of an entity type. */
  type: string;
  /** "*" for many. */
  multiplicity: string;
}

interface Constrained {
  role: string;
  propertyRef: PropertyRef[];
}

export interface Association extends SchemaElement {
  end: AssociationEnd[];
  referentialConstraint?: { principal: Constrained; dependent: Constrained };
}

export interface EntitySet extends SchemaElement {
  /** Qualified name of its type. */
  entityType: string;
  __entityType?: EntityType;
}

export interface FunctionImport extends SchemaElement {
  entitySet?: string;
  returnType?: string;
  httpMethod?: string;
  parameter?: Property[];
}

export interface EntityContainer extends SchemaElement {
  entitySet?: EntitySet[];
  functionImport?: FunctionImport[];
}

export interface AnnotationTarget {
  /** Qualified name of a type, "/", and the name of a property. */
  target: string;
  qualifier?: string;
  annotation?: Annotation[];
}

export interface Annotation {
  /** Followed by "#" and a qualifier where there is one. */
  term: string;
  value: AnnotationValue;
}

export interface Schema {
  namespace: string;
  entityType?: EntityType[];
  complexType?: StructuredType[];
  association?: Association[];
  entityContainer?: EntityContainer[];
  annotations?: AnnotationTarget[];
  [member: string]: MetadataValue;
}

export interface MetadataDocument {
  dataServices: { schema: Schema[]; [member: string]: MetadataValue };
  /** What the document binds to the prefix of our own attributes; nothing where it does not. */
  extensionNamespace?: string;
  [member: string]: MetadataValue;
}
