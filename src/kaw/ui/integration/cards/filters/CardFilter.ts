import deepEqual from '../../../../base/util/deepEqual.ts';
import { declareClass } from '../../../base/declareClass.ts';
import type { Arguments, EventOf } from '../../../base/declared.ts';
import { ManagedObject } from '../../../base/ManagedObject.ts';
import { Control } from '../../../core/Control.ts';
import { Element } from '../../../core/Element.ts';
import { InvisibleText } from '../../../core/InvisibleText.ts';
import { JSONModel } from '../../../model/json/JSONModel.ts';
import type { ListBinding } from '../../../model/ListBinding.ts';
import type { DataSection, FilterSection, StaticConfiguration } from '../../manifest.ts';
import applyManifestValues from '../../util/applyManifestValues.ts';
import BindingHelper from '../../util/BindingHelper.ts';
import { DataFeed } from '../../util/DataFeed.ts';
import type { DataError } from '../../util/dataTypes.ts';
import resolveSection from '../../util/resolveSection.ts';
import Utils from '../../util/Utils.ts';
import type { Card } from '../../widgets/Card.ts';
import CardFilterRenderer from './CardFilterRenderer.ts';

export interface FilterField extends Control {
  setWidth(width: string): unknown;
  addAriaLabelledBy(label: Control): unknown;
}

/** What the model "filters" holds for a filter. */
export interface FilterValue {
  value: unknown;
}

export type FilterChange = EventOf<CardFilter, 'change'>;

/** One field whose value the card's bindings read. The field is the source; the model follows it. */
export abstract class CardFilter extends Control {
  static {
    declareClass(this, 'kaw.ui.integration.cards.filters.CardFilter', {
      metadata: {
        library: 'kaw.ui.integration',
        abstract: true,
        properties: {
          key: { type: 'string', defaultValue: '' },
          /** The filter's section of the manifest. */
          config: { type: 'object' },
          value: { type: 'object' },
          _loading: { type: 'boolean', defaultValue: false, visibility: 'hidden' },
        },
        aggregations: {
          _field: { type: 'kaw.ui.core.Control', multiple: false, visibility: 'hidden' },
          _label: { type: 'kaw.ui.core.InvisibleText', multiple: false, visibility: 'hidden' },
        },
        associations: { card: { type: 'kaw.ui.integration.widgets.Card' } },
        events: {
          /** The value is the member `value` of what the model holds. */
          change: { parameters: { key: 'string', value: 'any' } },
        },
      },
      renderer: CardFilterRenderer,
    });
  }

  constructor(...args: Arguments<CardFilter>) {
    super(...args);
  }

  declare _field: FilterField | undefined;
  declare _feed: DataFeed | undefined;

  abstract getValueForModel(): FilterValue;

  abstract setValueFromOutside(value: unknown): void;

  /** Called once, with the configuration and the card in place. */
  abstract _createField(): FilterField;

  override exit(): void {
    this._feed?.destroy();
  }

  getField(): NonNullable<this['_field']> {
    if (!this._field) {
      this._field = this._createField();
      this.setAggregation('_field', this._field);
      const label = this.createLabel();
      if (label) {
        this.setAggregation('_label', label);
        this._field.addAriaLabelledBy(label);
      }
    }
    return this._field;
  }

  /** For screen readers. */
  createLabel(): InvisibleText | undefined {
    const { label } = this.getParsedConfiguration();
    return label ? applyManifestValues(new InvisibleText(), { text: label }) : undefined;
  }

  getCardInstance(): Card {
    return Element.getElementById<Card>(this.getCard())!;
  }

  /** The section without its data, with bindings for its binding texts. */
  getParsedConfiguration(): FilterSection {
    const { data, visible, ...others }: FilterSection = this.getConfig();
    const section = { ...others, visible: Utils.readVisibility(visible) };
    return BindingHelper.createBindingInfos(section, this.getCardInstance().getBindingNamespaces());
  }

  getStaticConfiguration(): StaticConfiguration {
    return { ...this.getParsedConfiguration(), value: this.getValueForModel().value };
  }

  /** A filter that is made from the section then has the present value. */
  writeValueToConfiguration(section: FilterSection): void {
    section.value = this._toManifestText(String(this.getValueForModel().value));
  }

  /** Whether its data has more entries than it offers. */
  isCut(): boolean {
    const entries = this.getField().getBinding<ListBinding>('items');
    return !!entries && entries.getLength() > this.getCardInstance().getModelSizeLimit();
  }

  /** Why the key of what is selected is unknown. */
  findFailure(): DataError | undefined {
    return undefined;
  }

  refreshData(): void {
    this._feed?.load();
  }

  /** "_ready" follows when the data has come or failed, and at once where there is none to load. */
  _setDataConfiguration(section: DataSection | undefined): void {
    this._feed?.destroy();
    this._feed = section ? this._createFeed(section) : undefined;
    if (this._feed?.provider) {
      this.refreshData();
    } else {
      this.fireEvent('_ready');
    }
  }

  _setLoading(isLoading: boolean): void {
    this.setProperty('_loading', isLoading);
  }

  /** For a value that the user or the app has chosen. What it brings is read from the top. */
  _syncValue(): void {
    const content = this.getCardInstance().getDomRef('contentSection');
    if (content) {
      content.scrollTop = 0;
    }
    const { value } = this._updateModel();
    this.fireChange({ key: this.getKey(), value });
  }

  /** Tells nobody but those who are bound to the model. */
  _updateModel(): FilterValue {
    const value = this.getValueForModel();
    const model = this.getCardInstance()._models.internal.filters;
    if (!deepEqual(value, model.getProperty(`/${this.getKey()}`))) {
      DataFeed.write(() => model.setProperty(`/${this.getKey()}`, value));
    }
    return value;
  }

  /** The text with which a field starts. A binding is read once: afterwards the field is the user's. */
  _readInitialText(configured: unknown): string {
    const card = this.getCardInstance();
    const hasBraces = typeof configured === 'string' && configured.includes('{');
    const meant = hasBraces
      ? BindingHelper.read(configured, card.getBindingNamespaces())
      : configured;
    return String((BindingHelper.isBindingInfo(meant) ? resolveSection(meant, card) : meant) ?? '');
  }

  /** The reverse: what the user has typed must not be read as a binding. */
  _toManifestText(text: string): string {
    return text.includes('{') ? ManagedObject.bindingParser.escape(text) : text;
  }

  /** Before data is asked for: a value can mean something else by now. */
  _followTime(): void {}

  /** Writes new data, and brings the value in line with it. */
  _followData(write: () => void): void {
    write();
    this._updateModel();
  }

  _createFeed(section: DataSection): DataFeed {
    const card = this.getCardInstance();
    const provider = card.getDataProviderFactory()?.create(section, card.getServiceManager(), true);
    const complete = () => {
      this._setLoading(false);
      this.fireEvent('_ready');
    };

    this.bindObject(DataFeed.pathOf(section, card));
    return new DataFeed(card, section, provider, {
      isBesideContent: true,
      createModel: () => {
        const model = new JSONModel();
        this.setModel(model);
        return model;
      },
      onRequested: () => this._setLoading(true),
      onData: (data, model, write) => {
        this._followData(() => write(() => model.setData(data)));
        complete();
      },
      onModelChange: () => card._reportChange(),
      onError: (errorInfo) => {
        card._handleError(errorInfo);
        complete();
      },
    });
  }
}
export default CardFilter;
