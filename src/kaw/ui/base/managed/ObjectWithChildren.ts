/**
 * The place of a managed object among others: the children that it owns in its aggregations, its
 * parent, and associations, which only name other objects by their ids.
 */
import assert from '../../../base/assert.ts';
import future from '../../../base/future.ts';
import ObjectPath from '../../../base/util/ObjectPath.ts';
import { BaseObject } from '../BaseObject.ts';
import { DataType } from '../DataType.ts';
import type { ManagedObject } from '../ManagedObject.ts';
import type { AggregationInfo } from '../metadata/AggregationInfo.ts';
import { ObjectWithProperties } from './ObjectWithProperties.ts';

/** An object that offers its children's aggregation as its own, though another one holds them. */
export interface DeclaringParent {
  parent: ManagedObject;
  aggregationName: string;
}

/** A child, or a plain value in an aggregation that also takes those. */
export type Child = any;

export abstract class ObjectWithChildren extends ObjectWithProperties {
  /** Children by aggregation: one child for 0..1, a list for 0..n. */
  declare mAggregations: Record<string, any>;
  /** Ids by association: one id for 0..1, a list for 0..n. */
  declare mAssociations: Record<string, any>;
  /** Children in aggregations that are forwarded: another object holds them. */
  declare mForwardedAggregations: Record<string, any>;

  declare oParent: ManagedObject | null;
  /** The parent's aggregation that holds this object; null for an inner part of the parent. */
  declare sParentAggregationName: string | null;
  /** Set while this object is in a forwarded aggregation, the outermost declaring object first. */
  declare aDeclaringParents: DeclaringParent[] | undefined;
  declare _bIsMoving: boolean;
  declare _bIsBeingDestroyed: boolean;

  abstract getId(): string;
  /** The object has a new parent: models and contexts may have changed. */
  abstract _onAttached(): void;
  abstract _onDetached(): void;

  // parent

  getParent(): ManagedObject | null {
    return this.oParent;
  }

  override getEventingParent(): ManagedObject | null {
    return this.oParent;
  }

  /**
   * Called by the parent's aggregation operations. With a null aggregation name this object becomes
   * an inner part of the parent: owned, but in none of its aggregations.
   */
  setParent(
    parent: ManagedObject | null,
    aggregationName: string | null = null,
    suppressInvalidate?: boolean,
  ): this {
    if (!parent) {
      this._leaveParent();
      return this;
    }

    this.detachFromParent();
    this.oParent = parent;
    this.sParentAggregationName = aggregationName;
    for (const declaring of this.aDeclaringParents ?? []) {
      addForwardedChild(declaring, this);
    }
    this._onAttached();
    if (!suppressInvalidate && !parent.isInvalidateSuppressed()) {
      parent.invalidate(this);
    }
    return this;
  }

  /** Takes this object out of its parent for a new one: models and bindings stay until then. */
  detachFromParent(): void {
    const { oParent, sParentAggregationName } = this;
    if (!oParent) {
      return;
    }

    this._bIsMoving = true;
    try {
      if (sParentAggregationName) {
        oParent._removeChild(this as any, sParentAggregationName);
      }
      this._leaveParent();
    } finally {
      this._bIsMoving = false;
    }
  }

  _leaveParent(): void {
    if (!this.oParent) {
      return;
    }
    this.oParent = null;
    this.sParentAggregationName = null;
    for (const declaring of this.aDeclaringParents ?? []) {
      removeForwardedChild(declaring, this);
    }
    this.aDeclaringParents = undefined;
    if (!this._bIsMoving && !this._bIsBeingDestroyed) {
      this._onDetached();
    }
  }

  /** Something here, or in the given child, needs to be rendered again. */
  invalidate(_origin?: object): void {
    const { oParent } = this;
    if (oParent && !oParent.isInvalidateSuppressed()) {
      oParent.invalidate(this);
    }
  }

  // aggregations

  /** The child, or a list of the children; the default value (else null) while there are none. */
  getAggregation(name: string, defaultValue: any = null): any {
    const forwarder = this._classMetadata.getAggregationForwarder(name);
    const content = forwarder ? forwarder.get(this as any) : this.mAggregations[name];
    return Array.isArray(content) ? content.slice() : (content ?? defaultValue);
  }

  /** Sets the child of a 0..1 aggregation. The former child is given back, not destroyed. */
  setAggregation(name: string, value: Child, suppressInvalidate?: boolean): this {
    const child = this.validateAggregation(name, value, false);
    const forwarder = this._classMetadata.getAggregationForwarder(name);
    const former = forwarder ? forwarder.get(this as any) : this.mAggregations[name];
    if ((former ?? null) === (child ?? null)) {
      return this;
    }
    this._beforeRemoval(former, suppressInvalidate);
    return this._change(suppressInvalidate, () => {
      if (forwarder) {
        forwarder.set(this as any, child);
        return this;
      }

      if (former !== undefined) {
        delete this.mAggregations[name];
        release(former);
        this._observer?.aggregationChange(this as any, name, 'remove', former);
      }
      if (child !== null && child !== undefined) {
        (child as ManagedObject).detachFromParent?.();
        this.mAggregations[name] = child;
        this._adopt(name, child);
      }
      return this._invalidateUnlessSuppressed();
    });
  }

  /** Appends a child to a 0..n aggregation. */
  addAggregation(name: string, value: Child, suppressInvalidate?: boolean): this {
    return this._insertChild(name, value, Number.POSITIVE_INFINITY, suppressInvalidate);
  }

  /** An index outside the list stands for its nearer end. */
  insertAggregation(name: string, value: Child, index: number, suppressInvalidate?: boolean): this {
    return this._insertChild(name, value, index, suppressInvalidate);
  }

  _insertChild(name: string, value: Child, index: number, suppressInvalidate?: boolean): this {
    const child = this.validateAggregation(name, value, true);
    if (child === null || child === undefined) {
      return this;
    }
    return this._change(suppressInvalidate, () => {
      const forwarder = this._classMetadata.getAggregationForwarder(name);
      if (forwarder) {
        if (index === Number.POSITIVE_INFINITY) {
          forwarder.add(this as any, child);
        } else {
          forwarder.insert(this as any, child, index);
        }
        return this;
      }

      (child as ManagedObject).detachFromParent?.();
      const children = (this.mAggregations[name] ??= []) as Child[];
      children.splice(Math.max(0, index || 0), 0, child);
      this._adopt(name, child);
      return this._invalidateUnlessSuppressed();
    });
  }

  /** Answers the removed child of a 0..n aggregation, or null where there is no such child. */
  removeAggregation(
    name: string,
    child: Child | string | number,
    suppressInvalidate?: boolean,
  ): Child | null {
    const forwarder = this._classMetadata.getAggregationForwarder(name);
    if (forwarder) {
      return forwarder.remove(this as any, child) ?? null;
    }

    const children = this.mAggregations[name] as Child[] | undefined;
    const index = Array.isArray(children) ? findIndex(children, child) : -1;
    if (!children?.[index]) {
      return null;
    }
    this._beforeRemoval(children[index], suppressInvalidate);
    return this._change(suppressInvalidate, () => {
      const [removed] = children.splice(index, 1);
      release(removed);
      this._observer?.aggregationChange(this as any, name, 'remove', removed);
      this._invalidateUnlessSuppressed();
      return removed;
    });
  }

  /** Answers the former children of a 0..n aggregation, which live on. */
  removeAllAggregation(name: string, suppressInvalidate?: boolean): Child[] {
    const forwarder = this._classMetadata.getAggregationForwarder(name);
    if (forwarder) {
      return forwarder.removeAll(this as any);
    }

    const children = this.mAggregations[name] as Child[] | undefined;
    if (!children) {
      return [];
    }
    this._beforeRemoval(children, suppressInvalidate);
    delete this.mAggregations[name];
    return this._change(suppressInvalidate, () => {
      for (const child of children) {
        release(child);
        this._observer?.aggregationChange(this as any, name, 'remove', child);
      }
      if (children.length) {
        this._invalidateUnlessSuppressed();
      }
      return children;
    });
  }

  /** The position in a 0..n aggregation; -2 for the child of a 0..1 aggregation, -1 for others. */
  indexOfAggregation(name: string, child: Child): number {
    const forwarder = this._classMetadata.getAggregationForwarder(name);
    if (forwarder) {
      return forwarder.indexOf(this as any, child);
    }
    const content = this.mAggregations[name];
    if (Array.isArray(content)) {
      return content.indexOf(child);
    }
    return content !== undefined && content === child ? -2 : -1;
  }

  /** Destroys the children, the last one first. */
  destroyAggregation(name: string, suppressInvalidate?: boolean | string): this {
    const forwarder = this._classMetadata.getAggregationForwarder(name);
    if (forwarder) {
      return forwarder.destroy(this as any) as any;
    }

    const content = this.mAggregations[name];
    if (content === undefined || content === null) {
      return this;
    }
    delete this.mAggregations[name];
    const children = Array.isArray(content) ? content : [content];
    if (!children.length) {
      return this;
    }
    this._beforeRemoval(content, suppressInvalidate);
    return this._change(suppressInvalidate, () => {
      for (const child of children.slice().reverse()) {
        // plain values just go
        if (child instanceof ObjectWithChildren) {
          child.destroy(suppressInvalidate);
        }
        this._observer?.aggregationChange(this as any, name, 'remove', child);
      }
      return this._invalidateUnlessSuppressed();
    });
  }

  /** Answers the child if the aggregation may hold it, and throws otherwise. */
  validateAggregation(
    name: string,
    child: Child,
    multiple: boolean,
    omitForwarding?: boolean,
  ): Child {
    const info = this._classMetadata.getManagedAggregation(name);
    if (!info) {
      throw new Error(`Aggregation "${name}" does not exist in ${this}`);
    }
    if (info.multiple !== multiple) {
      throw new Error(
        `Aggregation '${name}' of ${this} used with wrong cardinality (declared as ${info.multiple ? '0..n' : '0..1'})`,
      );
    }
    const target = !omitForwarding && info._forwarder?.getTarget(this as any);
    if (target) {
      const targetInfo = info._forwarder!.targetInfo(target);
      target.validateAggregation(targetInfo.name, child, targetInfo.multiple);
    }

    if (!accepts(info, child)) {
      const message = `"${child}" is not valid for aggregation "${name}" of ${this}`;
      if (!DataType.isInterfaceType(info.type)) {
        throw new Error(message);
      }
      assert(false, message);
    }
    return child;
  }

  /** Takes a child out through the accessors, so that classes that override them see it. */
  _removeChild(child: ManagedObject, name: string | null, suppressInvalidate?: boolean): void {
    if (!name) {
      future.errorThrows(`${this}: Cannot remove aggregated child without aggregation name.`);
      return;
    }

    this._change(suppressInvalidate, () => {
      const index = this.indexOfAggregation(name, child);
      const { _sMutator, _sRemoveMutator } = this._classMetadata.getManagedAggregation(name)!;
      const accessors = this as any;
      if (index === -2) {
        if (accessors[_sMutator]) {
          accessors[_sMutator](null);
        } else {
          this.setAggregation(name, null, suppressInvalidate);
        }
      } else if (index >= 0) {
        if (accessors[_sRemoveMutator]) {
          accessors[_sRemoveMutator](index);
        } else {
          this.removeAggregation(name, index, suppressInvalidate);
        }
      }
    });
  }

  /**
   * The children that the filter accepts, depth first. With `recursive` also those below children
   * that it rejects; with `includeTemplates` also the templates of bound aggregations.
   */
  findAggregatedObjects(
    recursive?: boolean,
    filter?: ((object: ManagedObject) => boolean) | null,
    includeTemplates?: boolean,
  ): ManagedObject[] {
    const accept = typeof filter === 'function' ? filter : undefined;
    const found: ManagedObject[] = [];

    function visit(object: any): void {
      if (!accept || accept(object)) {
        found.push(object);
      }
      if (recursive) {
        visitChildren(object);
      }
    }

    function visitChildren(object: ObjectWithChildren): void {
      if (includeTemplates) {
        for (const { template } of Object.values(object.mBindingInfos)) {
          if (template) {
            visit(template);
          }
        }
      }
      for (const content of Object.values(object.mAggregations)) {
        if (Array.isArray(content)) {
          content.filter((child) => child instanceof ObjectWithChildren).forEach(visit);
        } else if (content instanceof ObjectWithChildren) {
          visit(content);
        }
      }
    }

    visitChildren(this);
    return found;
  }

  // associations

  /** The id, or a list of the ids; the default value (else null) while there are none. */
  getAssociation(name: string, defaultValue: any = null): any {
    const ids = this.mAssociations[name];
    return Array.isArray(ids) ? ids.slice() : (ids ?? defaultValue);
  }

  setAssociation(
    name: string,
    target: string | ManagedObject | null,
    suppressInvalidate?: boolean,
  ): this {
    const id = toId(target);
    const former = this.mAssociations[name];
    if (id === former) {
      return this;
    }

    if (former) {
      delete this.mAssociations[name];
      this._observer?.associationChange(this as any, name, 'remove', former);
    }
    if (id) {
      this.mAssociations[name] = id;
      this._observer?.associationChange(this as any, name, 'insert', id);
    }
    return this._invalidateUnlessSuppressed(suppressInvalidate);
  }

  addAssociation(name: string, target: string | ManagedObject, suppressInvalidate?: boolean): this {
    const id = toId(target);
    if (!id) {
      return this;
    }
    (this.mAssociations[name] ??= []).push(id);
    this._observer?.associationChange(this as any, name, 'insert', id);
    return this._invalidateUnlessSuppressed(suppressInvalidate);
  }

  /** Answers the removed id of a 0..n association, or null where there is no such id. */
  removeAssociation(
    name: string,
    target: string | ManagedObject | number,
    suppressInvalidate?: boolean,
  ): string | null {
    const ids = this.mAssociations[name] as string[] | undefined;
    const index = typeof target === 'number' ? target : (ids?.indexOf(toId(target)!) ?? -1);
    if (!ids?.[index]) {
      return null;
    }
    const [removed] = ids.splice(index, 1);
    this._observer?.associationChange(this as any, name, 'remove', removed);
    this._invalidateUnlessSuppressed(suppressInvalidate);
    return removed;
  }

  /** Empties a 0..n association and answers the former ids. */
  removeAllAssociation(name: string, suppressInvalidate?: boolean): string[] {
    const ids = this.mAssociations[name] as string[] | undefined;
    if (!ids) {
      return [];
    }
    delete this.mAssociations[name];
    for (const id of ids) {
      this._observer?.associationChange(this as any, name, 'remove', id);
    }
    this._invalidateUnlessSuppressed(suppressInvalidate);
    return ids;
  }

  // helpers

  /** Hook: a child, or a list of children, is about to leave an aggregation. */
  _beforeRemoval(_removed: unknown, _suppressInvalidate?: boolean | string): void {}

  /** Runs a change; with `suppress` nothing in it invalidates this object. */
  _change<Result>(suppress: boolean | string | undefined, change: () => Result): Result {
    if (!suppress) {
      return change();
    }
    this.iSuppressInvalidate++;
    try {
      return change();
    } finally {
      this.iSuppressInvalidate--;
    }
  }

  _adopt(name: string, child: Child): void {
    if (child instanceof ObjectWithChildren) {
      // the operation that attaches the child invalidates once, at its end
      child.setParent(this as any, name, true);
    }
    this._observer?.aggregationChange(this as any, name, 'insert', child);
  }

  _invalidateUnlessSuppressed(suppress?: boolean): this {
    if (!suppress && !this.isInvalidateSuppressed()) {
      this.invalidate();
    }
    return this;
  }
}
export default ObjectWithChildren;

function release(child: Child): void {
  if (child instanceof ObjectWithChildren) {
    child.setParent(null);
  }
}

function findIndex(children: Child[], child: Child | string | number): number {
  if (typeof child === 'number') {
    return child;
  }
  return typeof child === 'string'
    ? children.findIndex((entry) => entry.getId?.() === child)
    : children.indexOf(child);
}

function toId(target: string | ManagedObject | null | undefined): string | undefined {
  const id = target && typeof target === 'object' ? target.getId?.() : target;
  assert(
    id === null || id === undefined || typeof id === 'string',
    'an association takes an id, a managed object or null',
  );
  return typeof id === 'string' && id ? id : undefined;
}

function accepts(info: AggregationInfo, child: Child): boolean {
  const isEmpty = child === null || child === undefined;
  if (isEmpty && (!info.multiple || info.altTypes)) {
    return true;
  }
  if (BaseObject.isObjectA(child, info.type)) {
    return true;
  }
  if (info.altTypes?.some((type) => DataType.getType(type)?.isValid(child))) {
    return true;
  }
  const globalClass = ObjectPath.get(info.type);
  return typeof globalClass === 'function' && child instanceof globalClass;
}

function addForwardedChild(declaring: DeclaringParent, child: ObjectWithChildren): void {
  const { parent, aggregationName } = declaring;
  const children = parent.mForwardedAggregations;
  if (parent.getMetadata().getManagedAggregation(aggregationName)?.multiple) {
    (children[aggregationName] ??= []).push(child);
  } else {
    children[aggregationName] = child;
  }
}

function removeForwardedChild(declaring: DeclaringParent, child: ObjectWithChildren): void {
  const { parent, aggregationName } = declaring;
  const content = parent.mForwardedAggregations[aggregationName];
  if (content === child) {
    delete parent.mForwardedAggregations[aggregationName];
  } else if (Array.isArray(content)) {
    const index = content.indexOf(child);
    if (index >= 0) {
      content.splice(index, 1);
    }
  }
}
