/** The models of a card: those that every card has, and one for each named data section. */
import type { ResourceBundle } from '../../../../base/i18n/ResourceBundle.ts';
import { ZT5Date } from '../../../core/date/ZT5Date.ts';
import { Lib } from '../../../core/Lib.ts';
import { JSONModel } from '../../../model/json/JSONModel.ts';
import type { Model } from '../../../model/Model.ts';
import { ResourceModel } from '../../../model/resource/ResourceModel.ts';
import type { DataSection } from '../../manifest.ts';
import { ContextModel } from '../../model/ContextModel.ts';
import { FormDataModel } from '../../model/FormDataModel.ts';
import { ObservableModel } from '../../model/ObservableModel.ts';
import cardLog from '../../util/cardLog.ts';
import type { ParameterValues } from '../../util/Manifest.ts';
import ParameterMap from '../../util/ParameterMap.ts';
import type { Card } from '../Card.ts';

const DEFAULT_SIZE_LIMIT = 1000;
const RESERVED_PARAMETERS = ['visibleItems', 'allItems'];

export class CardModels {
  /** By their names, which no data section may take. */
  readonly internal = {
    parameters: new JSONModel(ParameterMap.getParamsForModel()),
    filters: new JSONModel(),
    paginator: new JSONModel({ skip: 0, pageIndex: 0 }),
    form: new JSONModel(),
    messages: new JSONModel({ hasErrors: false, hasWarnings: false, records: [] }),
    context: new ContextModel(),
    i18n: new ResourceModel({ bundle: Lib.getResourceBundleFor('kaw.ui.integration') }),
    size: new JSONModel({ variant: 'Standard' }),
    widgetInfo: new JSONModel(),
  };

  private readonly card: Card;
  private readonly named = new Map<string, ObservableModel>();
  private defaultModel: JSONModel = new FormDataModel();
  private sizeLimit = DEFAULT_SIZE_LIMIT;

  constructor(card: Card) {
    this.card = card;
    card.setModel(this.defaultModel);
    for (const [name, model] of Object.entries(this.internal)) {
      card.setModel(model, name);
      // what is typed into a field that begins with a parameter is no parameter of the card
      model.setDefaultBindingMode('OneWay');
    }
    const { filters, form, messages, context } = this.internal;
    for (const model of [filters, form, messages, context]) {
      model.attachEvent('change', card._reportChange, card);
    }
  }

  getSizeLimit(): number {
    return this.sizeLimit;
  }

  setSizeLimit(limit: number | null): void {
    this.sizeLimit = limit ?? DEFAULT_SIZE_LIMIT;
    for (const model of this.named.values()) {
      model.setSizeLimit(this.sizeLimit);
    }
  }

  /** Sets the model that the card-level data goes into, in place of the one before. */
  replaceDefault<Kind extends JSONModel>(model: Kind): Kind {
    const former = this.defaultModel;
    this.defaultModel = model;
    this.card.setModel(model);
    former.destroy();
    return model;
  }

  /** Whether data has come of which the parts have not been told. */
  isChangeDue(): boolean {
    return [this.defaultModel, ...this.named.values()].some(
      (model) => model instanceof ObservableModel && model.isChangeDue(),
    );
  }

  getNamed(name: string): ObservableModel | undefined {
    return this.named.get(name);
  }

  /** A named section's model, or one that the card's opener has given it. */
  getData(name: string | undefined): JSONModel | undefined {
    const isInternal = !name || Object.hasOwn(this.internal, name);
    const model = isInternal ? undefined : this.card.getModel(name);
    return model instanceof JSONModel ? model : undefined;
  }

  /** All with data, be it the card's own or handed over by its opener. */
  findData(): Set<JSONModel> {
    const internal: Model[] = Object.values(this.internal);
    const models = [...Object.values(this.card.oModels), this.card.getBaseContent()?.getModel()];
    const own = models.filter((model) => model instanceof JSONModel);
    return new Set(own.filter((model) => !internal.includes(model)));
  }

  registerNamed(sections: DataSection[]): void {
    this.removeNamed();
    for (const { name } of sections) {
      if (name && this.isFree(name)) {
        const model = new ObservableModel();
        model.setSizeLimit(this.sizeLimit);
        model.attachEvent('change', this.card._reportChange, this.card);
        this.named.set(name, model);
        this.card.setModel(model, name);
      }
    }
  }

  /** Bindings read a parameter as "{parameters>/name/value}". */
  setParameters(values: ParameterValues): void {
    const records = Object.entries(values).flatMap(([name, value]) => {
      if (!RESERVED_PARAMETERS.includes(name)) {
        return [[name, { value }]];
      }
      cardLog.warning(
        `The parameter name '${name}' is reserved for cards. Can not be used for creating custom parameter.`,
      );
      return [];
    });
    this.internal.parameters.setData({
      ...ParameterMap.getParamsForModel(),
      ...Object.fromEntries(records),
    });
  }

  /** A card that stays open overnight asks for the new day's data. Within a day the moment stays. */
  followDay(): void {
    const { parameters } = this.internal;
    for (const [name, value] of Object.entries(ParameterMap.getParamsForModel())) {
      const former = parameters.getProperty(`/${name}`);
      // the card's own parameter of that name is a record
      if (typeof former === 'string' && dayOf(former) !== dayOf(value)) {
        const change = () => void parameters.setProperty(`/${name}`, value);
        const content = this.card.getBaseContent();
        content ? content.takeData(parameters, true, change) : change();
      }
    }
  }

  addTexts(bundle: ResourceBundle | undefined): void {
    if (bundle) {
      this.internal.i18n.enhance(bundle);
    }
  }

  /** Drops what belongs to one manifest. */
  reset(): void {
    this.replaceDefault(new FormDataModel());
    this.internal.i18n.removeEnhancements();
    this.internal.filters.setData({});
    this.internal.paginator.setData({ skip: 0, pageIndex: 0 });
    this.removeNamed();
  }

  destroy(): void {
    const models = [this.defaultModel, ...Object.values(this.internal), ...this.named.values()];
    for (const model of models) {
      model.destroy();
    }
  }

  private isFree(name: string): boolean {
    const subject = `The model name (data section name) '${name}'`;
    if (Object.hasOwn(this.internal, name)) {
      cardLog.error(
        `${subject} is reserved for cards. Can not be used for creating a custom model.`,
      );
      return false;
    }
    if (this.named.has(name)) {
      cardLog.error(`${subject} is already used.`);
      return false;
    }
    return true;
  }

  private removeNamed(): void {
    for (const [name, model] of this.named) {
      this.card.setModel(null, name);
      model.destroy();
    }
    this.named.clear();
  }
}

export default CardModels;

/** In the user's time zone. */
function dayOf(time: string): string {
  return ZT5Date.getInstance(time).toDateString();
}
