/** The aggregations of a managed object: the children that it owns and destroys with itself. */

import assert from '../../../base/assert.ts';
import future from '../../../base/future.ts';
import ObjectPath from '../../../base/util/ObjectPath.ts';
import { BaseObject } from '../BaseObject.ts';
import { DataType } from '../DataType.ts';
import type { ManagedObject } from '../ManagedObject.ts';
import type { AggregationInfo } from '../metadata/AggregationInfo.ts';
import accessorsOf from '../metadata/accessorsOf.ts';
import { ObjectWithParent } from './ObjectWithParent.ts';

/** A child, or a plain value in an aggregation that also takes those. */
// biome-ignore lint/suspicious/noExplicitAny: each aggregation has a type of its own
export type Child = any;

export abstract class ObjectWithChildren extends ObjectWithParent {
  /** Children by aggregation: one child for 0..1, a list for 0..n. */
  declare mAggregations: Record<string, Child>;

  /** Empties an aggregation that can be bound like a property. */
  override resetProperty(name: string): this {
    const setting = this._classMetadata.getPropertyLikeSetting(name);
    return setting && 'altTypes' in setting
      ? accessorsOf(this)[setting._sMutator](null)
      : super.resetProperty(name);
  }

  /** The child, or a list of the children; the default value (else null) while there are none. */
  getAggregation(name: string, defaultValue: unknown = null): Child {
    const forwarder = this._classMetadata.getAggregationForwarder(name);
    const content = forwarder ? forwarder.get(this) : this.mAggregations[name];
    return Array.isArray(content) ? content.slice() : (content ?? defaultValue);
  }

  /** Sets the child of a 0..1 aggregation. The former child is given back, not destroyed. */
  setAggregation(name: string, value: Child, suppressInvalidate?: boolean): this {
    const child = this.validateAggregation(name, value, false);
    const forwarder = this._classMetadata.getAggregationForwarder(name);
    const former = forwarder ? forwarder.get(this) : this.mAggregations[name];
    if ((former ?? null) === (child ?? null)) {
      return this;
    }
    this._beforeRemoval(former, suppressInvalidate);
    return this._change(suppressInvalidate, () => {
      if (forwarder) {
        forwarder.set(this, child);
        return this;
      }

      if (former !== undefined) {
        delete this.mAggregations[name];
        release(former);
        this._observer?.aggregationChange(this, name, 'remove', former);
      }
      if (!isEmpty(child)) {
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
    if (isEmpty(child)) {
      return this;
    }
    return this._change(suppressInvalidate, () => {
      const forwarder = this._classMetadata.getAggregationForwarder(name);
      if (forwarder) {
        if (index === Number.POSITIVE_INFINITY) {
          forwarder.add(this, child);
        } else {
          forwarder.insert(this, child, index);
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
      return forwarder.remove(this, child) ?? null;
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
      this._observer?.aggregationChange(this, name, 'remove', removed);
      this._invalidateUnlessSuppressed();
      return removed;
    });
  }

  /** Answers the former children of a 0..n aggregation, which live on. */
  removeAllAggregation(name: string, suppressInvalidate?: boolean): Child[] {
    const forwarder = this._classMetadata.getAggregationForwarder(name);
    if (forwarder) {
      return forwarder.removeAll(this);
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
        this._observer?.aggregationChange(this, name, 'remove', child);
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
      return forwarder.indexOf(this, child);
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
      forwarder.destroy(this);
      return this;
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
        this._observer?.aggregationChange(this, name, 'remove', child);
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
    const target = !omitForwarding && info._forwarder?.getTarget(this);
    if (target && !isEmpty(child)) {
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
  _removeChild(child: ObjectWithParent, name: string | null, suppressInvalidate?: boolean): void {
    if (!name) {
      future.errorThrows(`${this}: Cannot remove aggregated child without aggregation name.`);
      return;
    }

    this._change(suppressInvalidate, () => {
      const index = this.indexOfAggregation(name, child);
      const { _sMutator, _sRemoveMutator } = this._classMetadata.getManagedAggregation(name)!;
      const accessors = accessorsOf(this);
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

    function visit(object: ObjectWithChildren): void {
      const child = object as ManagedObject;
      if (!accept || accept(child)) {
        found.push(child);
      }
      if (recursive) {
        visitChildren(object);
      }
    }

    function visitChildren({ mBindingInfos, mAggregations }: ObjectWithChildren): void {
      if (includeTemplates) {
        for (const name in mBindingInfos) {
          const { template } = mBindingInfos[name];
          if (template) {
            visit(template);
          }
        }
      }
      for (const name in mAggregations) {
        const content = mAggregations[name];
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

  /** Hook: a child, or a list of children, is about to leave an aggregation. */
  _beforeRemoval(_removed: unknown, _suppressInvalidate?: boolean | string): void {}

  _adopt(name: string, child: Child): void {
    if (child instanceof ObjectWithChildren) {
      // the operation that attaches the child invalidates once, at its end
      child.setParent(this, name, true);
    }
    this._observer?.aggregationChange(this, name, 'insert', child);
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

function isEmpty(child: Child): boolean {
  return child === null || child === undefined;
}

function accepts(info: AggregationInfo, child: Child): boolean {
  if (isEmpty(child) && (!info.multiple || info.altTypes)) {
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
