/** Knows all bindings of a model, and which of them hang on a context. */
import type { Context as BaseContext } from '../../../Context.ts';
import type { AnyBinding } from '../ODataBinding.ts';

const NONE: ReadonlySet<AnyBinding> = new Set();

export class BindingRegistry {
  private readonly bindings = new Set<AnyBinding>();
  /**
   * Inverse of `contexts`: `follow` changes both maps together, so a binding is in the set of a
   * context exactly when `contexts` leads to that context. A context has an entry only while its
   * set is not empty.
   */
  private readonly dependents = new Map<BaseContext, Set<AnyBinding>>();
  private readonly contexts = new Map<AnyBinding, BaseContext>();

  getAll(): AnyBinding[] {
    // A copy, so that callers may add or remove bindings while they go through the result.
    return [...this.bindings];
  }

  getDependents(context: BaseContext): AnyBinding[] {
    return [...(this.dependents.get(context) ?? NONE)];
  }

  add(binding: AnyBinding): void {
    this.bindings.add(binding);
  }

  remove(binding: AnyBinding): void {
    this.bindings.delete(binding);
    // Otherwise `getDependents` would still answer the removed binding, and both maps would keep
    // it and its context alive.
    this.follow(binding, undefined);
  }

  /** A relative binding has another context. */
  follow(binding: AnyBinding, context: BaseContext | null | undefined): void {
    const old = this.contexts.get(binding);
    if (old) {
      const dependents = this.dependents.get(old)!;
      dependents.delete(binding);
      if (dependents.size === 0) {
        // An empty set would hold on to a context that nobody uses any more.
        this.dependents.delete(old);
      }
      this.contexts.delete(binding);
    }
    if (context) {
      this.contexts.set(binding, context);
      const dependents = this.dependents.get(context);
      if (dependents) {
        dependents.add(binding);
      } else {
        this.dependents.set(context, new Set([binding]));
      }
    }
  }
}
export default BindingRegistry;
