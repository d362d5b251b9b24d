/*
 * Turns the filter sections of a manifest into filter controls and puts them in one bar. Each
 * section passes through a lookup of its class by type, then gets its card, key, configuration and
 * value binding. A section that yields no filter is logged and left out, and the others go on. The
 * bar is returned at once, while the filters' data may still be on its way.
 */
import { declareClass } from '../../base/declareClass.ts';
import type { Control } from '../../core/Control.ts';
import type { JSONModel } from '../../model/json/JSONModel.ts';
import type { CardFilter, FilterChange } from '../cards/filters/CardFilter.ts';
import { CardFilterBar } from '../cards/filters/CardFilterBar.ts';
import type { FilterSection } from '../manifest.ts';
import applyManifestValues from './applyManifestValues.ts';
import { BaseFactory } from './BaseFactory.ts';
import cardLog from './cardLog.ts';

type FilterClass = new () => CardFilter;

const loadSelect = () => kaw.ui.requireSync('kaw/ui/integration/cards/filters/CardSelectFilter');

/** By their types in lower case. A card loads only the kinds that it has. */
const KINDS = new Map<string, () => FilterClass>([
  ['select', loadSelect],
  ['string', loadSelect],
  ['integer', loadSelect],
  ['search', () => kaw.ui.requireSync('kaw/ui/integration/cards/filters/SearchFilter')],
  ['daterange', () => kaw.ui.requireSync('kaw/ui/integration/cards/filters/DateRangeFilter')],
  ['combobox', () => kaw.ui.requireSync('kaw/ui/integration/cards/filters/CardComboBoxFilter')],
]);

/** Makes the bar with the filters of a manifest. */
export class FilterBarFactory extends BaseFactory {
  static {
    declareClass(this, 'kaw.ui.integration.util.FilterBarFactory');
  }

  /**
   * The model holds the value of each filter when this returns. The bar fires "_filterBarDataReady"
   * later, once all filters have their data. Without a filter there is no bar.
   */
  create(
    sections: Record<string, FilterSection>,
    model: JSONModel,
    onChange: (event: FilterChange) => void,
  ): CardFilterBar | undefined {
    const filters: CardFilter[] = [];
    const readiness: Promise<unknown>[] = [];
    for (const [key, section] of Object.entries(sections)) {
      const filter = this._createFilter(key, section)?.attachChange(onChange);
      if (filter) {
        filters.push(filter);
        // The same path that _createFilter binds the filter's value to, so section key and model
        // property must stay equal.
        model.setProperty(`/${key}`, filter.getValueForModel());
        // Listens before the data configuration is set: a "_ready" fired during that call would
        // otherwise be missed, and the bar would never report its data.
        readiness.push(new Promise((resolve) => filter.attachEventOnce('_ready', resolve)));
        filter._setDataConfiguration(section.data);
      }
    }
    if (!filters.length) {
      return undefined;
    }

    const content = arrange(filters).addStyleClass('kawFCardFilterBarContent');
    const bar = new CardFilterBar({ content })._setFilters(filters);
    // Even if all are ready by now, this callback runs only after create has returned, so the
    // caller can still attach to the event.
    Promise.all(readiness).then(() => bar.fireEvent('_filterBarDataReady'));
    return bar;
  }

  _getClass(type: string | null | undefined): FilterClass | undefined {
    // A missing type counts as "select", and "DateRange" finds "daterange". An unknown type gives
    // undefined and loads nothing.
    return KINDS.get(String(type ?? 'select').toLowerCase())?.();
  }

  _createFilter(key: string, section: FilterSection | null): CardFilter | undefined {
    // A section that is null ends here too, and is logged with the type 'undefined'.
    const Filter = section && this._getClass(section.type);
    if (!Filter) {
      cardLog.error(`The filter '${key}' has the unknown type '${section?.type}'.`);
      return undefined;
    }
    const filter = new Filter().setCard(this._oCard).setKey(key).setConfig(section);
    filter.bindProperty('value', { model: 'filters', path: `/${key}` });
    return applyManifestValues(filter, { visible: filter.getParsedConfiguration().visible });
  }
}

export default FilterBarFactory;

function arrange(filters: CardFilter[]): Control {
  if (filters.length === 1) {
    const HBox = kaw.ui.requireSync('kaw/m/HBox');
    return new HBox({ wrap: 'Wrap', renderType: 'Bare', items: filters });
  }
  // Two or more filters share a layout whose items are 10rem to 20rem wide, and each field fills
  // its item. A single filter keeps its field's own width.
  for (const filter of filters) {
    filter.getField().setWidth('100%');
  }
  const Layout = kaw.ui.requireSync('kaw/ui/layout/AlignedFlowLayout');
  const layout = new Layout({ minItemWidth: '10rem', maxItemWidth: '20rem', content: filters });
  return layout.addStyleClass('kawFCardFilterBarAFLayout');
}
