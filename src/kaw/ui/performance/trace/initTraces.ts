import config from '../../../base/config.ts';
import Log from '../../../base/Log.ts';
import isCrossOriginURL from '../../util/isCrossOriginURL.ts';
import FESR from './FESR.ts';

/** Switches on the traces that the configuration asks for. Runs once, when the framework starts. */
function initTraces(): void {
  // a switch, or the URL that the records go to
  const options = { name: 'kawUiFesr', type: config.Type.String, freeze: true } as const;
  const setting = config.get({ ...options, external: true });
  const url = ['true', 'false', 'x', 'X'].includes(setting ?? '') ? undefined : setting;
  // anybody can send a link to the page: what its user presses, and when, must not go to a server of theirs
  const isTrusted = !url || url === config.get(options) || !isForeign(url);

  if (!isTrusted) {
    Log.warning(
      'Interactions go to another server only if the application itself names it',
      'FESR',
    );
  }
  if (typeof window.performance?.getEntriesByType === 'function') {
    FESR.setActive(!!setting && setting !== 'false', (isTrusted && url) || undefined);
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

/** What can't be read as a URL is told of where it is used. */
function isForeign(url: string): boolean {
  return URL.canParse(url, document.baseURI) && isCrossOriginURL(url);
}

export default initTraces;
