/**
 * Holds the hash that says where the user is. There is no address bar, and several components may
 * run side by side, so the hash lives here and not in the window's location.
 */
import { declareClass } from '../../base/declareClass.ts';
import { EventProvider } from '../../base/EventProvider.ts';

let shared: HashChanger | undefined;

export class HashChanger extends EventProvider {
  static {
    declareClass(this, 'kaw.ui.core.routing.HashChanger');
  }

  _hash = '';

  /** For those who have no router. A router has a hash changer of its own unless it is given one. */
  static getInstance(): HashChanger {
    shared ??= new HashChanger();
    return shared;
  }

  /** Without "#". */
  getHash(): string {
    return this._hash;
  }

  /** Fires "hashChanged" for another hash than the current one. */
  replaceHash(newHash: string): void {
    if (newHash !== this._hash) {
      this._hash = newHash;
      this.fireEvent('hashChanged', { newHash });
    }
  }
}

export default HashChanger;
