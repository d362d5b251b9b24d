/**
 * Follows one path through the metadata: "Orders/Items/Price@Measures.Unit/$Path", say. Each step leads to a
 * place, which knows its element and under what names the element is annotated. A path that leads nowhere
 * gives nothing.
 */

import Log from '../../../../../base/Log.ts';
import isForbiddenName from '../../../../../base/util/isForbiddenName.ts';
import type { Scope } from '../lib/metadata/Scope.ts';
import type { MetadataValue } from '../lib/queryOptions.ts';
import operations, { type Overload } from './operations.ts';
import { type GetSchema, SchemaChildren } from './SchemaChildren.ts';

export interface PathContext {
  getSchema: GetSchema;
  /** Calls what a segment like "@@name(1)" names. */
  compute(call: string, value: unknown, details: ElementDetails, warn: Warn): unknown;
}

export interface ElementDetails {
  schemaChildName?: string;
  overload?: Overload;
}

export type Warn = (...text: string[]) => void;

interface Place {
  value: MetadataValue;
  /** The type, operation or container that the element is, or lies in. */
  schemaChildName?: string;
  /** The names by which the element can be annotated, the most exact first. */
  targets?: string[];
  /** For an operation: the types from which it was reached, if that is known; null for none. */
  bindingTypes?: string[] | null;
  /** For a parameter or a result. */
  operation?: Place;
  /** What is read of an element has its name, and can be a path that leads on from there. */
  fact?: { name: string; owner: Place };
}

/** The name by which an element is annotated. */
const TARGET = '@$zt5.target';

const NOWHERE: Place = { value: undefined };

/** Names of facts whose texts are paths below the element's type. */
const RELATIVE_PATHS = [
  '$AnnotationPath',
  '$ModelElementPath',
  '$NavigationPropertyPath',
  '$Path',
  '$PropertyPath',
];
const BINDINGS = '$NavigationPropertyBinding';
/** Texts that name something of the whole service. */
const NAMES = [
  '$Action',
  '$BaseType',
  '$EntityContainer',
  '$EntitySet',
  '$Function',
  '$Type',
  BINDINGS,
];

export class PathEvaluation {
  private readonly scope: Scope;
  /** The whole path, for messages. */
  private readonly path: string;
  private readonly context: PathContext;
  private readonly children: SchemaChildren;
  private readonly isTargetWanted: boolean;
  /** What is being followed: the path, or a path that it has met. */
  private following: string | undefined;
  private isNested = false;

  constructor(scope: Scope, path: string, context: PathContext) {
    this.scope = scope;
    this.path = path;
    this.context = context;
    // to name something, no document is read
    this.isTargetWanted = path.endsWith(TARGET);
    this.children = new SchemaChildren(
      scope,
      this.isTargetWanted ? () => undefined : context.getSchema,
      (level, ...text) => this.log(level, ...text),
    );
  }

  /** Throws a `Waiting` when a referenced schema is not there yet. */
  evaluate(): unknown {
    return this.walk({ value: this.scope }, this.path.slice(1)).value;
  }

  private walk(start: Place, path: string): Place {
    this.following = path;
    return path.split('/').reduce((place, segment) => this.step(place, segment), start);
  }

  private step(place: Place, segment: string): Place {
    if (place.value === undefined || place.value === null) {
      return NOWHERE;
    }
    if (place.fact) {
      return this.stepInFact(place, segment);
    }
    const at = segment.indexOf('@');
    if (at < 0) {
      return this.enter(place, segment);
    }
    if (at > 0) {
      return this.annotation(this.enter(place, segment.slice(0, at)), segment.slice(at));
    }
    return this.annotation(segment.startsWith('@@') ? place : this.typeOrSelf(place), segment);
  }

  // elements

  private enter(place: Place, name: string): Place {
    if (place.value === this.scope) {
      return this.enterFromRoot(place, name);
    }
    if (place.value?.$kind?.endsWith('Import') && !Object.hasOwn(place.value, name)) {
      return this.enter(this.operationOf(place), name);
    }
    if (name === '') {
      return this.typeOf(place);
    }
    if (name.includes('.')) {
      return this.schemaChild(name, this.typeNamesOf(place));
    }
    if (operations.isOperation(place.value)) {
      return this.enterOperation(place, name);
    }
    if (name.startsWith('$')) {
      const owner = Object.hasOwn(place.value, name) ? place : this.typeOf(place);
      return this.factOf(owner, name);
    }
    return this.member(this.typeOf(place), name);
  }

  private enterFromRoot(root: Place, name: string): Place {
    if (name.includes('.')) {
      return this.schemaChild(name);
    }
    if (name.startsWith('$')) {
      return this.factOf(root, name);
    }
    const { $EntityContainer } = this.scope;
    const container = $EntityContainer ? this.schemaChild($EntityContainer) : NOWHERE;
    return name === '' ? container : this.member(container, name);
  }

  /** A parameter, or else something of the result. */
  private enterOperation(place: Place, name: string): Place {
    const overloads = this.overloadsOf(place);
    if (name === '$Parameter') {
      return place;
    }
    if (/^\d+$/.test(name)) {
      return this.factOf(place, name);
    }
    const part =
      name === '$ReturnType'
        ? overloads[0]?.$ReturnType
        : overloads
            .flatMap(({ $Parameter = [] }) => $Parameter)
            .find(({ $Name }) => $Name === name);
    if (part) {
      return {
        value: part,
        schemaChildName: place.schemaChildName,
        targets: place.targets!.map((target) => `${target}/${name}`),
        operation: place,
      };
    }
    // entities are answered as the rows of "value"
    const isList = name === 'value' && this.overloadOf(place)?.$ReturnType?.$isCollection;
    return isList
      ? this.enterOperation(place, '$ReturnType')
      : this.member(this.typeOf(place), name);
  }

  /** Of a type or a container. */
  private member({ value, schemaChildName = '' }: Place, name: string): Place {
    if (!value || !Object.hasOwn(value, name)) {
      return NOWHERE;
    }
    const owners = value.$BaseType
      ? this.children.withBaseTypes(schemaChildName)
      : [schemaChildName];
    const declaring = owners.findLastIndex((owner) => Object.hasOwn(this.scope[owner], name));
    const targets = owners.slice(0, declaring + 1).map((owner) => `${owner}/${name}`);
    return { value: value[name], schemaChildName, targets };
  }

  /** The type of an element; types and containers themselves; of an operation, that of its result. */
  private typeOf(place: Place): Place {
    const { value } = place;
    if (operations.isOperation(value)) {
      const returnType = this.overloadOf(place)?.$ReturnType;
      return returnType ? this.typeOf({ value: returnType }) : NOWHERE;
    }
    const type: string | undefined = value?.$Type;
    if (!type) {
      return place;
    }
    return type.startsWith('Edm.') ? NOWHERE : this.schemaChild(type);
  }

  /** What an annotation behind a slash belongs to. */
  private typeOrSelf(place: Place): Place {
    if (place.value === this.scope) {
      return this.enterFromRoot(place, '');
    }
    const { value } = place;
    if (operations.isOperation(value)) {
      return place;
    }
    if (value.$kind?.endsWith('Import')) {
      return this.operationOf(place);
    }
    return value.$Type?.startsWith('Edm.') ? place : this.typeOf(place);
  }

  private operationOf({ value }: Place): Place {
    return this.schemaChild(value.$Action ?? value.$Function, null);
  }

  private schemaChild(name: string, bindingTypes?: string[] | null): Place {
    const value = this.children.getComplete(name);
    if (operations.isOperation(value)) {
      const place: Place = { value, schemaChildName: name, bindingTypes };
      return { ...place, targets: operations.getTargets(name, this.overloadOf(place)) };
    }
    if (value === undefined) {
      if (!this.isTargetWanted) {
        this.log('warning', 'Unknown qualified name ', name);
      }
      return NOWHERE;
    }
    return { value, schemaChildName: name, targets: [name] };
  }

  /** The types on which an operation behind the place is called. */
  private typeNamesOf({ value, schemaChildName }: Place): string[] | undefined {
    const name = value.$Type ?? (/^(Entity|Complex)Type$/.test(value.$kind) && schemaChildName);
    return name && !name.startsWith('Edm.') ? this.children.withBaseTypes(name) : undefined;
  }

  private overloadsOf({ value, bindingTypes }: Place): Overload[] {
    return bindingTypes === undefined ? value : operations.fitting(value, bindingTypes);
  }

  private overloadOf(place: Place): Overload | undefined {
    const overloads = this.overloadsOf(place);
    return overloads.length === 1 ? overloads[0] : undefined;
  }

  // annotations

  private annotation(place: Place, text: string): Place {
    if (place.value === undefined || place.value === null) {
      return NOWHERE;
    }
    if (place.fact && typeof place.value === 'string' && !text.startsWith('@@')) {
      return this.annotation(this.follow(place), text);
    }
    if (text.startsWith('@@')) {
      return this.computed(place, text.slice(2));
    }

    const computedAt = text.indexOf('@@', 1);
    const term = computedAt < 0 ? text : text.slice(0, computedAt);
    const annotated: Place = {
      value: this.readTerm(place, term),
      fact: { name: term, owner: place },
    };
    return computedAt < 0 ? annotated : this.annotation(annotated, text.slice(computedAt));
  }

  private readTerm(place: Place, term: string): unknown {
    const { value, schemaChildName, targets = [] } = place;
    const annotations = this.scope.$Annotations ?? {};

    switch (term) {
      case '@$zt5.overload':
        return operations.isOperation(value) ? this.overloadsOf(place) : undefined;
      case TARGET:
        return targets.find((target) => Object.hasOwn(annotations, target)) ?? targets.at(-1);
      case '@kawui.name':
        return targets[0] === schemaChildName || operations.isOperation(value)
          ? schemaChildName
          : targets[0]?.split('/').pop();
    }
    const operation = operations.isOperation(value) ? place : place.operation;
    if (operation && operation.bindingTypes !== undefined) {
      const { length } = this.overloadsOf(operation);
      if (length !== 1) {
        this.log('warning', 'Expected a single overload, but found ', String(length));
        return undefined;
      }
    }

    const found = targets
      .filter((target) => Object.hasOwn(annotations, target))
      .map((target) => annotations[target]!);
    if (term === '@') {
      return found.length > 0 ? Object.assign({}, ...found.toReversed()) : undefined;
    }
    return found.find((terms) => Object.hasOwn(terms, term))?.[term];
  }

  private computed(place: Place, call: string): Place {
    const warn: Warn = (...text) => this.log('warning', ...text);
    const at = call.indexOf('@');
    if (at >= 0) {
      warn('Unsupported path after ', `@@${call.slice(0, at)}`);
      return NOWHERE;
    }
    // the service has written the path that is followed, and calls no functions of the page
    if (this.isNested) {
      warn('No function can be called by the path of an annotation');
      return NOWHERE;
    }
    const element = place.fact?.owner ?? place;
    const details: ElementDetails = { schemaChildName: element.schemaChildName };
    if (operations.isOperation(element.value)) {
      details.overload = this.overloadOf(element);
    }
    const value = this.context.compute(call, place.value, details, warn);
    return { value, fact: { name: '@@', owner: element } };
  }

  // facts

  private factOf(owner: Place, name: string): Place {
    const { value } = owner;
    const isOwn = value !== null && typeof value === 'object' && Object.hasOwn(value, name);
    if (!isOwn || isForbiddenName(name)) {
      return NOWHERE;
    }
    // the members of some facts are paths of the same kind
    const kind = owner.fact?.name === BINDINGS ? BINDINGS : name;
    return { value: value[name], fact: { name: kind, owner: owner.fact?.owner ?? owner } };
  }

  private stepInFact(place: Place, segment: string): Place {
    if (typeof place.value === 'string') {
      return this.step(this.follow(place), segment);
    }
    if (segment.startsWith('@@')) {
      return this.annotation(place, segment);
    }
    const at = segment.indexOf('@');
    if (at > 0 && !Object.hasOwn(place.value, segment)) {
      return this.annotation(this.factOf(place, segment.slice(0, at)), segment.slice(at));
    }
    const found = this.factOf(place, segment);
    // parameters and results are elements, however they were reached
    return found === NOWHERE && place.value.$Type
      ? this.enter({ value: place.value }, segment)
      : found;
  }

  /** Goes to where a text leads; but not further, if it leads through another such text. */
  private follow({ value, fact }: Place): Place {
    const { name, owner } = fact!;
    const isRelative = RELATIVE_PATHS.includes(name) || name === '$Partner';
    if (!isRelative && !NAMES.includes(name)) {
      return NOWHERE;
    }
    if (this.isNested) {
      this.log('warning', 'Invalid recursion');
      return NOWHERE;
    }

    const outer = this.following!;
    this.isNested = true;
    const start = isRelative ? this.startOf(owner, name) : { value: this.scope };
    const end = value === '' ? start : this.walk(start, value);
    this.isNested = false;
    this.following = outer;
    return end;
  }

  /** Paths in annotations of a property start where it lies; those of a set in its type. */
  private startOf(owner: Place, name: string): Place {
    const { value, schemaChildName, targets } = owner;
    const isMember =
      targets?.[0] !== schemaChildName && !/^(EntitySet|Singleton)$/.test(value.$kind);
    return isMember && name !== '$Partner' && schemaChildName
      ? this.schemaChild(schemaChildName)
      : this.typeOrSelf(owner);
  }

  private log(level: 'debug' | 'warning', ...text: string[]): void {
    const place = this.following === undefined ? '' : ` at /${this.following}`;
    Log[level](text.join('') + place, this.path, 'kaw.ui.model.odata.v4.ODataMetaModel');
  }
}
export default PathEvaluation;
