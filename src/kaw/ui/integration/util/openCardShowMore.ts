import deepEqual from '../../../base/util/deepEqual.ts';
import uid from '../../../base/util/uid.ts';
import type { Dialog } from '../../../m/Dialog.ts';
import type { CardManifest } from '../manifest.ts';
import type { Card } from '../widgets/Card.ts';
import openCardDialog from './openCardDialog.ts';

/** Opens a copy of the card, with its parameters, the current values of its filters and what has been typed. */
function openCardShowMore(card: Card): Dialog {
  const manifest = card.getManifestEntry<CardManifest>('/') ?? {};
  restoreFilterPlaceholders(manifest, card.getManifestWithMergedChanges());
  const app = manifest['kaw.app'];
  manifest['kaw.app'] = { ...app, id: `${app?.id ?? ''}${uid()}` };

  const configuration = manifest['kaw.card']?.configuration ?? {};
  const { filters = {} } = configuration;
  const parameters = { ...card.getParameters() };
  for (const filter of card.getFilters()) {
    const section = filters[filter.getKey()];
    const { value } = filter.getValueForModel();
    filter.writeValueToConfiguration(section);
    if (typeof value === 'string') {
      // a parameter of a child card is data, and so is what the user has typed
      const name = `filter ${filter.getKey()}`;
      parameters[name] = value;
      configuration.parameters = { ...configuration.parameters, [name]: {} };
      section.value = `{{parameters.${name}}}`;
    }
  }
  const dialog = openCardDialog(card, {
    manifest,
    baseUrl: card.getBaseUrl(),
    parameters,
    showCloseButton: true,
  });
  handOverTypedValues(card, dialog);
  return dialog;
}

export default openCardShowMore;

/**
 * A form may be opened in full just because its lower fields are still to be filled in. What is saved there, the card
 * shows as well: else the next press on its own button would put the former values over that. Where the copy's filters
 * have led to another record, what was typed in the card is still to be saved.
 */
function handOverTypedValues(card: Card, dialog: Dialog): void {
  const content = card.getBaseContent();
  const values = content?.getTypedValues() ?? [];
  const settle = content?.submitForm();
  const [copy] = dialog.getContent() as [Card];
  copy._outbox.onSubmit = () => {
    const [own, former] = [copy, card].map(({ _models }) => _models.internal.filters.getData());
    const isSameRecord = deepEqual(own, former);
    return () => {
      if (isSameRecord) {
        settle?.();
      }
      card.refreshData();
    };
  };
  if (values.length > 0) {
    copy.attachEventOnce('_ready', () => copy.setFormValues(values));
  }
}

/** The copy has filters of its own, which its requests and texts are to follow. */
function restoreFilterPlaceholders(processed: object, written: object): void {
  const members = processed as Record<string, unknown>;
  for (const [name, member] of Object.entries(members)) {
    const value: unknown = Reflect.get(written, name);
    if (typeof value === 'string' && value.includes('{{filters')) {
      members[name] = value;
    } else if (isStructure(value) && isStructure(member)) {
      restoreFilterPlaceholders(member, value);
    }
  }
}

function isStructure(value: unknown): value is object {
  return typeof value === 'object' && value !== null;
}
