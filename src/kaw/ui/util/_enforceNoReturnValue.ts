import future from '../../base/future.ts';
import Log from '../../base/Log.ts';

/**
 * Reports a listener of an event whose listeners must not return anything. What it returned may be a
 * promise that nobody waits for, so its failure is logged too.
 */
function _enforceNoReturnValue(value: unknown, info: { name?: string; component: string }): void {
  if (value === undefined || value === null) {
    return;
  }
  const { component } = info;
  const listener = `The registered Event Listener ${info.name ? `'${info.name}' ` : ''}`;

  if (isThenable(value)) {
    value.then(undefined, (reason) => Log.error(`${listener}of '${component}' failed.`, reason));
  }
  future.fatalThrows(`${component}: ${listener}must not have a return value.`);
}

function isThenable(value: unknown): value is PromiseLike<unknown> {
  return typeof (value as PromiseLike<unknown>).then === 'function';
}

export default _enforceNoReturnValue;
