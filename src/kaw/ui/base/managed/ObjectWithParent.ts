/**
 * The place of a managed object below the one that owns it. A change of an object goes up from here
 * to whoever renders it.
 */

import type { ManagedObject } from '../ManagedObject.ts';
import { ObjectWithAssociations } from './ObjectWithAssociations.ts';
import type { Child } from './ObjectWithChildren.ts';

/** An object that offers its children's aggregation as its own, though another one holds them. */
export interface DeclaringParent {
  parent: ManagedObject;
  aggregationName: string;
}

export abstract class ObjectWithParent extends ObjectWithAssociations {
  declare oParent: ManagedObject | null;
  /** The parent's aggregation that holds this object; null for an inner part of the parent. */
  declare sParentAggregationName: string | null;
  /** Set while this object is in a forwarded aggregation, the outermost declaring object first. */
  declare aDeclaringParents: DeclaringParent[] | undefined;
  /** Children of this object's forwarded aggregations: another object holds them. */
  declare mForwardedAggregations: Record<string, Child>;
  declare _bIsMoving: boolean;
  declare _bIsBeingDestroyed: boolean;

  /** The object has a new parent: models and contexts may have changed. */
  abstract _onAttached(): void;
  abstract _onDetached(): void;

  /** Who knows the class of the parent names it; nothing checks it. */
  getParent<Parent extends ManagedObject = ManagedObject>(): Parent | null {
    return this.oParent as Parent | null;
  }

  override getEventingParent(): ManagedObject | null {
    return this.oParent;
  }

  /**
   * Called by the parent's aggregation operations. With a null aggregation name this object becomes
   * an inner part of the parent: owned, but in none of its aggregations.
   */
  setParent(
    newParent: ObjectWithParent | null,
    aggregationName: string | null = null,
    suppressInvalidate?: boolean,
  ): this {
    const parent = newParent as ManagedObject | null;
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
        oParent._removeChild(this, sParentAggregationName);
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
}
export default ObjectWithParent;

function addForwardedChild(declaring: DeclaringParent, child: ObjectWithParent): void {
  const { parent, aggregationName } = declaring;
  const children = parent.mForwardedAggregations;
  if (parent.getMetadata().getManagedAggregation(aggregationName)?.multiple) {
    (children[aggregationName] ??= []).push(child);
  } else {
    children[aggregationName] = child;
  }
}

function removeForwardedChild(declaring: DeclaringParent, child: ObjectWithParent): void {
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
