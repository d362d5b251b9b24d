/** The content of a card whose author brings a whole component. The card's manifest is its manifest. */
import IllustratedMessageType from '../../../m/IllustratedMessageType.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments, EventOf } from '../../base/declared.ts';
import type { Component } from '../../core/Component.ts';
import { ComponentContainer } from '../../core/ComponentContainer.ts';
import ComponentHooks from '../../core/ComponentHooks.ts';
import classLoading from '../../core/classLoading.ts';
import audiences from '../../core/message/audiences.ts';
import dataText from '../util/dataText.ts';
import Utils from '../util/Utils.ts';
import type { Card } from '../widgets/Card.ts';
import { BaseContent } from './BaseContent.ts';
import ComponentContentRenderer from './ComponentContentRenderer.ts';

/** What a component may have, to learn of its card. */
interface CardComponent extends Component {
  /** As soon as the component exists. */
  onCardReady?(card: Card): void;
  /** After each rendering: whether the card is active. */
  tileSetVisible?(visible: boolean): void;
  /** When the card refreshes its data. */
  tileRefresh?(): void;
}

const CARD_KEY = '__kawUiIntegration_card';

export class ComponentContent extends BaseContent {
  static {
    declareClass(this, 'kaw.ui.integration.cards.ComponentContent', {
      metadata: { library: 'kaw.ui.integration' },
      renderer: ComponentContentRenderer,
    });
    ComponentHooks.onInstanceCreated.register(handOverCard);
    // what one card's service reports is no news for another card
    audiences.beginsWith = (component) => !!component.getComponentData()?.[CARD_KEY];
  }

  declare _oComponent: CardComponent | undefined;

  constructor(...args: Arguments<ComponentContent>) {
    super(...args);
  }

  override exit(): void {
    super.exit();
    this._oComponent = undefined;
  }

  override applyConfiguration(): void {
    const manifest = this.getConfiguration().componentManifest;
    if (!manifest || this.getCardInstance().getPreviewMode() === 'Abstract') {
      this.fireEvent('_actionContentReady');
      return;
    }

    this._enterOwnCode();
    // what could not be loaded for an earlier card gets another try
    this._forgetFailures(false);
    const container = new ComponentContainer({
      async: true,
      componentCreated: [this._onComponentCreated, this],
      componentFailed: [this._onComponentFailed, this],
    });
    // no settings of the constructor, which would take a member "path" for a binding
    container.setManifest(manifest);
    container.applySettings({ settings: { componentData: this._prepareComponentData() } });
    this.setAggregation('_content', container);
  }

  /** The container makes the component when it is rendered. */
  override onBeforeRendering(): void {
    super.onBeforeRendering();
    this._enterOwnCode();
  }

  override refreshData(): void {
    super.refreshData();
    this._oComponent?.tileRefresh?.();
  }

  override onAfterRendering(): void {
    this._oComponent?.tileSetVisible?.(this.getCardInstance()._getActualDataMode() === 'Active');
  }

  /** Another card with the same id may have pointed the loader to its own folder meanwhile. */
  _enterOwnCode(): void {
    this.getCardInstance()?._processing.getWrapper()?._registerManifestModulePath();
  }

  _forgetFailures(withEmpty: boolean): void {
    const id = this.getConfiguration().componentManifest?.['kaw.app']?.id;
    if (typeof id === 'string') {
      kaw.ui.loader._.forgetFailures(`${classLoading.toPath(id)}/`, withEmpty);
    }
  }

  /** A record of its own: the manifest must not come to hold the card. */
  _prepareComponentData(): Record<string, unknown> {
    const card = this.getCardInstance();
    const data = card.getManifestEntry<object>('/kaw.card/configuration/componentData');
    return { ...dataText.unescape(data), [CARD_KEY]: card };
  }

  _onComponentCreated(event: EventOf<ComponentContainer, 'componentCreated'>): void {
    this._oComponent = event.getParameter('component');
    this.invalidate();
    this.fireEvent('_actionContentReady');
    this.fireEvent('_updated');
  }

  _onComponentFailed(event: EventOf<ComponentContainer, 'componentFailed'>): void {
    this._forgetFailures(true);
    this.fireEvent('_actionContentReady');
    this.handleError({
      illustrationType: IllustratedMessageType.ErrorScreen,
      title: this.getCardInstance().getTranslatedText('CARD_DATA_LOAD_ERROR'),
      description: 'Card content failed to create component',
      details: Utils.messageOf(event.getParameter('reason')),
    });
  }
}

export default ComponentContent;

function handOverCard(component: CardComponent): void {
  const card = component.getComponentData()?.[CARD_KEY];
  if (card) {
    component.onCardReady?.(card);
  }
}
