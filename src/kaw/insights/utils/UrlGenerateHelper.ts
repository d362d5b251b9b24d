/** Makes the OData V2 URLs of an insight card's header and content from its private parameters. */
import {
  type InsightParameter,
  InsightParameters,
  type NavigationParameters,
} from './InsightParameters.ts';
import SelectionVariantHelper from './SelectionVariantHelper.ts';
import semanticDates from './semanticDates.ts';

type Part = 'header' | 'content';

/** Relative to the service. Only a batch has one for the header. */
export type DataUrls = Record<Part, string>;

/** As much of the section "kaw.card" as is read here. */
export interface InsightSection {
  type?: string;
  configuration?: { parameters?: Record<string, InsightParameter> };
  data?: { request?: { url?: string; batch?: Partial<Record<Part, { url?: string }>> } };
}

/** They stand in a request for a URL that changes from day to day. */
const FORMATTER_CALLS = {
  header: '{= extension.formatters.formatHeaderDataUrlForSemanticDate() }',
  content: '{= extension.formatters.formatContentDataUrlForSemanticDate() }',
};

const UrlGenerateHelper = {
  formatSemanticDateTime: semanticDates.formatSemanticDateTime,
  getDateRangeValue: semanticDates.getDateRangeValue,

  /** As of now. Throws for a manifest that lacks what they are made of. */
  getDataUrls(section: InsightSection): DataUrls {
    const parameters = new InsightParameters(section.configuration?.parameters);
    const isBatch = !!requestOf(section).batch;
    const [variant, types] = [parameters.toVariant(), parameters.getTypes()];
    const path =
      parameters.get('_entitySet').value +
      (SelectionVariantHelper.getParameterQueryFromSV(variant, types) ?? '') +
      (parameters.find('_urlSuffix')?.value ?? '');
    const filter = SelectionVariantHelper.getFilterQueryFromSV(variant, types);

    const urlOf = (part: Part) => {
      const query = [filter, ...optionsOf(part, parameters, section.type)]
        .filter(Boolean)
        .join('&');
      return query ? `${path}?${query}` : path;
    };
    return { header: isBatch ? urlOf('header') : '', content: urlOf('content') };
  },

  /**
   * Writes the URLs into the parameters "_headerDataUrl" and "_contentDataUrl", and under those names
   * into the target. A parameter without a value stands for a URL that is made when it is needed: it is
   * answered, and written only for a target. Else the answer comes only with `returnBoth`.
   */
  processPrivateParams(
    { descriptorContent }: { descriptorContent: { 'kaw.card': InsightSection } },
    target?: Record<string, string>,
    returnBoth = false,
  ): DataUrls | undefined {
    const section = descriptorContent['kaw.card'];
    const urls = UrlGenerateHelper.getDataUrls(section);
    const parameters = new InsightParameters(section.configuration?.parameters);
    const request = requestOf(section);
    const { batch } = request;

    const write = (part: Part, partRequest: { url?: string } = {}) => {
      const name = `_${part}DataUrl`;
      const parameter = parameters.find(name);
      const isOpen = !!parameter && !parameter.value;

      if (parameter?.value && parameters.semanticNames.some((one) => urls[part].includes(one))) {
        partRequest.url = FORMATTER_CALLS[part];
        parameter.value = '';
      } else if (parameter && (!isOpen || (target && !returnBoth))) {
        parameter.value = urls[part];
        Object.assign(target ?? {}, { [name]: urls[part] });
      }
      return isOpen;
    };

    const isHeaderOpen = batch && write('header', batch.header);
    if (write('content', batch ? batch.content : request)) {
      return { header: isHeaderOpen ? urls.header : '', content: urls.content };
    }
    return returnBoth && parameters.find('_contentDataUrl') ? urls : undefined;
  },

  /** Brings the card's filters and parameters into the navigation parameters, and answers those. */
  semanticDateProcess(
    navigation: NavigationParameters,
    section: InsightSection,
  ): NavigationParameters {
    new InsightParameters(section.configuration?.parameters).toVariant(navigation);
    return navigation;
  },
};

export default UrlGenerateHelper;

function requestOf({ data }: InsightSection) {
  if (!data?.request) {
    throw new Error('The manifest of the insight card lacks a data request.');
  }
  return data.request;
}

/** Lists and tables always ask for their first page and the count of all rows. */
function optionsOf(part: Part, parameters: InsightParameters, cardType = ''): string[] {
  const option = (name: string): string => parameters.find(`_${part}${name}Query`)?.value ?? '';
  const paging = ['Table', 'List'].includes(cardType)
    ? ['$inlinecount=allpages', '$skip=0&$top=13']
    : [option('Top'), option('Skip')];

  return [option('Select'), option('Expand'), encodeOnce(option('Sort')), ...paging];
}

function encodeOnce(text: string): string {
  return /%[\da-f]{2}/i.test(text) ? text : encodeURI(text);
}
