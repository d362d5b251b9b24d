/*
 * Holds one exchangeable client: `_client()` answers the one set last, so callers that ask anew
 * after `updateClient()` get the new one.
 */
import className from './utils/className.ts';

/** Stands for a client, which can change. */
export class ProxyBase<Client> {
  static {
    className(this, 'kaw.viz.controls.runtime.ProxyBase');
  }

  private _present: Client;

  constructor(client: Client) {
    this._present = client;
  }

  _client(): Client {
    return this._present;
  }

  updateClient(client: Client): void {
    this._present = client;
  }
}
export default ProxyBase;
