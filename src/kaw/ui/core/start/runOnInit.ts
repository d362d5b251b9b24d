import config from '../../../base/config.ts';
import Log from '../../../base/Log.ts';
import ObjectPath from '../../../base/util/ObjectPath.ts';

const MODULE = /^module:((?:[\w$.-]+\/)*[\w$.-]+)$/;
const COMPONENT = 'kaw.ui.core.Core.init()';
const { Code } = config.Type;

/**
 * Runs what the page wants to be run when the core has been initialised: a function, the global
 * function of a name, or the module of a name like "module:my/app/start". Text never runs as script.
 */
function runOnInit(): void {
  const action =
    config.get({ name: 'kawUiOnInit', type: Code }) ??
    config.get({ name: 'kawUiEvtOninit', type: Code });
  if (!action) {
    return;
  }

  const fail = (message: string, cause?: unknown) => Log.error(message, cause, COMPONENT);
  const module = typeof action === 'string' ? MODULE.exec(action)?.[1] : undefined;
  const callback = typeof action === 'string' ? ObjectPath.get(action) : action;
  if (module) {
    const report = (cause: Error) => fail(`The module '${module}' could not be run`, cause);
    setTimeout(() => kaw.ui.require([module], null, report), 0);
  } else if (typeof callback === 'function') {
    callback();
  } else {
    fail(
      "The 'oninit' setting names no global function and no module, and is ignored. " +
        "Code in it doesn't run: use the form 'module:my/app/start' or the name of a global function.",
    );
  }
}

export default runOnInit;
