/** The extension of every insight card: the formatters that its generated bindings call. */
import './library.ts';
import type { Attributes } from '../qo/navigation/semanticAttributes.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Extension } from '../ui/integration/Extension.ts';
import kpiStates from './extension/kpiStates.ts';
import kpiTexts from './extension/kpiTexts.ts';
import navigationVariant, { type NavigatingSection } from './extension/navigationVariant.ts';
import UrlGenerateHelper from './utils/UrlGenerateHelper.ts';

/**
 * A path into the manifest, not a URL itself: the entry found there is what content URLs are
 * prefixed with outside a batch.
 */
const SERVICE_ROOT = '/kaw.card/configuration/csrfTokens/token1/data/request/url';

/**
 * Joins the stateless formatters of kpiTexts and kpiStates with four methods that need the card.
 * These read the manifest or the model on each call, so they follow what the card holds at that
 * moment.
 */
export class CardExtension extends Extension {
  static {
    declareClass(this, 'kaw.insights.CardExtension', { metadata: { library: 'kaw.insights' } });
  }

  constructor(...args: Arguments<CardExtension>) {
    super(...args);
  }

  override init(): void {
    const { formatCriticality, calculateTrend, mapStateOrColor } = kpiStates;

    super.init();
    // The four methods are bound because they reach the card through `this`, which a function
    // handed over on its own would lose. Those of kpiStates call each other by the object's name
    // and need no binding.
    this.setFormatters({
      ...kpiTexts,
      formatCriticality,
      calculateTrend,
      mapStateOrColor,
      getColumnMinMax: this.getColumnMinMax.bind(this),
      formatNavigationParameters: this.formatNavigationParameters.bind(this),
      formatContentDataUrlForSemanticDate: this.formatContentDataUrlForSemanticDate.bind(this),
      formatHeaderDataUrlForSemanticDate: this.formatHeaderDataUrlForSemanticDate.bind(this),
    });
  }

  /** Of a property in the card's rows, among which 0 always counts. */
  getColumnMinMax(property: string, aggregate: 'min' | 'max', modelClassName = ''): number {
    const model = this.getCard()?.getModel();
    // Without a class name the rows are looked for where OData V2 puts them, under /d/results.
    const isV4 = modelClassName.includes('kaw.ui.model.odata.v4.ODataModel');
    const path = isV4 ? '/value' : '/d/results';
    // Rows below /content come first, then those at the root of the model; with neither, or
    // without a model, the result is 0.
    const rows: Attributes[] =
      model?.getProperty(`/content${path}`) ?? model?.getProperty(path) ?? [];
    const pick = aggregate === 'min' ? Math.min : Math.max;

    // Starting from 0 keeps 0 within the range: 5 and 8 give a minimum of 0 and a maximum of 8,
    // while -3 and 4 give -3 and 4.
    return rows.reduce((found: number, row) => pick(found, Number(row[property])), 0);
  }

  formatNavigationParameters(text?: string, attributes?: Attributes): string {
    return navigationVariant.formatNavigationParameters(this._getSection(), text, attributes);
  }

  /** As of now. Within a batch it is relative to the service. */
  formatContentDataUrlForSemanticDate(): string {
    const section = this._getSection();
    const { content } = UrlGenerateHelper.getDataUrls(section);

    // A batch request has the service URL already, so the content URL goes out as it is; otherwise
    // the manifest's URL and a slash are put before it.
    return section.data?.request?.batch
      ? content
      : `${this.getCard()?.getManifestEntry(SERVICE_ROOT)}/${content}`;
  }

  /**
   * Returned as the helper builds it, with no prefix in either case.
   */
  formatHeaderDataUrlForSemanticDate(): string {
    return UrlGenerateHelper.getDataUrls(this._getSection()).header;
  }

  /**
   * The empty object stands in for a missing card or entry, so callers can read optional members
   * without a test of their own.
   */
  _getSection(): NavigatingSection {
    return this.getCard()?.getManifestEntry('/kaw.card') ?? {};
  }
}

export default CardExtension;
