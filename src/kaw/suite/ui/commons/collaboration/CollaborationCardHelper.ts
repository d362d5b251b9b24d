import Log from '../../../../base/Log.ts';
import fetch from '../../../../base/util/fetch.ts';
import parseJSON from '../../../../base/util/parseJSON.ts';
import { BaseObject } from '../../../../ui/base/BaseObject.ts';

const CLASS = 'kaw.suite.ui.commons.collaboration.CollaborationCardHelper';
const SERVICE = '/kaw/opu/odata4/kaw/oxu_ui_card_srv/srvd_a2x/kaw/oxu_ui_card/0001/';

export interface StoredCard {
  card_id?: string;
  version?: string;
  error?: { code: string; message?: string };
}

/** Puts cards into the launchpad's store, so that a shared link only has to name them. */
export class CollaborationCardHelper extends BaseObject {
  static async fetchCSRFToken(): Promise<string | undefined> {
    const response = await fetch(SERVICE, { method: 'HEAD', headers: { 'X-CSRF-Token': 'Fetch' } });
    return (response.ok && response.headers.get('X-CSRF-Token')) || undefined;
  }

  /** Answers what the store says, also when it refuses the card. */
  static async postCard(cardId: string, manifest: object): Promise<StoredCard> {
    const token = await CollaborationCardHelper.fetchCSRFToken();
    const response = await fetch(`${SERVICE}Card`, {
      method: 'POST',
      headers: {
        ...(token && { 'X-CSRF-Token': token }),
        'content-type': 'application/json;odata.metadata=minimal;charset=utf-8',
      },
      body: JSON.stringify({ content: encode(JSON.stringify(manifest)), card_id: cardId }),
    });
    return parseJSON(await response.text());
  }
}
export default CollaborationCardHelper;

/** The store takes one byte for each character; a text that needs more goes as it is. */
function encode(text: string): string {
  try {
    return btoa(text);
  } catch (error) {
    Log.error(
      `Error while encoding the card content to base64 so original content passed to API: ${error}`,
      null,
      CLASS,
    );
    return text;
  }
}
