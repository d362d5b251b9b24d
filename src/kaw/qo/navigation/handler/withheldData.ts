/** Takes out of app data what must not leave the application, by the annotations of its service. */
import Log from '../../../base/Log.ts';
import { BaseObject } from '../../../ui/base/BaseObject.ts';
import type { ODataModel as V2Model } from '../../../ui/model/odata/v2/ODataModel.ts';
import type { ODataModel as V4Model } from '../../../ui/model/odata/v4/ODataModel.ts';
import type { SelectionVariantJSON } from '../SelectionVariant.ts';
import type { AppData } from './AppData.ts';

/**
 * The selection variant is already an object here, not its JSON text, so its lists can be changed
 * directly.
 */
type ParsedAppData = AppData<SelectionVariantJSON>;

/** By their terms. Those of OData V4 begin with "@". */
// biome-ignore lint/suspicious/noExplicitAny: annotations of any vocabulary
type Annotations = Record<string, any>;

/**
 * The two versions differ in how they give annotations and the server's address, which is why the
 * helpers below ask isV4 first.
 */
type ServiceModel = V2Model | V4Model;

const V2_MODEL = 'kaw.ui.model.odata.v2.ODataModel';
const V4_MODEL = 'kaw.ui.model.odata.v4.ODataModel';

const MEASURE = 'com.kaw.vocabularies.Analytics.v1.Measure';
const FIELD_CONTROL = 'com.kaw.vocabularies.Common.v1.FieldControl';
const SENSITIVE_TERMS = [
  'com.kaw.vocabularies.PersonalData.v1.IsPotentiallySensitive',
  'com.kaw.vocabularies.UI.v1.ExcludeFromNavigationContext',
];
/**
 * These are withheld by name, whatever their annotations say, once the context URL has been
 * matched to the model.
 */
const TECHNICAL_PROPERTIES = ['@odata.context', '@odata.metadataEtag', 'KAW__Messages'];

const withheldData = {
  // Goes by class names, so neither model class has to be loaded for the test; both are imported
  // as types only.
  isServiceModel(model: unknown): model is ServiceModel {
    return BaseObject.isObjectA(model, [V2_MODEL, V4_MODEL]);
  },

  /** In place. While the metadata is not there, nothing can be told harmless, and all properties go. */
  remove(appData: ParsedAppData, model: ServiceModel, removeMeasures: boolean): void {
    const { FilterContextUrl, ParameterContextUrl, SelectOptions, Parameters } =
      appData.selectionVariant ?? {};
    // The names are gathered as they stand in the variant, with any "$Parameter." prefix, because
    // removal compares them in that form.
    const optionNames = (SelectOptions ?? []).map((entry) => entry.PropertyName);
    const parameterNames = (Parameters ?? []).map((entry) => entry.PropertyName);

    if (!model.getMetaModel().getObject('/')) {
      removeAllProperties(appData);
      Log.error('NavigationHandler: oMetadata are not fully loaded!');
      return;
    }
    // Options and parameters are judged separately, as each list has a context URL of its own and
    // may belong to another entity set.
    withheldData.removeProperties(
      findWithheld(optionNames, FilterContextUrl, model, removeMeasures),
      findWithheld(parameterNames, ParameterContextUrl, model, removeMeasures),
      appData,
    );
  },

  /** A select option goes with its texts and its semantic dates. */
  removeProperties(optionNames: string[], parameterNames: string[], appData: ParsedAppData): void {
    const { selectionVariant, valueTexts, semanticDates } = appData;

    removeFrom(selectionVariant?.SelectOptions, optionNames);
    removeFrom(semanticDates?.Dates, optionNames);
    for (const { PropertyTexts } of valueTexts?.Texts ?? []) {
      removeFrom(PropertyTexts, optionNames);
    }
    // A parameter can be listed with or without its prefix: the name "Region" takes out both
    // "Region" and "$Parameter.Region".
    removeFrom(
      selectionVariant?.Parameters,
      parameterNames.flatMap((name) => [name, `$Parameter.${name}`]),
    );
  },

  /** The absolute URL of the model's metadata. */
  constructContextUrl(model: ServiceModel): string {
    // The service URL may be relative, hence the base. Taking only the path drops a query:
    // "/srv/main/?x=1" ends up as "/srv/main/$metadata" behind the server.
    const { origin, pathname } = new URL(model.sServiceUrl, document.baseURI);
    const server = isV4(model) ? origin : model._getServerUrl();
    return `${server.replace(/\/$/, '')}${pathname.replace(/\/$/, '')}/$metadata`;
  },
};

export default withheldData;

/**
 * Empties the lists instead of replacing them, so whoever holds one of the arrays sees it empty
 * too. Lists that are absent are passed over.
 */
function removeAllProperties({ selectionVariant, valueTexts, semanticDates }: ParsedAppData): void {
  const { SelectOptions, Parameters } = selectionVariant ?? {};
  for (const list of [SelectOptions, Parameters, valueTexts?.Texts, semanticDates?.Dates]) {
    list?.splice(0);
  }
}

/** The context URL names a service and, behind "#", an entity set. Only the model's own is known. */
function findWithheld(
  names: string[],
  contextUrl: string | undefined,
  model: ServiceModel,
  removeMeasures: boolean,
): string[] {
  // "/srv/main/$metadata#Orders" gives the service and "Orders". Without a URL, without an entity
  // set, with a second "#" or for another service, no name is reported and the list stays as it
  // is.
  const [service, entitySet, ...rest] = contextUrl?.split('#') ?? [];
  if (!entitySet || rest.length > 0 || !isServiceOf(model, service)) {
    return [];
  }

  return names.filter((name) => {
    // The prefix is taken off for the lookup only, since the metadata knows the bare property
    // name; the filter returns the name as it was given.
    const annotations = annotationsOf(model, entitySet, name.replace(/^\$Parameter\./, ''));
    return TECHNICAL_PROPERTIES.includes(name) || isWithheld(annotations ?? {}, removeMeasures);
  });
}

/** Who appends "/$metadata" to a service URL that ends in a slash gets two of them. */
function isServiceOf(model: ServiceModel, url: string): boolean {
  return withheldData
    .constructContextUrl(model)
    .startsWith(url.replace('//$metadata', '/$metadata'));
}

/**
 * For V4, the "@" at the end of the path asks for the annotations of the property. For V2, the
 * result is the property's own entry in the entity type, which carries its annotations as members.
 * Either may be undefined.
 */
function annotationsOf(model: ServiceModel, entitySet: string, name: string) {
  if (isV4(model)) {
    return model.getMetaModel().getObject(`/${entitySet}/${name}@`);
  }
  const metaModel = model.getMetaModel();
  const typeName = metaModel.getODataEntitySet(entitySet)?.entityType;
  const type = typeName ? metaModel.getODataEntityType(typeName) : undefined;
  return type?.property?.find((property: Annotations) => property.name === name);
}

/**
 * Narrows the type as well, so that the code behind it can use the methods of one version.
 */
function isV4(model: ServiceModel): model is V4Model {
  return model.isA(V4_MODEL);
}

function isWithheld(annotations: Annotations, removeMeasures: boolean): boolean {
  // V4 annotations have their terms under "@", V2 annotations have them without it.
  const read = (term: string) => annotations[`@${term}`] ?? annotations[term];
  // V2 writes a boolean as text inside a record, so { Bool: 'false' } is truthy and has to be
  // ruled out by its text. A record without Bool counts as set, and so does a plain true.
  const isSet = (term: string) => !!read(term) && read(term).Bool !== 'false';
  const isMeasure = isSet(MEASURE) || annotations['kaw:aggregation-role'] === 'measure';
  const { $EnumMember, EnumMember } = read(FIELD_CONTROL) ?? {};

  // One reason is enough, but a measure is withheld only on request. An enum member is written as
  // type and value, so in "SomeType/Inapplicable" the second part decides.
  return (
    (removeMeasures && isMeasure) ||
    SENSITIVE_TERMS.some(isSet) ||
    ($EnumMember ?? EnumMember)?.split('/')[1] === 'Inapplicable'
  );
}

/**
 * The remaining entries are worked out before splice empties the array, and are put back into the
 * same array. All entries with a listed name go, duplicates included.
 */
function removeFrom(entries: { PropertyName: string }[] | undefined, names: string[]): void {
  entries?.splice(0, entries.length, ...entries.filter((one) => !names.includes(one.PropertyName)));
}
