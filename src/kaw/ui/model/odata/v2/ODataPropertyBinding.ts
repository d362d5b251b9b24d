/** Binds one value of an entity. What was changed here counts until the server has it. */
import { declareClass } from '../../../base/declareClass.ts';
import { ClientPropertyBinding } from '../../ClientPropertyBinding.ts';
import type { MaybeContext } from '../../Model.ts';
import type { Context } from './Context.ts';
import type { KeySet } from './entities/EntityStore.ts';
import type { ODataModel } from './ODataModel.ts';

/** A path that stays within its entity. */
const MEMBER = /^\w+$/;

export class ODataPropertyBinding extends ClientPropertyBinding {
  static {
    declareClass(this, 'kaw.ui.model.odata.v2.ODataPropertyBinding');
  }

  declare oModel: ODataModel;

  declare private _isMember: boolean | undefined;

  /**
   * Whether a change of just these entities can be one of the value. A plain value is one of its own entity.
   * Anything else may have come from related ones.
   */
  _mayDependOn(changedKeys: KeySet): boolean {
    const { oContext, oValue } = this;
    const { store } = this.oModel._parts;
    // an application may have made a context of the general class
    const key = (oContext as Partial<Context> | null | undefined)?.getKey?.();
    this._isMember ??= MEMBER.test(this.sPath);
    const isPlain = this._isMember && oValue !== undefined && typeof oValue !== 'object';
    return !isPlain || !key || key in changedKeys || oContext!.hasChanged() || !store.get(key);
  }

  override _followTyping(isTyping: boolean): void {
    this.oModel._parts.overtaken.followTyping(this.getResolvedPath() ?? '', isTyping);
  }

  /** The value on the server. */
  override getOriginalValue(): unknown {
    return this.oModel.getOriginalProperty(this.sPath, this.oContext);
  }

  /** The model has numbers where a field has texts. Told of that, the field would take them for another entity's. */
  override setValue(value: unknown, context?: MaybeContext): void {
    super.setValue(value, context);
    const written = this._readValue();
    if (this.oValue === String(written ?? '')) {
      this._keepValue(written);
    }
  }

  /** What is typed before the entity is there is kept for it. */
  override _writeValue(value: unknown, context: MaybeContext): boolean {
    return (
      (!this._isDoubtful(context) && super._writeValue(value, context)) ||
      (this.isRelative() && this.oModel._parts.earlyChanges.add(this.sPath, value, context))
    );
  }

  override _readValue(): unknown {
    const { oContext, oModel, sPath } = this;
    const value = this._isDoubtful(oContext) ? undefined : super._readValue();
    return value === undefined && oContext?.isPreliminary()
      ? oModel._parts.earlyChanges.get(oContext.getPath(), sPath)
      : value;
  }

  /** The context may soon be that of another entity than the one that was known under its path. */
  private _isDoubtful(context: MaybeContext): boolean {
    return !!context?.isPreliminary() && this.oModel._parts.store.isDoubtful(context.getPath());
  }

  /** Messages are about entities, on whatever way the binding reaches them. */
  override getResolvedPath(): string | undefined {
    return (
      this.oModel.resolve(this.sPath, this.oContext, true) ??
      this.oModel.resolve(this.sPath, this.oContext)
    );
  }
}
export default ODataPropertyBinding;
