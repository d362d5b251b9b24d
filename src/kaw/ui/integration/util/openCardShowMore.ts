import deepEqual from '../../../base/util/deepEqual.ts';
import uid from '../../../base/util/uid.ts';
import type { Dialog } from '../../../m/Dialog.ts';
import idOf from '../../model/idOf.ts';
import type { ObjectContent } from '../cards/ObjectContent.ts';
import type { FormFieldValue } from '../cards/parts.ts';
import type { CardManifest } from '../manifest.ts';
import type { Card } from '../widgets/Card.ts';
import refreshAfter from '../widgets/card/refreshAfter.ts';
import type { Form } from './Form.ts';
import openCardDialog from './openCardDialog.ts';
import writtenWords from './request/writtenWords.ts';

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
  writtenWords.keep(manifest, card);
  const dialog = openCardDialog(card, {
    manifest,
    baseUrl: card.getBaseUrl(),
    parameters,
    showCloseButton: true,
  });
  shareTypedValues(card, dialog);
  return dialog;
}

export default openCardShowMore;

/**
 * A form may be opened in full just because its lower fields are still to be filled in. So what is typed goes on there,
 * and the card takes it back when that is sent or closed: else it would be gone, or the next press on the card's own
 * button would put the former values over what was saved.
 */
function shareTypedValues(card: Card, dialog: Dialog): void {
  const [copy] = dialog.getContent() as [Card];
  copy._opening = card._opening;
  const values = card.getBaseContent()?.getTypedValues() ?? [];
  const showsSame = () => deepEqual(describeRecord(copy), describeRecord(card));
  const hand = (to: Card, typed: FormFieldValue[]) => typed.length > 0 && to.setFormValues(typed);
  // the card can be on its way to the next record, for which nothing of this is meant
  const typedFor = describeRecord(card);
  copy.attachEventOnce('_ready', () => {
    if (deepEqual(describeRecord(copy), typedFor)) {
      hand(copy, values);
    }
  });

  const takeBack = () => {
    const [form, copied] = [card, copy].map(formOf);
    if (!form || !copied) {
      return undefined;
    }
    if (showsSame()) {
      hand(card, copied.getTypedValues());
    }
    form.adopt(copied);
    return form.submit(copied);
  };
  dialog.attachBeforeClose(() => {
    takeBack();
    copy.getBaseContent()?._unsentForms.handTo(card);
  });
  copy._outbox.onSubmit = () => {
    const settleForm = takeBack();
    const settleOpener = card._outbox.onSubmit?.();
    return () => {
      settleForm?.();
      settleOpener?.();
    };
  };
  // also what is saved in a card that the copy has opened
  copy._outbox.onSaved = () => refreshAfter(card._outbox, card);
}

/** Only object cards have one that can be opened in full. */
function formOf(card: Card): Form | undefined {
  return (card.getBaseContent() as ObjectContent | undefined)?._form;
}

/** The filters of a copy may lead to another record, and so may time where the data is that of the next in a queue. */
function describeRecord(card: Card): unknown[] {
  const record = card.getBaseContent()?.getBindingContext()?.getObject();
  return [card._filters.getPicked(), idOf(record)];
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
