import uid from '../../../base/util/uid.ts';
import type { Dialog } from '../../../m/Dialog.ts';
import type { CardManifest } from '../manifest.ts';
import type { Card } from '../widgets/Card.ts';
import openCardDialog from './openCardDialog.ts';

/** Opens a copy of the card, with its parameters and the current values of its filters. */
function openCardShowMore(card: Card): Dialog {
  const manifest = card.getManifestEntry<CardManifest>('/') ?? {};
  const app = manifest['kaw.app'];
  manifest['kaw.app'] = { ...app, id: `${app?.id ?? ''}${uid()}` };

  const filters = manifest['kaw.card']?.configuration?.filters ?? {};
  for (const filter of card.getFilters()) {
    filter.writeValueToConfiguration(filters[filter.getKey()]);
  }
  return openCardDialog(card, {
    manifest,
    baseUrl: card.getBaseUrl(),
    parameters: card.getParameters(),
    showCloseButton: true,
  });
}

export default openCardShowMore;
