/**
 * A row of buttons, links, labels and spacers with their actions, in a footer or a list item. Its
 * configuration lists them, or has a template that gives one for each entry of a list in the data.
 */
import '../library.ts';
import { OverflowToolbar } from '../../../m/OverflowToolbar.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { ManagedObject } from '../../base/ManagedObject.ts';
import { Control } from '../../core/Control.ts';
import { Element } from '../../core/Element.ts';
import { type AttachOptions, CardActions } from '../cards/actions/CardActions.ts';
import type { ActionsStripItem, ActionsStripSection } from '../manifest.ts';
import BindingHelper from '../util/BindingHelper.ts';
import BindingResolver from '../util/BindingResolver.ts';
import type { CardServiceManager } from '../util/CardServiceManager.ts';
import type { Card } from '../widgets/Card.ts';
import ActionsStripRenderer from './ActionsStripRenderer.ts';
import createItem from './actionsStrip/createItem.ts';
import resolveItems from './actionsStrip/resolveItems.ts';

export class ActionsStrip extends Control {
  /** What a strip with that configuration shows, free of bindings. It takes no strip to tell. */
  static readonly resolveItems = resolveItems;

  static {
    declareClass(this, 'kaw.ui.integration.controls.ActionsStrip', {
      metadata: {
        library: 'kaw.ui.integration',
        properties: {
          /** Items with an action are disabled until `enableItems`. */
          disableItemsInitially: { type: 'boolean', defaultValue: false },
        },
        aggregations: {
          _toolbar: { type: 'kaw.m.OverflowToolbar', multiple: false, visibility: 'hidden' },
        },
        associations: { card: { type: 'kaw.ui.integration.widgets.Card' } },
      },
      renderer: ActionsStripRenderer,
    });
  }

  declare _configuration: ActionsStripSection;
  /** They go with the items that they are attached to. */
  declare _cardActions: CardActions | undefined;
  /** The actions of the items that wait for `enableItems`. */
  declare _heldBack: AttachOptions[];
  /** The binding context for which the template has last been made into items. */
  declare _itemsPath: string | undefined;

  constructor(...args: Arguments<ActionsStrip>) {
    super(...args);
  }

  /** The configuration holds binding infos. */
  static create(
    configuration: ActionsStripSection | null | undefined,
    card: Card,
    disableItemsInitially = false,
  ): ActionsStrip | undefined {
    return configuration
      ? new ActionsStrip({ card, disableItemsInitially }).setConfiguration(configuration)
      : undefined;
  }

  /** For the control, that is: an item whose visibility depends on data that it lacks counts. */
  static hasVisibleTemplateItems(
    configuration: ActionsStripSection | null | undefined,
    control: ManagedObject,
  ): boolean {
    const items = Array.isArray(configuration) ? configuration : [configuration?.item?.template];
    const path = control.getBindingContext()?.getPath();
    return items.some(
      (item) => item && BindingResolver.resolveValue(item.visible, control, path) !== false,
    );
  }

  override init(): void {
    this._configuration = [];
    this._heldBack = [];
    this.setAggregation('_toolbar', new OverflowToolbar({ style: 'Clear', design: 'Transparent' }));
  }

  override exit(): void {
    this._cardActions?.destroy();
  }

  /** The item of a list may be new, or have been given another entry, without a change of the data. */
  override onBeforeRendering(): void {
    if (this._itemsPath !== this.getBindingContext()?.getPath()) {
      this.onDataChanged();
    }
  }

  /** Each copy in a list has items and actions of its own. */
  override clone(...args: Parameters<Control['clone']>): this {
    return super.clone(...args).setConfiguration(this._configuration);
  }

  setConfiguration(configuration: ActionsStripSection): this {
    this._configuration = configuration;
    this._setItems(Array.isArray(configuration) ? configuration : []);
    return this;
  }

  getConfiguration(): ActionsStripSection {
    return this._configuration;
  }

  /** Listed items follow the data through their bindings; those of a template are made anew. */
  onDataChanged(): void {
    this._itemsPath = this.getBindingContext()?.getPath();
    if (!Array.isArray(this._configuration)) {
      this._setItems(BindingHelper.asLiteral(this.getStaticConfiguration()));
    }
  }

  /** From now on each item follows the `enabled` of its action. */
  enableItems(): void {
    this.setProperty('disableItemsInitially', false, true);
    for (const options of this._heldBack.splice(0)) {
      options.enabledPropertyValue = true;
      this._cardActions?._setControlEnabledState(options);
    }
  }

  getItems(): Control[] {
    return this._getToolbar().getContent();
  }

  hasVisibleItems(): boolean {
    return this.getItems().some((item) => item.getVisible());
  }

  getFirstFocusableItem(): Control | undefined {
    return this.getItems().find(
      (item) =>
        item.getVisible() &&
        item.isA('kaw.m.IToolbarInteractiveControl') &&
        item.getProperty('enabled'),
    );
  }

  getStaticConfiguration(): ActionsStripItem[] {
    return resolveItems(this._configuration, this);
  }

  getServiceManager(): CardServiceManager | undefined {
    const card: Card | undefined = Element.getElementById(this.getCard());
    return card?.getServiceManager();
  }

  _getToolbar(): OverflowToolbar {
    return this.getAggregation('_toolbar')!;
  }

  _setItems(items: ActionsStripItem[]): void {
    const toolbar = this._getToolbar();
    this._cardActions?.destroy();
    this._cardActions = new CardActions({ card: this.getCard() });
    this._heldBack = [];
    toolbar.destroyContent();
    for (const item of items) {
      toolbar.addContent(this._createItem(item));
    }
  }

  _createItem(item: ActionsStripItem): Control {
    const control = createItem(item);
    if (item.type === 'Label' || item.type === 'ToolbarSpacer') {
      return control;
    }

    const options: AttachOptions = {
      area: 'ActionsStrip',
      control: this,
      actionControl: control,
      actions: item.actions,
      enabledPropertyName: 'enabled',
      enabledPropertyValue: !this.getDisableItemsInitially(),
    };
    this._cardActions?.attach(options);
    if (options.action && this.getDisableItemsInitially()) {
      this._heldBack.push(options);
    }
    return control;
  }
}

export default ActionsStrip;
