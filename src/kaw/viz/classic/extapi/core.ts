import warnOfMisuse from '../../api/warnOfMisuse.ts';
import standardCore from '../../extapi/core.ts';

/** What extensions of the classic engine register. */
const core = {
  /** From the name of a chart's action to the path of the method that does it. */
  _actionMap: Object.create(null) as Record<string, string>,

  registerVizAction(name: string, method: string): void {
    if (typeof name === 'string' && typeof method === 'string') {
      core._actionMap[name] = method;
    } else {
      warnOfMisuse();
    }
  },

  unregisterVizAction(name: string): void {
    if (typeof name === 'string') {
      delete core._actionMap[name];
    } else {
      warnOfMisuse();
    }
  },

  registerBundle: standardCore.registerBundle,
};

export default core;
