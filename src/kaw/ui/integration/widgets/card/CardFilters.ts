/** The filter bar of a card, and what a change of a filter leads to. */
import isEmptyObject from '../../../../base/util/isEmptyObject.ts';
import ObjectPath from '../../../../base/util/ObjectPath.ts';
import type { JSONModel } from '../../../model/json/JSONModel.ts';
import type { CardFilter, FilterChange } from '../../cards/filters/CardFilter.ts';
import type { CardFilterBar } from '../../cards/filters/CardFilterBar.ts';
import type { ChoiceValue } from '../../cards/filters/CardSelectFilter.ts';
import type { FilterSection } from '../../manifest.ts';
import cardLog from '../../util/cardLog.ts';
import type { Card } from '../Card.ts';

export class CardFilters {
  private readonly card: Card;
  /** The loads that the latest change has set off. */
  private awaitedData: Promise<unknown> | undefined;

  constructor(card: Card) {
    this.card = card;
  }

  apply(): void {
    const { card } = this;
    this.awaitedData = undefined;
    const bar = this.createBar();
    card.destroyAggregation('_filterBar');
    if (bar) {
      bar.attachEventOnce('_filterBarDataReady', card._readiness.reporter('_filterBarReady'));
      card.setAggregation('_filterBar', bar);
    } else {
      card._readiness.report('_filterBarReady');
    }
  }

  createBar(): CardFilterBar | undefined {
    const { card } = this;
    const { filters } = card._processing.getConfiguration();
    if (!filters || isEmptyObject(filters)) {
      return undefined;
    }
    const Factory = kaw.ui.requireSync('kaw/ui/integration/util/FilterBarFactory');
    const model = card._models.internal.filters;
    return new Factory(card).create(filters, model, (event) => this.onChange(event));
  }

  setValue(key: string, value: unknown): void {
    const { card } = this;
    if (!Object.hasOwn(card._processing.getConfiguration().filters ?? {}, key)) {
      cardLog.error(`Filter with key '${key}' does not exist in the manifest section 'filters'.`);
      return;
    }
    card
      .getFilters()
      .find((filter) => filter.getKey() === key)
      ?.setValueFromOutside(value);
  }

  /** "Today" means another day after midnight. */
  followTime(): void {
    for (const filter of this.card.getFilters()) {
      filter._followTime();
    }
  }

  /** Meanwhile the card would show a filter's new value with the data of its former one. */
  isAwaitingData(): boolean {
    return !!this.awaitedData;
  }

  /** The current values by their keys. */
  getValues(): Map<string, unknown> {
    const entries = Object.entries<{ value?: unknown }>(
      this.card._models.internal.filters.getData(),
    );
    return new Map(entries.map(([key, entry]) => [key, entry?.value]));
  }

  /** What is picked, as far as it tells one record from another. */
  getPicked(): unknown[] {
    const filters = Object.values<Partial<ChoiceValue>>(
      this.card._models.internal.filters.getData(),
    );
    // the text of an entry may have a count in it, which changes
    return filters.map(({ value, selectedItem }) => selectedItem?.key || value);
  }

  /** What of the model's data the filters offer: without it, the user could pick no other value. */
  getEntriesOf(model: JSONModel): unknown {
    const kept = {};
    for (const filter of this.card.getFilters()) {
      const binding = filter.getField().getBinding('items');
      const path = binding?.getModel() === model && binding.getResolvedPath();
      const parts = path ? path.split('/').filter(Boolean) : [];
      if (path && parts.length === 0) {
        return model.getData();
      }
      if (path) {
        ObjectPath.set(parts, model.getProperty(path), kept);
      }
    }
    return kept;
  }

  private onChange(event: FilterChange): void {
    const { card } = this;
    const filter = event.getSource();
    this.followTime();
    card.fireConfigurationChange({ changes: describeChange(filter) });
    card.getPaginator()?.reset();
    card._processing.followFilters();
    card.getDataProviderFactory()?.retryForFilters();
    this.reportWithData();
    this.closeForm();
  }

  /** It is open or closed to its user as it is rendered, and who was in it before may have kept it open. */
  private async closeForm(): Promise<void> {
    const { card } = this;
    if (card.getBaseContent()?.hasForm()) {
      card.getBaseContent()?.invalidate();
      await card.getDataProviderFactory()?.whenUpdated();
      card.getBaseContent()?.invalidate();
    }
  }

  /** One change of state tells of the values and of the data that they lead to, and of what else is being loaded. */
  async reportWithData(loading?: Promise<void>): Promise<void> {
    const { card } = this;
    const updating = card.isReady() ? card.getDataProviderFactory()?.whenUpdated() : undefined;
    const awaited = updating && Promise.all([updating, loading]);
    this.awaitedData = awaited;
    if (awaited) {
      clearTimeout(card._stateTimer);
      await awaited;
    }
    if (awaited === this.awaitedData) {
      this.awaitedData = undefined;
      card._reportChange();
    }
  }
}

export default CardFilters;

/** As a manifest has it, where a text that looks like a binding would be one. */
function describeChange(filter: CardFilter): Record<string, unknown> {
  const section: FilterSection = {};
  filter.writeValueToConfiguration(section);
  const path = `/kaw.card/configuration/filters/${filter.getKey()}`;
  return Object.fromEntries(
    Object.entries(section).map(([name, value]) => [`${path}/${name}`, value]),
  );
}
