import coreItems from '../../../../m/inputUtils/coreItems.ts';
import { SearchField } from '../../../../m/SearchField.ts';
import { declareClass } from '../../../base/declareClass.ts';
import type { Arguments } from '../../../base/declared.ts';
import applyManifestValues from '../../util/applyManifestValues.ts';
import { CardFilter, type FilterValue } from './CardFilter.ts';

/** Filters by a text. Its value is escaped, so that a request can put it between double quotes. */
export class SearchFilter extends CardFilter {
  static {
    declareClass(this, 'kaw.ui.integration.cards.filters.SearchFilter', {
      metadata: { library: 'kaw.ui.integration' },
      renderer: { apiVersion: 2 },
    });
  }

  constructor(...args: Arguments<SearchFilter>) {
    super(...args);
  }

  declare _field: SearchField | undefined;

  override getValueForModel(): FilterValue {
    return { value: escapeQuotes(coreItems.queryOf(this.getField().getValue())) };
  }

  override setValueFromOutside(value: unknown): void {
    this.getField().setValue(String(value ?? ''));
    this._syncValue();
  }

  override _createField(): SearchField {
    const field = new SearchField({
      change: () => this._syncValue(),
      // the same text is no change, but its data may have failed to come
      search: () => this.getCardInstance()._errors.isOfRequest() && this._syncValue(),
    });
    field.setValue(unescapeQuotes(this._readInitialText(this.getConfig().value)));
    return applyManifestValues(field, { placeholder: this.getParsedConfiguration().placeholder });
  }
}
export default SearchFilter;

/** Backslashes before a quote, also before the closing one of the request, would undo its escape. */
function escapeQuotes(text: string): string {
  return text.replace(/(\\+)("?)|"/g, (match, run = '', quote, at: number) => {
    if (quote || !run) {
      return `${run}${run}\\"`;
    }
    return at + match.length === text.length ? run + run : run;
  });
}

function unescapeQuotes(text: string): string {
  return text.replace(/(\\+)("?)/g, (match, run: string, quote: string, at: number) => {
    if (quote) {
      return `${run.slice(0, Math.floor(run.length / 2))}"`;
    }
    return at + match.length === text.length ? run.slice(0, Math.ceil(run.length / 2)) : run;
  });
}
