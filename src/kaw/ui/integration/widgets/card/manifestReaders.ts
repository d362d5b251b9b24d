/** What callers can read of a card's manifest. Asking too early is logged and answered with nothing. */
import deepClone from '../../../../base/util/deepClone.ts';
import type { CardManifest } from '../../manifest.ts';
import cardLog from '../../util/cardLog.ts';
import type { ParameterValues } from '../../util/Manifest.ts';
import type { Card } from '../Card.ts';

const NOT_READY = "The manifest is not ready. Consider using the 'manifestReady' event.";
const WEB_URL = /^(https?:)?\/\//i;

const manifestReaders = {
  getEntry<Value>(card: Card, path: string): Value | null | undefined {
    // The caller gets a deep copy, so changing it leaves the card's manifest as it is.
    return isReady(card) ? deepClone(card._processing.get<Value>(path), Infinity) : null;
  },

  getRawJson(card: Card): CardManifest {
    // This needs the wrapper alone, not a manifest that is ready. Without one, the error is logged
    // and the caller still gets an object, though an empty one.
    const json = card._processing.getWrapper()?.getRawJson();
    if (!json) {
      cardLog.error(NOT_READY);
    }
    return deepClone(json ?? {}, Infinity);
  },

  getParameters(card: Card): ParameterValues | null {
    if (!isReady(card)) {
      return null;
    }
    const definitions = Object.entries(card._processing.getProcessedParameters());
    // Reduces each definition to its value: `{ city: { value: 'Rome' } }` becomes `{ city: 'Rome'
    // }`.
    return Object.fromEntries(definitions.map(([name, definition]) => [name, definition?.value]));
  },

  getRuntimeUrl(card: Card, path: string): string | null {
    const wrapper = card._processing.getWrapper();
    if (!wrapper) {
      cardLog.error(
        "The manifest is not ready so the URL can not be resolved. Consider using the 'manifestReady' event.",
      );
      return null;
    }
    // A web URL, or any path while the manifest has no app id, goes back unchanged.
    const isOwn = wrapper.get('/kaw.app/id') && !WEB_URL.test(path);
    // One leading slash is dropped, so '/img/a.png' is resolved as 'img/a.png', and '/' as the
    // empty path, by which child cards get their opener's base.
    return isOwn ? wrapper.resolveUrl(path.trim().replace(/^\//, '')) : path;
  },

  /** The card's own texts go before those of the library. The key stands for one that is loading. */
  getText(card: Card, key: string, args?: unknown[]): string {
    const bundle = card._models.internal.i18n.getResourceBundle();
    // While the texts are loading, the model's answer has no `getText`.
    return 'getText' in bundle ? bundle.getText(key, args) : key;
  },
};

function isReady(card: Card): boolean {
  if (!card._processing.isManifestReady()) {
    cardLog.error(NOT_READY);
  }
  return card._processing.isManifestReady();
}

export default manifestReaders;
