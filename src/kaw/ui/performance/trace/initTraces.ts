import config from '../../../base/config.ts';
import Log from '../../../base/Log.ts';
import FESR from './FESR.ts';

/** Switches on the traces that the configuration asks for. Runs once, when the framework starts. */
function initTraces(): void {
  // a switch, or the URL that the records go to
  const setting = config.get({
    name: 'kawUiFesr',
    type: config.Type.String,
    external: true,
    freeze: true,
  });
  const url = ['true', 'false', 'x', 'X'].includes(setting ?? '') ? undefined : setting;

  if (typeof window.performance?.getEntriesByType === 'function') {
    FESR.setActive(!!setting && setting !== 'false', url || undefined);
  } else {
    Log.debug('FESR is not supported in clients without support of window.Performance extensions.');
  }

  const traceRequests = config.get({
    name: 'kawUiXxE2eTrace',
    type: config.Type.Boolean,
    external: true,
    freeze: true,
  });
  if (traceRequests) {
    kaw.ui.require(['kaw/ui/core/support/trace/E2eTraceLib']);
  }
}

export default initTraces;
