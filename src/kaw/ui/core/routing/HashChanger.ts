/**
 * Holds the hash that says where the user is. There may be no address bar, and several components may
 * run side by side, so the hash lives here and not in the window's location. An application that has
 * an address bar keeps the two alike.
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

  /** The user goes on to another place, from where there is a way back. */
  setHash(newHash: string): void {
    this._change(newHash, true);
  }

  /** Follows users who have moved by themselves, or says otherwise where they are. */
  replaceHash(newHash: string): void {
    this._change(newHash, false);
  }

  /** Fires "hashChanged" for another hash than the current one. */
  _change(newHash: string, isNewPlace: boolean): void {
    if (newHash !== this._hash) {
      this._hash = newHash;
      this.fireEvent('hashChanged', { newHash, isNewPlace });
    }
  }
}

export default HashChanger;
