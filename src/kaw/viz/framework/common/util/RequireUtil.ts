import hostLoader from '../../../../bi/framework/hostLoader.ts';
import installModuleLoader from '../../../moduleloader/installModuleLoader.ts';

/** Gets the modules in the order of their ids. */
// biome-ignore lint/suspicious/noExplicitAny: who names a module knows what it is
type TakeModules = (...modules: any[]) => void;

/** Gets chart modules by id within the call. Before the engine's start nothing is called back. */
const RequireUtil = {
  /** With the flag, an id that is not known is taken for the one of this engine, which ends in "/v3". */
  syncRequire(ids: readonly string[], callback: TakeModules, isV3?: boolean): void {
    const context = globalThis.requirejs?.s?.contexts._;
    if (!context) {
      return;
    }
    const { require } = installModuleLoader().require.s.contexts._!;
    const wanted = ids.map((id) => (isV3 && !require.defined!(id) ? `${id}/v3` : id));

    hostLoader.withImmediateTicks(context, () => require(wanted, callback));
  },

  syncRequireV3(ids: readonly string[], callback: TakeModules): void {
    RequireUtil.syncRequire(ids, callback, true);
  },
};

export default RequireUtil;
