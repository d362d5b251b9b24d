import deepEqual from '../../../../base/util/deepEqual.ts';
import { declareClass } from '../../../base/declareClass.ts';
import type { JSONModel } from '../../../model/json/JSONModel.ts';
import type { DataRequest } from '../../manifest.ts';
import cardLog from '../../util/cardLog.ts';
import cardText from '../../util/cardText.ts';
import mapLeaves from '../../util/mapLeaves.ts';
import prepareRequest from '../../util/request/prepareRequest.ts';
import resolveSection from '../../util/resolveSection.ts';
import toDataError from '../../util/toDataError.ts';
import type { Card } from '../../widgets/Card.ts';
import { BaseContent } from '../BaseContent.ts';
import { BaseAction } from './BaseAction.ts';

interface Submission {
  request: DataRequest;
  /** Ends with the server's answer, and never fails. */
  sending: Promise<void>;
}

/** The last one of each card, as long as it is on its way. */
const submissions = new WeakMap<Card, Submission>();

/**
 * Sends the card's form where its configuration says. The request outlives the handler. One goes out after
 * the other, and a second tap saves nothing twice: only what has changed meanwhile is sent as well.
 */
export class SubmitAction extends BaseAction {
  static {
    declareClass(this, 'kaw.ui.integration.cards.actions.SubmitAction', {
      metadata: { library: 'kaw.ui.integration' },
    });
  }

  override execute(): void {
    const card = this.getCardInstance();
    if (
      !card ||
      card.getBaseContent()?.isFormHidden() ||
      !card.validateControls() ||
      !this.getActionHandler()
    ) {
      return;
    }
    const formData = card.getModel<JSONModel>('form')!.getData();
    const request = this._createRequest(card, formData);
    const former = submissions.get(card);
    if (former && deepEqual(request, former.request, 100)) {
      return;
    }

    if (card.getMessage()?.text === cardText('CARD_SUBMIT_FAILED')) {
      card.hideMessage();
    }
    const source = this.getSourceInstance();
    const content = source instanceof BaseContent ? source : undefined;
    const start = () => {
      content?.onActionSubmitStart(formData);
      return send(card, request, formData, content);
    };
    const sending = former ? former.sending.then(start) : start();
    const submission = { request, sending };
    submissions.set(card, submission);
    sending.then(() => submissions.get(card) === submission && submissions.delete(card));
    for (let holder: Card | undefined = card; holder; holder = holder.getOpener()) {
      holder._outbox.add(sending);
    }
  }

  /** What the user has typed goes out as it is: only the configuration can hold bindings and placeholders. */
  _createRequest(card: Card, formData: Record<string, unknown>): DataRequest {
    const configured = prepareRequest(this.getActionHandler()!, card);
    const { url, mode, method, headers, withCredentials, parameters } = resolveSection(
      configured,
      card,
      this.getSourceInstance(),
    );

    return {
      url,
      mode: mode || 'cors',
      method: method || 'POST',
      headers,
      withCredentials: !!withCredentials,
      parameters: mapLeaves(parameters ?? formData, (value) => value ?? null) as typeof formData,
    };
  }
}

export default SubmitAction;

async function send(
  card: Card,
  request: DataRequest,
  formData: Record<string, unknown>,
  content?: BaseContent,
): Promise<void> {
  const tell = () => card.showMessage(cardText('CARD_SUBMIT_FAILED'), 'Error');
  const fail = (error: unknown) => {
    content?.onActionSubmitEnd(undefined, { error });
    if (card.isDestroyed()) {
      return;
    }
    if (card._processing.isManifestPending()) {
      card.attachEventOnce('_ready', tell);
    } else {
      tell();
    }
  };
  const factory = card.getDataProviderFactory();
  const provider = factory?.create({ request }, undefined, false, true);
  if (!factory || !provider) {
    fail('The card sends no requests at the moment.');
    return;
  }

  await provider.getData().then(
    (data) => {
      card.getBaseContent()?.onFormSaved(formData);
      content?.onActionSubmitEnd(data, undefined);
    },
    (error) => {
      cardLog.error(toDataError(error).message);
      fail(error);
    },
  );
  factory.remove(provider);
}
