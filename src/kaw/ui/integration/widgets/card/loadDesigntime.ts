/*
 * Waits for the card's manifest, finds the editor module's path in it, and answers with an
 * instance that has finished its own preparation. A missing app id, path or module rejects the
 * promise.
 */
import requireModule from '../../../../base/util/requireModule.ts';
import type { Designtime } from '../../Designtime.ts';
import type { Card } from '../Card.ts';

/** Loads the module that the manifest names for editors, once the manifest is there. */
async function loadDesigntime(card: Card): Promise<Designtime> {
  const manifest = card._processing;
  // A manifest that is ready may not fire the event again, and waiting for it would then never
  // end.
  if (!manifest.isManifestReady()) {
    await new Promise((resolve) => card.attachEventOnce('manifestReady', resolve));
  }
  if (!manifest.get('/kaw.app/id')) {
    return Promise.reject('App id not maintained');
  }
  const path = manifest.getConfiguration().editor ?? manifest.get<string>('/kaw.card/designtime');
  if (!path) {
    return Promise.reject();
  }

  const name = manifest.toModuleName(path);
  const DesigntimeClass = await requireModule<typeof Designtime>(name).catch(() => {
    // What is left is the name without the path: 'my/card/dt' with 'dt' gives 'my/card/'.
    kaw.ui.loader._.forgetFailures(name.slice(0, -path.length));
    return Promise.reject({ error: `${name} not found` });
  });
  const designtime = new DesigntimeClass();
  await designtime._readyPromise(card._limitedInterface, card);
  return designtime;
}

export default loadDesigntime;
