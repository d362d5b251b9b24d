/** One instance of the Adaptive Cards renderer, which draws with our own inputs and buttons. */

import type { Action, AdaptiveCard, CardElement, HostConfig } from 'adaptivecards';
import deepEqual from '../../../../base/util/deepEqual.ts';
import longWords from '../../../dom/longWords.ts';
import Gestures from '../../../events/Gestures.ts';
import AdaptiveCards from '../../thirdparty/adaptivecards.ts';
import type { FormFieldValue } from '../parts.ts';
import createHostConfig from './createHostConfig.ts';
import { ZT5Carousel } from './elements/ZT5Carousel.ts';
import { ZT5InputChoiceSet } from './elements/ZT5InputChoiceSet.ts';
import { ZT5InputDate } from './elements/ZT5InputDate.ts';
import { ZT5InputNumber } from './elements/ZT5InputNumber.ts';
import { ZT5InputText } from './elements/ZT5InputText.ts';
import { ZT5InputTime } from './elements/ZT5InputTime.ts';
import { ZT5InputToggle } from './elements/ZT5InputToggle.ts';
import keepReaderPlace from './keepReaderPlace.ts';
import ActionRender from './overwrites/ActionRender.ts';
import overwrites from './overwrites/inputsGeneralOverwrites.ts';
import keepIdsInside from './overwrites/keepIdsInside.ts';
import readScalars from './overwrites/readScalars.ts';
import updateEnabledState from './overwrites/updateEnabledState.ts';
import { TypedInputs } from './TypedInputs.ts';
import writeDates from './writeDates.ts';

export interface PayloadHandlers {
  openUrl(url: string | undefined): void;
  /** With the values of the inputs, over the action's own data. */
  submit(data: object | undefined, hasInputs: boolean): void;
  /** The renderer holds the card back, and has said why beside an input. */
  refuse(): void;
  /** The last payload has waited for its user, and is to be shown again. */
  resume(): void;
  /** Answers the markup of a text, or nothing to have it shown as it is. */
  renderMarkdown(text: string): string | undefined;
}

const INPUTS: Record<string, new () => CardElement> = {
  'Input.Text': ZT5InputText,
  'Input.Number': ZT5InputNumber,
  'Input.ChoiceSet': ZT5InputChoiceSet,
  'Input.Time': ZT5InputTime,
  'Input.Date': ZT5InputDate,
  'Input.Toggle': ZT5InputToggle,
};

/**
 * The next payload waits for who is in one of these: a date or a time has no caret that could be given back, a word
 * that an input method composes can't go on in another field, and a click reaches no button that has been drawn since
 * the press.
 */
const IN_USE = ':active, :is(zt5-date-picker, zt5-time-picker, [composing]):focus-within';

/** After which to look again whether that is so, in milliseconds. */
const PAUSE = 200;

/** The renderer has one markdown hook for all its cards: it serves the view that draws. */
let drawing: PayloadHandlers | undefined;

let hostConfig: HostConfig | undefined;

export class PayloadView {
  private readonly handlers: PayloadHandlers;
  private adaptiveCardInstance: AdaptiveCard | undefined;
  private payload: object | undefined;
  private record: unknown;
  private typed = new TypedInputs();
  /** Of what was submitted last. Its user may go on to another record before the answer. */
  private submitted = this.typed;
  private waiting: ReturnType<typeof setTimeout> | undefined;
  /** What a finger has done last on the card. None once that has been clicked. */
  private touch: TouchEvent | undefined;
  /** By the record in view, and by those for which something is still to be saved. */
  private readonly typedFor = new Map<unknown, TypedInputs>();

  constructor(handlers: PayloadHandlers) {
    this.handlers = handlers;
    replaceElements();
  }

  /**
   * The payload that is drawn already keeps its elements. Another one is filled with what has been typed for
   * the same record, which is known by its id or by any other value, and may have to wait for its user.
   */
  show(payload: object, place: Element, record: unknown): void {
    const typed = this.typedFor.get(record) ?? new TypedInputs();
    const isDrawn =
      typed === this.typed &&
      (payload === this.payload || (!typed.awaitsData() && deepEqual(payload, this.payload, 100)));
    const former = isDrawn || typed !== this.typed ? undefined : this.adaptiveCardInstance;
    clearTimeout(this.waiting);
    if (former && (this.isTouched() || former.renderedElement?.querySelector(IN_USE))) {
      this.waiting = setTimeout(() => this.handlers.resume(), PAUSE);
      return;
    }
    const resume = former && typed.interrupt(former);
    const returnReader = former && keepReaderPlace(former);
    if (typed !== this.typed) {
      this.leaveRecord();
      this.typedFor.set(record, typed);
      this.record = record;
      this.typed = typed;
    }

    if (!isDrawn) {
      this.draw(payload);
    }
    this.payload = payload;
    const card = this.adaptiveCardInstance;
    const element = card?.renderedElement;
    if (element?.parentNode !== place) {
      place.replaceChildren(...(element ? [element] : []));
    }
    if (card) {
      resume?.(card);
      returnReader?.(card);
    }
  }

  /** The device clicks only after a finger has left, and only what is still there. */
  isTouched(): boolean {
    const { type, target } = this.touch ?? {};
    const isOn = type === 'touchstart' && (target as Node).isConnected;
    return isOn || (type === 'touchend' && Gestures.awaitsMouseEvents());
  }

  /** That of the button that was pressed last: a list can have a form in each entry. */
  describeForm(): string {
    return this.typed.describeSubmitted();
  }

  hasAddition(): boolean {
    return this.typed.hasAddition();
  }

  getTypedValues(): FormFieldValue[] {
    return this.typed.getValues();
  }

  /** Whether that input shows what the user has typed, and not the data. */
  hasChanged(id: string): boolean {
    return this.typed.hasChanged(id);
  }

  /** The answer tells whether what is typed for the record in view is still to be sent, also once that has gone. */
  followTyped(): () => boolean {
    const { typed } = this;
    return () => typed.hasUnsent();
  }

  /** Whether the server has taken all that the user has typed for the record in view. */
  isSaved(): boolean {
    return this.typed.isSaved && this.typed.isEmpty();
  }

  /** The values of the inputs are on their way; the answer is to be called once the server has them. */
  submit(): () => void {
    this.submitted = this.typed;
    return this.typed.submit();
  }

  /** The server has answered to them, whatever it says. */
  onAnswer(): void {
    this.submitted.takeAnswer();
  }

  destroy(): void {
    clearTimeout(this.waiting);
    this.adaptiveCardInstance?.getAllInputs().forEach(overwrites.release);
    this.adaptiveCardInstance?.releaseDOMResources();
    this.adaptiveCardInstance = this.payload = undefined;
    if (drawing === this.handlers) {
      drawing = undefined;
    }
  }

  private leaveRecord(): void {
    this.typed.release();
    if (this.typed.isEmpty()) {
      this.typedFor.delete(this.record);
    }
  }

  private draw(payload: object): void {
    this.destroy();
    this.handleMarkDown();

    const card = new AdaptiveCards.AdaptiveCard();
    card.hostConfig = hostConfig ??= createHostConfig();
    card.onExecuteAction = (action) => this.handleAction(action);
    card.onPreProcessPropertyValue = (_element, { name }, value) =>
      name === 'text' && typeof value === 'string' ? writeDates(value) : value;
    card.parse(payload);
    this.typed.fill(card);
    this.adaptiveCardInstance = card;

    const element = card.render();
    if (element) {
      longWords.breakBelow(element);
    }
    element?.setAttribute('tabindex', '-1');
    element?.addEventListener('invalid', () => this.handlers.refuse(), true);
    for (const type of ['touchstart', 'touchend', 'touchcancel'] as const) {
      element?.addEventListener(type, (event) => (this.touch = event), { passive: true });
    }
    element?.addEventListener('click', () => (this.touch = undefined), true);
    // the card inside an action is drawn when that is pressed
    element?.addEventListener('click', () => this.handleMarkDown(), true);
  }

  private handleMarkDown(): void {
    drawing = this.handlers;
    AdaptiveCards.AdaptiveCard.onProcessMarkdown = processMarkdown;
  }

  private handleAction(action: Action): void {
    if (action instanceof AdaptiveCards.OpenUrlAction) {
      this.handlers.openUrl(action.url);
    } else if (action instanceof AdaptiveCards.SubmitAction) {
      this.typed.press(action);
      const inputs = Object.keys(action.getReferencedInputs() ?? {});
      this.handlers.submit(action.data, inputs.length > 0);
    }
  }
}

export default PayloadView;

function replaceElements(): void {
  const { GlobalRegistry, Versions } = AdaptiveCards;
  const { elements } = GlobalRegistry;

  for (const [typeName, InputClass] of Object.entries(INPUTS)) {
    elements.unregister(typeName);
    elements.register(typeName, InputClass);
  }
  elements.unregister('Carousel');
  elements.register('Carousel', ZT5Carousel, Versions.v1_6);
  AdaptiveCards.Action.prototype.render = ActionRender;
  AdaptiveCards.SubmitActionBase.prototype.updateEnabledState = updateEnabledState;
  // the others would be in a menu at the end of the page, which is behind a dialog
  AdaptiveCards.Action.modeProperty.parse = () => AdaptiveCards.ActionMode.Primary;
  readScalars();
  keepIdsInside();
  AdaptiveCards.GlobalSettings.allowPreProcessingPropertyValues = true;
  // what is refused can be sent again as it is
  AdaptiveCards.GlobalSettings.resetInputsDirtyStateAfterActionExecution = false;
  // the browser keeps to "maxLines" alone: of a card that is hidden while it loads, the renderer would leave "..."
  AdaptiveCards.GlobalSettings.useAdvancedTextBlockTruncation = false;
}

function processMarkdown(text: string, result: { didProcess: boolean; outputHtml?: string }) {
  const outputHtml = drawing?.renderMarkdown(text);
  return outputHtml === undefined
    ? undefined
    : Object.assign(result, { outputHtml, didProcess: true });
}
