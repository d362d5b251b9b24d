import isPlainObject from '../../../../base/util/isPlainObject.ts';
import idOf from '../../../model/idOf.ts';
import type { CardManifest, ChildCardSettings } from '../../manifest.ts';
import { FormDataModel } from '../../model/FormDataModel.ts';
import dataText from '../../util/dataText.ts';
import writtenWords from '../../util/request/writtenWords.ts';
import type { Card } from '../Card.ts';
import handedRecords from './handedRecords.ts';
import { Outbox } from './Outbox.ts';
import refreshAfter from './refreshAfter.ts';

/** A card of the opener's kind, with its host. Whoever places the child also destroys it. */
function createChildCard(opener: Card, settings: ChildCardSettings): Card {
  const child = opener._createCard();
  try {
    return equip(child, opener, settings);
  } catch (error) {
    child.destroy();
    throw error;
  }
}

export default createChildCard;

function equip(child: Card, opener: Card, settings: ChildCardSettings): Card {
  const { manifest, baseUrl } = settings;
  let { data } = settings;
  child
    .setHost(opener.getHost())
    .setParameters(settings.parameters)
    .setReferenceId(opener.getReferenceId())
    .setDataMode(settings.dataMode)
    .setOpenerReference(opener)
    .setShowCloseButton(!!settings.showCloseButton);
  child._opening = {
    // one that is given in place is filled anew with each press
    manifest: typeof manifest === 'string' ? manifest : undefined,
    record: idOf(settings.parameters) ?? settings.parameters,
    refusals: Outbox.refusals,
  };
  // that of the opener has the forms of all its child cards
  refreshAfter(opener._outbox, child);
  if (data) {
    // until then the opener would hand over the former values again, and the next save would send them
    child._outbox.onSaved = () => refreshAfter(opener._outbox, opener);
    data = handedRecords.follow(child, data);
  }

  for (const [name, value] of Object.entries(data ?? {})) {
    const model = new FormDataModel();
    model.setData(value);
    model.setSizeLimit(opener.getModelSizeLimit());
    child.setModel(model, name);
  }
  if (isPlainObject(manifest) && holds(opener, manifest)) {
    writtenWords.keep(manifest, opener);
  }
  return typeof manifest === 'string'
    ? child.setBaseUrl(baseUrl).setManifest(opener.getRuntimeUrl(manifest))
    : child.setBaseUrl(baseUrl || opener.getRuntimeUrl('/')).setManifest(manifest);
}

/** Whether the manifest stands in that of the opener, which has filled it. Code gives one of its own. */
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
