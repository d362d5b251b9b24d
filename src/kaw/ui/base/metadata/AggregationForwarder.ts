import ElementRegistry from '../../core/ElementRegistry.ts';
import type { ForwardingDeclaration } from '../classInfo.ts';
import type { ManagedObject } from '../ManagedObject.ts';
import type { Child, ObjectWithChildren } from '../managed/ObjectWithChildren.ts';
import type { AggregationInfo } from './AggregationInfo.ts';
import accessorsOf from './accessorsOf.ts';

/**
 * Keeps the children of an aggregation in an aggregation of another object, usually an inner control
 * of the declaring object. The target is their parent; models and contexts reach them from the
 * declaring object, which lists them in `mForwardedAggregations`.
 */
export class AggregationForwarder {
  declare aggregation: AggregationInfo;
  declare targetAggregationName: string;
  declare forwardBinding: boolean;
  declare _idSuffix: string | undefined;
  declare _getter: string | undefined;

  constructor(aggregation: AggregationInfo, info: ForwardingDeclaration) {
    this.aggregation = aggregation;
    this.targetAggregationName = info.aggregation;
    this.forwardBinding = !!info.forwardBinding;
    this._idSuffix = info.idSuffix;
    this._getter = info.getter;
  }

  /** The object that holds the children; nothing while it does not exist yet. */
  getTarget(object: ObjectWithChildren): ManagedObject | undefined {
    return this._getter
      ? accessorsOf(object)[this._getter]()
      : (ElementRegistry.get((object as ManagedObject).getId() + this._idSuffix) as
          | ManagedObject
          | undefined);
  }

  get(object: ObjectWithChildren): Child {
    const target = this.getTarget(object);
    const content = target && this.targetInfo(target).get(target);
    return !this.aggregation.multiple && Array.isArray(content) ? (content[0] ?? null) : content;
  }

  /** The only child of a 0..1 aggregation, in whatever kind of target aggregation it lives. */
  set(object: ObjectWithChildren, child: unknown): void {
    const target = this.requireTarget(object);
    const info = this.targetInfo(target);
    if (!info.multiple) {
      this.attach(object, child, () => accessorsOf(target)[info._sMutator](child));
      return;
    }

    accessorsOf(target)[info._sRemoveAllMutator]();
    if (child) {
      this.add(object, child);
    }
  }

  add(object: ObjectWithChildren, child: unknown): void {
    const target = this.requireTarget(object);
    const { _sMutator } = this.targetInfo(target);
    this.attach(object, child, () => accessorsOf(target)[_sMutator](child));
  }

  insert(object: ObjectWithChildren, child: unknown, index: number): void {
    const target = this.requireTarget(object);
    const { _sInsertMutator } = this.targetInfo(target);
    this.attach(object, child, () => accessorsOf(target)[_sInsertMutator](child, index));
  }

  remove(object: ObjectWithChildren, child: unknown): Child {
    const target = this.getTarget(object);
    return target ? accessorsOf(target)[this.targetInfo(target)._sRemoveMutator](child) : null;
  }

  removeAll(object: ObjectWithChildren): Child[] {
    const target = this.getTarget(object);
    return target ? accessorsOf(target)[this.targetInfo(target)._sRemoveAllMutator]() : [];
  }

  indexOf(object: ObjectWithChildren, child: unknown): number {
    const content = this.get(object);
    return Array.isArray(content) ? content.indexOf(child) : content && content === child ? -2 : -1;
  }

  destroy(object: ObjectWithChildren): void {
    const target = this.getTarget(object);
    if (target) {
      accessorsOf(target)[this.targetInfo(target)._sDestructor]();
    }
  }

  /**
   * While the child is attached it must know already whose models it gets: those of the outermost
   * object that declares the aggregation.
   */
  attach(object: ObjectWithChildren, child: Child, attach: () => void): void {
    if (!child || typeof child !== 'object') {
      attach();
      return;
    }

    child.detachFromParent();
    child.aDeclaringParents = [
      ...(child.aDeclaringParents ?? []),
      { parent: object as ManagedObject, aggregationName: this.aggregation.name },
    ];
    try {
      attach();
    } finally {
      if (!child.oParent) {
        child.aDeclaringParents = undefined;
      }
    }
  }

  requireTarget(object: ObjectWithChildren): ManagedObject {
    const target = this.getTarget(object);
    if (!target) {
      throw new Error(
        `The target of the forwarded aggregation "${this.aggregation.name}" of ${object} does not exist`,
      );
    }
    return target;
  }

  targetInfo(target: ManagedObject): AggregationInfo {
    return target.getMetadata().getAggregation(this.targetAggregationName)!;
  }
}
export default AggregationForwarder;
