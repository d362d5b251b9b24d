import deepEqual from '../../../../base/util/deepEqual.ts';
import isLoginPage from '../../../../base/util/isLoginPage.ts';
import { declareClass } from '../../../base/declareClass.ts';
import type { Element } from '../../../core/Element.ts';
import secondPress from '../../../events/secondPress.ts';
import type { JSONModel } from '../../../model/json/JSONModel.ts';
import isRefusal from '../../../model/odata/isRefusal.ts';
import type { DataRequest } from '../../manifest.ts';
import awaitedModels from '../../util/awaitedModels.ts';
import BindingHelper from '../../util/BindingHelper.ts';
import cardLog from '../../util/cardLog.ts';
import type { DataProvider } from '../../util/DataProvider.ts';
import mapLeaves from '../../util/mapLeaves.ts';
import { RequestDataProvider } from '../../util/RequestDataProvider.ts';
import holdsOnlyErrors from '../../util/request/holdsOnlyErrors.ts';
import prepareRequest from '../../util/request/prepareRequest.ts';
import resolveSection from '../../util/resolveSection.ts';
import toDataError from '../../util/toDataError.ts';
import type { Card } from '../../widgets/Card.ts';
import { Outbox } from '../../widgets/card/Outbox.ts';
import savesUnderWay from '../../widgets/card/savesUnderWay.ts';
import { BaseContent } from '../BaseContent.ts';
import { type FormKey, UnsentForms } from '../content/UnsentForms.ts';
import { BaseAction } from './BaseAction.ts';

interface Entries {
  form: FormKey;
  request: DataRequest;
  formData: Record<string, unknown>;
  /** To be called once the server has taken them. */
  settle: () => void;
}

interface Submission {
  form: FormKey;
  request: DataRequest;
  formData: Entries['formData'];
  /** Until then, the second half of a double tap can come. */
  tapEnd: number;
  /** Ends with the server's answer, and never fails. */
  sending: Promise<void>;
}

const REFUSED = 'The server has answered with an error or a login in place of taking the form';

/** In milliseconds. */
const DOUBLE_TAP = 500;

/** The last one of each card, as long as it is on its way or the second half of a double tap can come. */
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
    const handler = this.getActionHandler();
    const source = this.getSourceInstance();
    const former = card && submissions.get(card);
    if (former && Date.now() < former.tapEnd && secondPress.isUnderWay()) {
      // a fast server may have put the next record under the finger since
      return;
    }
    if (card && handler && (!isInView(card) || lacksData(card, handler, source))) {
      tellFailure(card, describeForm(card));
      // the next press can find it there
      card.getDataProviderFactory()?.retry();
      return;
    }
    const update = card?.getDataProviderFactory()?.getPendingUpdate();
    const entries = card && readEntries(card, handler, source);
    if (!entries) {
      const data = card?.getDataProviderFactory();
      data?.retry();
      const awaited = data?.getPendingData();
      if (card && handler && awaited) {
        // the entries of a choice may just be missing, and once they come the form would look as if it were saved
        tellFailure(card, describeForm(card));
        awaited.then(() => card.getBaseContent()?.validateControls?.(false));
      }
      card?.getBaseContent()?.forgetSuccess();
      reveal(card, '[aria-invalid="true"]');
      return;
    }
    if (deepEqual(entries.request, former?.request, 100)) {
      // it is on its way or saved, so this one is not held back
      forgetFailure(card, entries.form);
      return;
    }

    // an earlier form can take longer than the data, and its user go on to the next record
    const isSame = update && isSameAfter(update, entries, card, handler, source);
    const start = async () => {
      if (!isSame || (await isSame)) {
        await send(card, entries, source instanceof BaseContent ? source : undefined);
      } else if (!isSentAgain(submission, card)) {
        tellFailure(card, entries.form);
      }
    };
    // a card that was opened again for the record would overtake what the first one is still to send
    const earlier = former?.sending ?? savesUnderWay.whenAnswered(card);
    // without a form, as at a "+1", the next tap means another one
    const hasForm = Object.keys(entries.formData).length > 0;
    const submission: Submission = {
      form: entries.form,
      request: entries.request,
      formData: entries.formData,
      tapEnd: hasForm ? Date.now() + DOUBLE_TAP : 0,
      sending: earlier ? earlier.then(start) : start(),
    };
    submissions.set(card, submission);
    const doubleTap = hasForm && new Promise((resolve) => setTimeout(resolve, DOUBLE_TAP));
    submission.sending
      // who is told to try again can do so at once
      .then(() => card._outbox.hasFailed || doubleTap)
      .then(() => submissions.get(card) === submission && submissions.delete(card));
    savesUnderWay.add(card, submission.sending);
    for (let holder: Card | undefined = card; holder; holder = holder.getOpener()) {
      holder._outbox.add(submission.sending);
    }
  }
}

export default SubmitAction;

/** Nothing where the form can't be sent. */
function readEntries(
  card: Card,
  handler: DataRequest | undefined,
  source: Element | undefined,
): Entries | undefined {
  if (card.getBaseContent()?.isFormHidden() || !card.validateControls() || !handler) {
    return undefined;
  }
  const form = describeForm(card);
  const formData = card.getModel<JSONModel>('form')!.getData();
  const request = createRequest(card, handler, source, formData);
  const settleForm = card.getBaseContent()?.submitForm();
  const settleOpener = card._outbox.onSubmit?.();
  const ids = [form.id].flat(Number.POSITIVE_INFINITY).filter((id) => id !== undefined);
  const settle = () => {
    settleForm?.();
    for (let holder: Card | undefined = card; holder; holder = holder.getOpener()) {
      holder._outbox.hasUnseenSave = true;
      holder._outbox.onSaved?.();
      holder.getDataProviderFactory()?.repeatLoads(ids);
    }
    settleOpener?.();
  };
  return { form, formData, request, settle };
}

/**
 * Where nothing is typed yet, or that is being sent already, the press is meant for the next record, which is still on
 * its way and known by the filters alone.
 */
function describeForm(card: Card): FormKey {
  const content = card.getBaseContent();
  const form = content?.describeForm() ?? { filters: card._filters.getPicked() };
  const isLeaving = !isInView(card) || !!card.getDataProviderFactory()?.isFollowingFilter();
  const isSent = deepEqual(
    card.getModel<JSONModel>('form')!.getData(),
    submissions.get(card)?.formData,
  );
  const isForNext = isLeaving && (isSent || !content?.getTypedValues().length);
  // an adaptive card, which names its forms, can also send an approval, for which nothing is typed
  const isUntouched = !form.name && !!content?.hasForm();
  return isForNext ? { ...form, id: undefined, isUntouched } : form;
}

/** What the user has typed goes out as it is: only the configuration can hold bindings and placeholders. */
function createRequest(
  card: Card,
  handler: DataRequest,
  source: Element | undefined,
  formData: Entries['formData'],
): DataRequest {
  const configured = prepareRequest(handler, card);
  const { url, mode, method, headers, withCredentials, parameters } = resolveSection(
    configured,
    card,
    source?.isDestroyed() ? card : source,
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

/** A card that is loading has yet to show what would be sent: its fields are still empty. */
function isInView(card: Card): boolean {
  const content = card.getBaseContent();
  if (card._isDrawnByHost()) {
    return card.isReady() && !content?.isFormUnread();
  }
  return card.isReady() || (card._readiness.isDataReady() && (content?.isReady() ?? true));
}

/** Without the id of its record, which has failed to come, a note would be saved for nobody. */
function lacksData(card: Card, handler: DataRequest, source: Element = card): boolean {
  const bound = BindingHelper.createBindingInfos(handler, card.getBindingNamespaces());
  const sender = source.isDestroyed() ? card : source;
  return (
    !!card.getBaseContent()?.isFormIncomplete() ||
    BindingHelper.getParts(bound).some(
      ({ model, path }) =>
        /(^|\/)id$/i.test(path ?? '') && awaitedModels.getFailure(sender.getModel(model)),
    )
  );
}

/**
 * While a changed filter waits for its data, the form has the former record and the request may name the next
 * one. So the form goes out only if it is the same afterwards.
 */
async function isSameAfter(
  update: Promise<void>,
  { request }: Entries,
  card: Card,
  handler: DataRequest | undefined,
  source: Element | undefined,
): Promise<boolean> {
  let pending: Promise<void> | undefined = update;
  while (pending) {
    await pending;
    // the content takes its data in a few steps, in which the user can change the filter again
    await new Promise((resolve) => setTimeout(resolve));
    pending = card.getDataProviderFactory()?.getPendingUpdate();
  }
  return (
    !card.isDestroyed() && deepEqual(readEntries(card, handler, source)?.request, request, 100)
  );
}

/** Whether a later press has taken the same form along. */
function isSentAgain(submission: Submission, card: Card): boolean {
  const latest = submissions.get(card);
  return (
    !!latest &&
    latest !== submission &&
    UnsentForms.without([submission.form], latest.form).length === 0
  );
}

function tellFailure(card: Card, form: FormKey): void {
  const told = tell(card, form);
  if (told) {
    told._outbox.hasFailed = true;
  }
}

/**
 * Others may have been sent from the form since. Their answers can empty that, or bring a message of their own, so what
 * nothing else will tell of waits for these.
 */
function tellRefusal(card: Card, form: FormKey, request: DataRequest): void {
  const latest = submissions.get(card);
  if (latest && latest.request !== request && UnsentForms.isReplaced(form, latest.form)) {
    card._outbox.whenEmpty(() => setTimeout(() => tell(card, { ...form, isReplaced: true })));
  } else {
    tellFailure(card, form);
  }
}

/** Answers the card that tells of it. */
function tell(sender: Card, form: FormKey): Card | undefined {
  const card = findOpenCard(sender);
  if (card) {
    card._outbox.untold.push({ ...form, refusal: ++Outbox.refusals });
    tellUntold(card);
  }
  return card;
}

/**
 * A message would go with the content that a new manifest replaces, and a card that could not be loaded has none to
 * tell by. By the time there is one, some of the forms may have been sent.
 */
function tellUntold(card: Card): void {
  const content = card.getBaseContent();
  const { untold } = card._outbox;

  if (!content || !card.isReady() || card._processing.isManifestPending()) {
    card.attachEventOnce('_ready', () => tellUntold(card));
  } else if (untold.length > 0) {
    for (const form of untold.splice(0)) {
      content._unsentForms.add(form);
    }
    reveal(card, '.kawFCardContentMessage');
  }
}

/** Who has closed a form meanwhile takes it for saved, and may have gone back further since. */
function findOpenCard(card: Card | undefined): Card | undefined {
  const isClosed = card?.isDestroyed() || card?._outbox.isLeft;
  return isClosed ? findOpenCard(card?.getOpener()) : card;
}

/** The button is below the form, and on a phone that can be longer than the screen. */
function reveal(card: Card | undefined, selector: string): void {
  // by then it is rendered
  setTimeout(() => {
    const { activeElement } = document;
    const isInCard = card?.getDomRef()?.contains(activeElement);
    // who has gone on typing elsewhere would lose that field from view
    if (isInCard || !activeElement?.matches('input, textarea')) {
      const element = card?.getBaseContent()?.getDomRef()?.querySelector<HTMLElement>(selector);
      // the hidden part of a card that is cut off comes into view only for the field that has the focus, which goes to
      // the middle before it can lie at the edge: there its message would cover the buttons
      if (card?.hasStyleClass('kawUiIntCardIsOverflowing')) {
        element?.focus();
      }
      element?.scrollIntoView?.({ block: 'nearest' });
    }
  });
}

/** Due when a form goes out, and not once it is saved: what the user has tried meanwhile may have been held back. */
function forgetFailure(card: Card, form: FormKey, heard?: number): void {
  card._outbox.hasFailed = false;
  card._outbox.untold = UnsentForms.without(card._outbox.untold, form, heard);
  card.getBaseContent()?._unsentForms.forget(form, heard);
  // that may have told of a form that was closed, and is tried again, but not of one that was refused behind this card
  const opener = card.getOpener();
  if (opener && !opener.isDestroyed()) {
    const isCopy = card._opening === opener._opening;
    forgetFailure(opener, form, heard ?? (isCopy ? undefined : card._opening?.refusals));
  }
}

async function send(
  card: Card,
  { form, request, formData, settle }: Entries,
  content: BaseContent | undefined,
): Promise<void> {
  forgetFailure(card, form);
  content?.onActionSubmitStart(formData);
  const factory = card.getDataProviderFactory();
  const provider = factory?.create({ request }, undefined, false, true);
  if (!factory || !provider) {
    content?.onActionSubmitEnd(undefined, { error: 'The card sends no requests at the moment.' });
    tellFailure(card, form);
    return;
  }

  await getAnswer(provider, request).then(
    (data) => {
      settle();
      content?.onActionSubmitEnd(data, undefined);
    },
    (error) => {
      cardLog.error(toDataError(error).message);
      content?.onActionSubmitEnd(undefined, { error });
      // who is told to try again saves twice what the server has taken, however odd its answer
      if (isTaken(provider, request)) {
        settle();
      } else {
        tellRefusal(card, form, request);
      }
    },
  );
  factory.remove(provider);
}

async function getAnswer(provider: DataProvider, request: DataRequest): Promise<unknown> {
  const data = await provider.getData();
  if (!isTaken(provider, request)) {
    const { response, text } = answerOf(provider) ?? {};
    throw [REFUSED, response, text];
  }
  return data;
}

/** A refusal can come as a success, and under any content type. */
function isTaken(provider: DataProvider, { parameters }: DataRequest): boolean {
  const answer = answerOf(provider);
  if (!answer?.response.ok) {
    return false;
  }
  const { response, text } = answer;
  // where users report an error, the server may repeat what they have typed
  const isReport = Object.hasOwn(parameters ?? {}, 'error');
  const isRefused = isRefusal(response.status, text) || holdsOnlyErrors(text);
  return !isLoginPage(text) && (isReport || !isRefused);
}

function answerOf(provider: DataProvider) {
  return provider instanceof RequestDataProvider ? provider.getLastAnswer() : undefined;
}
