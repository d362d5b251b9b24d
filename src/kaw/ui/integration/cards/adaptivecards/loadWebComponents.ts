import Log from '../../../../base/Log.ts';
import includeScript from '../../../dom/includeScript.ts';

const SCRIPT = 'kaw/ui/integration/thirdparty/webcomponents/bundle.esm.js';

let loading: Promise<void> | undefined;

/** Defines the custom elements. Cards that ask meanwhile share one load; a failed one is tried again. */
async function loadWebComponents(): Promise<void> {
  if (customElements.get('zt5-button')) {
    Log.debug('WebComponents were already loaded');
    return;
  }
  loading ??= includeScript({
    id: 'webcomponents-bundle',
    attributes: { type: 'module' },
    url: kaw.ui.require.toUrl(SCRIPT),
  }).finally(() => {
    loading = undefined;
  });
  return loading;
}

export default loadWebComponents;
