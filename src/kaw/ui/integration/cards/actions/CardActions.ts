import capitalize from '../../../../base/strings/capitalize.ts';
import deepClone from '../../../../base/util/deepClone.ts';
import { declareClass } from '../../../base/declareClass.ts';
import type { Arguments } from '../../../base/declared.ts';
import type { Event } from '../../../base/Event.ts';
import { ManagedObject } from '../../../base/ManagedObject.ts';
import { Element } from '../../../core/Element.ts';
import type { JSONModel } from '../../../model/json/JSONModel.ts';
import library, { type CardActionArea, type CardActionType } from '../../library.ts';
import BindingResolver from '../../util/BindingResolver.ts';
import cardLog from '../../util/cardLog.ts';
import type { Card } from '../../widgets/Card.ts';
import actionServices from './actionServices.ts';
import type { BaseAction } from './BaseAction.ts';
import type { ActionParameters, ActionSettings, Attachment, AttachOptions } from './CardAction.ts';
import enabledState from './enabledState.ts';
import isSecondTap from './isSecondTap.ts';

export type { AttachOptions };
export type BindingPathResolver = (event: Event) => string | undefined;

/** In the other areas the control is a template, of which each item gets a copy. */
const SINGLE_AREAS: CardActionArea[] = ['Card', 'Header', 'Content', 'ActionsStrip'];

const READY_EVENTS: Partial<Record<CardActionArea, string>> = {
  Header: '_actionHeaderReady',
  Content: '_actionContentReady',
  ContentItem: '_actionContentReady',
  ContentItemDetail: '_actionContentReady',
};

const MAX_PARAMETER_DEPTH = 100;

/** Connects the actions of a manifest to the controls that trigger them, and fires them. */
export class CardActions extends ManagedObject {
  static {
    declareClass(this, 'kaw.ui.integration.cards.actions.CardActions', {
      metadata: {
        library: 'kaw.ui.integration',
        associations: { card: { type: 'kaw.ui.integration.widgets.Card' } },
      },
    });
  }

  declare _bindingPathResolver: BindingPathResolver | undefined;
  /** A card outlives its actions, so their listeners have to be taken off. */
  declare _detachers: (() => void)[];

  constructor(...args: Arguments<CardActions>) {
    super(...args);
  }

  override init(): void {
    this._detachers = [];
  }

  override exit(): void {
    for (const detach of this._detachers.splice(0)) {
      detach();
    }
  }

  /**
   * Offers the action to the extension, the card and the host, and performs it unless one of them
   * stops it. Whoever comes after that one sees nothing of it, and the answer is false.
   */
  static fireAction(settings: ActionSettings): boolean {
    const { card, host } = settings;
    const event = toActionEvent(settings);

    const goesOn =
      (card.getExtension()?.fireAction(event) ?? true) &&
      card.fireAction({ ...event, manifestParameters: event.parameters }) &&
      (!host || host.fireAction(event));
    if (!goesOn) {
      return false;
    }

    const handler = CardActions._createHandler(settings);
    try {
      handler?.execute();
    } finally {
      handler?.destroy();
    }
    return true;
  }

  static _createHandler({
    card,
    action,
    parameters,
    source,
  }: ActionSettings): BaseAction | undefined {
    const types = Object.values(library.CardActionType);
    const type = action.type!;
    if (!types.includes(type)) {
      cardLog.error(`Unknown action type '${type}'. Expected one of ${types.join(', ')}`);
      return undefined;
    }

    const Handler = kaw.ui.requireSync(`kaw/ui/integration/cards/actions/${type}Action`);
    const handlerPath = `/kaw.card/configuration/actionHandlers/${type.toLowerCase()}`;
    // as settings, records with a path would be taken for bindings
    return new Handler({ card, source })
      .setConfig(action)
      .setParameters(isRecord(parameters) ? parameters : undefined)
      .setActionHandler(card.getManifestEntry(handlerPath));
  }

  /** Completes the options in place, so that the caller can set the enabled state again later. */
  attach(options: AttachOptions): void {
    options.actionControl ??= options.control;
    options.eventName ||= 'press';
    options.enabledPropertyValue ??= true;
    options.disabledPropertyValue ||= false;

    const action = options.actions?.[0];
    if (action?.type) {
      options.action = action;
      this._attachAction(options as Attachment);
    } else {
      this._fireActionReady(options);
    }
  }

  /** Fires an action that no manifest declares. */
  fireAction(source: Element, type: CardActionType, parameters?: ActionParameters): void {
    this._fire({ action: { type }, parameters, source });
  }

  /** Says where in the data the parameters of an action start, in place of the source's context. */
  setBindingPathResolver(resolver: BindingPathResolver | undefined): void {
    this._bindingPathResolver = resolver;
  }

  _setControlEnabledState(options: AttachOptions): void {
    enabledState.show(options);
  }

  _attachAction(attachment: Attachment): void {
    const { action, area, enabledPropertyName } = attachment;
    const isSingle = SINGLE_AREAS.includes(area);

    if (enabledPropertyName && action.service && !isSingle) {
      actionServices.bindEnabledPerItem(attachment);
    } else if (enabledPropertyName) {
      this._setControlEnabledState(attachment);
    }

    if (action.service && isSingle) {
      this._attachWhenServiceAgrees(attachment);
      return;
    }
    if (enabledPropertyName || enabledState.isAllowed(action.enabled)) {
      this._attachEventListener(attachment);
    }
    this._fireActionReady(attachment);
  }

  async _attachWhenServiceAgrees(attachment: Attachment): Promise<void> {
    const path = attachment.control.getBindingContext()?.getPath();
    if ((await actionServices.isEnabled(attachment, path)) && !this.isDestroyed()) {
      this._attachEventListener(attachment);
    }
    this._fireActionReady(attachment);
  }

  _fireActionReady({ control, area }: AttachOptions): void {
    const event = READY_EVENTS[area];
    if (event) {
      control.fireEvent(event);
    }
  }

  /** By the control's own operation: some controls look different once they have a listener. */
  _attachEventListener(attachment: Attachment): void {
    const { actionControl, eventName } = attachment;
    const attach = Reflect.get(actionControl, `attach${capitalize(eventName)}`);
    const listener = (event: Event) => this._onControlEvent(attachment, event);
    attach.call(actionControl, listener);
    this._detachers.push(() => actionControl.detachEvent(eventName, listener));
  }

  _onControlEvent(attachment: Attachment, event: Event): void {
    const { action } = attachment;
    const source: Element = event.getSource();
    const browserEvent = event.getParameter('originalEvent');

    browserEvent?.stopPropagation();
    if (browserEvent && hasFocusInside(source)) {
      return;
    }

    const path = this._bindingPathResolver
      ? this._bindingPathResolver(event)
      : source.getBindingContext()?.getPath();
    // without a property that disables the control, a bound state counts now
    if (!attachment.enabledPropertyName && !enabledState.isOnAt(action.enabled, source, path)) {
      return;
    }
    const card: Card | undefined = Element.getElementById(this.getCard());
    if (action.type === 'Submit' && card && hasForm(card) && isSecondTap(card)) {
      return;
    }
    const { type, parameters } = action;
    // with the type, by which those that open a card are known
    const resolveParameters = () =>
      BindingResolver.resolveData({ type, parameters }, source, path).parameters;
    const settings = { action, parameters: resolveParameters(), source };

    if (action.service) {
      actionServices.navigate(attachment, resolveParameters()).then(() => this._fire(settings));
    } else {
      this._fire(settings);
    }
  }

  _fire(settings: Omit<ActionSettings, 'card' | 'host'>): void {
    const card: Card | undefined = Element.getElementById(this.getCard());
    if (card) {
      CardActions.fireAction({ ...settings, card, host: card.getHostInstance() });
    }
  }
}

export default CardActions;

function toActionEvent({ card, action: { type }, parameters, source }: ActionSettings) {
  const copy = deepClone(parameters ?? {}, MAX_PARAMETER_DEPTH);
  const event = { type, card, actionSource: source, parameters: copy };
  if (type !== 'Submit' && type !== 'Custom') {
    return event;
  }

  const formData = card.getModel<JSONModel>('form')!.getData();
  if (type === 'Submit' && isRecord(copy)) {
    copy.data ??= formData;
  }
  return { ...event, formData };
}

/** A formatter may give the parameters as one text. That is for the listeners: the card doesn't read it. */
function isRecord(parameters: unknown): boolean {
  return typeof parameters === 'object';
}

/** Without one, as at a "+1", the next tap means another entry. */
function hasForm(card: Card): boolean {
  return Object.keys(card.getModel<JSONModel>('form')!.getData()).length > 0;
}

/** A press on an interactive element within the control is meant for that element. */
function hasFocusInside(control: Element): boolean {
  const node = control.getFocusDomRef();
  return !!node && node !== document.activeElement && node.contains(document.activeElement);
}
