/** The selection variant that an insight card hands to the application that it opens. */
import parseJSON from '../../base/util/parseJSON.ts';
import type { DynamicDateValue } from '../../m/dynamicDate/dynamicDateKeys.ts';
import {
  SelectionVariant,
  type SelectionVariantJSON,
} from '../../qo/navigation/SelectionVariant.ts';
import semanticAttributes, { type Attributes } from '../../qo/navigation/semanticAttributes.ts';
import dateTexts from '../utils/dateTexts.ts';
import {
  type InsightParameter,
  InsightParameters,
  type NavigationParameters,
} from '../utils/InsightParameters.ts';
import semanticDates from '../utils/semanticDates.ts';
import UrlGenerateHelper, { type InsightSection } from '../utils/UrlGenerateHelper.ts';

interface WithActions {
  actions?: { parameters?: NavigationParameters }[];
}

export interface NavigatingSection extends InsightSection {
  header?: WithActions;
  content?: WithActions;
}

/** By the type of the property. */
const DATE_WRITERS = new Map<string, (date: Date, keepsTime: boolean) => string>([
  ['datetime', dateTexts.toText],
  ['string', dateTexts.toDigits],
]);

const navigationVariant = {
  /**
   * The JSON text of the parameters, with a variant of the attributes and the card's filters, whose
   * semantic dates are dates as of now. What the parameters name as "sensitiveProps" stays out of it and
   * of the `ibnParams`, and that list goes too.
   */
  formatNavigationParameters(section: NavigatingSection, text?: string, attributes?: Attributes) {
    const { sensitiveProps, ...parameters } = parseJSON(text || '{}');
    const isOpen = (name: string) => !holds(sensitiveProps, name);
    const insight = new InsightParameters(section.configuration?.parameters);

    if (insight.semanticNames.length > 0) {
      UrlGenerateHelper.semanticDateProcess(parameters, section);
    }
    parameters.ibnParams &&= pick(parameters.ibnParams, isOpen);
    if (attributes) {
      const open = pick(attributes, (name) => isOpen(name) && name !== '__metadata');
      const filters = collectFilters(section, insight, isOpen).toJSONObject();
      const mixed = semanticAttributes.mix(open, filters);
      parameters.selectionVariant = navigationVariant.stripSelectionVariantJSON(
        mixed.toJSONObject(),
      );
    }
    return JSON.stringify(parameters);
  },

  /** Takes the technical members out of the record itself. */
  stripSelectionVariantJSON(json?: SelectionVariantJSON): SelectionVariantJSON | undefined {
    if (json) {
      delete json['SelectionVariantID' in json ? 'SelectionVariantID' : 'PresentationVariantID'];
      delete json.Text;
      delete json.ODataFilterExpression;
      delete json.Version;
      delete json.FilterContextUrl;
      delete json.ParameterContextUrl;
    }
    return json;
  },

  /** Adds a dynamic date in the form that the property's filter restriction allows, if it has one. */
  addDateSelectOption(
    value: DynamicDateValue,
    type: string,
    name: string,
    annotations: Record<string, unknown>,
    variant: SelectionVariant,
    navigation?: NavigationParameters,
  ): void {
    const restriction = annotations['kaw:filter-restriction'];
    const write = DATE_WRITERS.get(type);
    const [start = '', end] = semanticDates.toDates(value).map((date) => write?.(date, true));

    if (restriction === 'single-value') {
      if (start && navigation?.ibnParams) {
        navigation.ibnParams = { ...navigation.ibnParams, [name]: start };
      }
      variant.addSelectOption(name, 'I', 'EQ', start);
    } else if (restriction === 'interval' && start && end) {
      variant.addSelectOption(name, 'I', 'BT', start, end);
    }
  },
};

export default navigationVariant;

function pick(record: Attributes, isWanted: (name: string) => boolean): Attributes {
  return Object.fromEntries(Object.entries(record).filter(([name]) => isWanted(name)));
}

function holds(record: Record<string, unknown> | undefined, name: string): boolean {
  return !!record && Object.hasOwn(record, name) && !!record[name];
}

/** A filter of one value that the actions of both header and content pass by name needs no select option. */
function collectFilters(
  section: NavigatingSection,
  parameters: InsightParameters,
  isOpen: (name: string) => boolean,
) {
  const names: string[] = parameters.find('_relevantODataFilters')?.value ?? [];
  const isPassed = (name: string) =>
    [section.header, section.content].every((part) =>
      holds(part?.actions?.[0]?.parameters?.ibnParams, name),
    );
  const variant = new SelectionVariant();

  for (const name of names.filter(isOpen)) {
    const ranges = holdsVariant(parameters.find(name)) ? parameters.getRanges(name, true) : [];
    if (!(isPassed(name) && semanticAttributes.isSingleValue(ranges))) {
      variant.massAddSelectOption(name, ranges);
    }
  }
  return variant;
}

function holdsVariant({ value }: InsightParameter = {}): boolean {
  return typeof value === 'object' || /^\s*\{/.test(String(value));
}
