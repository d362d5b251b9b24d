import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type { CardManifest } from '../../manifest.ts';
import type { Card } from '../../widgets/Card.ts';
import dataText from '../dataText.ts';

/**
 * What the card's author and the app have said, with no data in it, as JSON with the URLs of destinations. A manifest that
 * the opener has filled holds data: there the opener's counts.
 */
async function readWritten(card: Card): Promise<string> {
  if (card._written) {
    return card._written;
  }
  const opener = card.getOpener();
  const manifest = card.getManifest();
  if (opener && isPlainObject(manifest) && holds(opener, manifest)) {
    return readWritten(opener);
  }
  const written = card._processing.getWrapper()?.getWritten();
  return JSON.stringify(await card.processDestinations(written)) ?? '';
}

export default readWritten;

function holds(opener: Card, { 'kaw.app': app }: CardManifest): boolean {
  const search = (value: unknown): boolean =>
    typeof value === 'object' &&
    value !== null &&
    Object.values(value).some(
      (member) =>
        (dataText.isManifest(member) && member['kaw.app']?.id === app?.id) || search(member),
    );
  return search(opener._processing.getWrapper()?.getRawJson());
}
