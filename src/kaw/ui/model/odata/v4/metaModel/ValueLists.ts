/**
 * The lists from which users choose the values of properties: where annotations say that they are, in this
 * service or in others, each of which gets one model for all its lists.
 */

import headersFor from '../../../../../base/security/headersFor.ts';
import isPlainObject from '../../../../../base/util/isPlainObject.ts';
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import OperationMode from '../../OperationMode.ts';
import _Helper from '../lib/_Helper.ts';
import type { MetadataValue } from '../lib/queryOptions.ts';
import type { ODataMetaModel } from '../ODataMetaModel.ts';
import operations, { type Overload } from './operations.ts';
import type { ServiceModel } from './ServiceModel.ts';
import ValueListKind from './ValueListKind.ts';

/**
 * Annotations of one element by term. The keys begin with "@" and can end with "#" and a
 * qualifier.
 */
type Terms = Record<string, MetadataValue>;

/** How a list is read, and which of its columns belong to which properties. */
export interface ValueListMapping extends Terms {
  /**
   * Set by `collect`; what `fetchValueListMappings` returns does not have it yet.
   */
  $model?: ServiceModel;
  /**
   * Set just for a fixed set of values, where the key no longer tells the qualifier.
   */
  $qualifier?: string;
}

export type Mappings = Record<string, ValueListMapping>;

/**
 * The `url` serves to name the source when two mappings clash; the list itself is read through
 * `model`.
 */
interface FoundMapping {
  qualifier: string;
  mapping: Terms;
  url: string;
  model: ServiceModel;
}

/**
 * The "@" belongs to the keys as the metadata has them; messages cut it off with `slice(1)`.
 */
const PREFIX = '@com.kaw.vocabularies.Common.v1.';
const LIST = `${PREFIX}ValueList`;
const MAPPING = `${PREFIX}ValueListMapping`;
const REFERENCES = `${PREFIX}ValueListReferences`;
const FIXED_VALUES = `${PREFIX}ValueListWithFixedValues`;
const RELEVANT_QUALIFIERS = `${PREFIX}ValueListRelevantQualifiers`;

/** Say where the list is; only a property's own service may. */
const PLACES = ['CollectionRoot', 'SearchSupported'];

export class ValueLists {
  /**
   * The keys are made by `getOrCreateSharedModel`: the flag `autoExpandSelect`, then the absolute
   * URL.
   */
  readonly mSharedModelByUrl = new Map<string, ServiceModel>();
  private readonly metaModel: ODataMetaModel;

  constructor(metaModel: ODataMetaModel) {
    this.metaModel = metaModel;
  }

  /**
   * Rejects if the path leads to no property. A property without annotations is no failure, but of
   * kind "None".
   */
  fetchValueListType(path: string): SyncPromise<ValueListKind> {
    const { metaModel } = this;
    const context = metaModel.getMetaContext(path);
    return SyncPromise.all([
      metaModel.fetchObject('', context),
      metaModel.fetchObject('@', context),
    ]).then(([property, terms]) => {
      if (!property) {
        throw new Error(`No metadata for ${path}`);
      }
      return kindOf(terms ?? {});
    });
  }

  /** By qualifier; a fixed set of values has just one list, under the empty name. */
  async requestValueListInfo(
    path: string,
    autoExpandSelect = false,
    context?: unknown,
  ): Promise<Mappings> {
    const { metaModel } = this;
    const metaPath = _Helper.getMetaPath(path);
    // Parameters are annotated by way of their operation, so "/my.Action/$Parameter/Price" gives
    // the owner "/my.Action". That name has a dot and is already qualified, while for
    // "/Orders/Price" the type's name must be requested.
    const ownerPath = metaPath.slice(0, metaPath.lastIndexOf('/')).replace('/$Parameter', '');
    const ownerName = ownerPath.slice(ownerPath.lastIndexOf('/') + 1);
    const [qualifiedName, property, terms = {}, overloads] = await Promise.all([
      ownerName.includes('.') ? ownerName : metaModel.requestObject(`${ownerPath}/@kawui.name`),
      metaModel.requestObject(metaPath),
      metaModel.requestObject(`${metaPath}@`),
      metaModel.requestObject(`${ownerPath}/@$zt5.overload`),
    ]);
    if (!property) {
      throw new Error(`No metadata for ${path}`);
    }

    // Referenced lists must come before the property's own: `collect` lets a later mapping with a
    // `CollectionRoot` replace an earlier one, but refuses the opposite order as a duplicate.
    const found = [
      ...(await this.requestReferenced(
        terms,
        autoExpandSelect,
        qualifiedName,
        property,
        overloads,
      )),
      ...mappingsIn(terms).map(([qualifier, mapping]) => ({
        qualifier,
        mapping,
        url: metaModel.sUrl,
        model: metaModel.oModel,
      })),
    ];
    let mappings = this.collect(found, path, autoExpandSelect);
    if (Object.keys(mappings).length === 0) {
      throw new Error(`No annotation '${REFERENCES.slice(1)}' for ${path}`);
    }

    // Without a context there is no entity to evaluate the qualifiers for, and the lists stay
    // unfiltered. This has to precede `onlyMapping`, which may find a single list just because the
    // others were dropped here.
    if (terms[RELEVANT_QUALIFIERS] && context) {
      mappings = await this.filterValueListRelevantQualifiers(
        mappings,
        terms[RELEVANT_QUALIFIERS],
        `${metaPath}${RELEVANT_QUALIFIERS}`,
        context,
      );
    }
    return terms[FIXED_VALUES] ? onlyMapping(mappings, path) : mappings;
  }

  /** The lists that a service has for a property of this one, or for a parameter. */
  fetchValueListMappings(
    model: ServiceModel,
    ownerName: string,
    property: unknown,
    overloads?: Overload[],
  ): SyncPromise<Mappings> {
    const other = model.getMetaModel();
    // Annotations can be looked up by schema once the metadata is loaded; before that,
    // `ScopeLoader` answers with none.
    return other.fetchEntityContainer().then(() => {
      const isDataService = other === this.metaModel;
      const annotations = other._getAnnotationsForSchema(_Helper.namespace(ownerName));
      const targets = this.findTargets(Object.keys(annotations), ownerName, property, overloads);

      // The first foreign target already throws. The property's own service is exempt, as it
      // naturally annotates other elements of the same namespace.
      for (const target of isDataService ? [] : targets.others) {
        throw new Error(
          `Unexpected annotation target '${target}' with namespace of data service in ${model.sServiceUrl}`,
        );
      }
      if (targets.own.length === 0) {
        throw new Error(`No annotation '${MAPPING.slice(1)}' in ${model.sServiceUrl}`);
      }
      // `Object.assign` lets the last source win, so the order is reversed to give the first
      // target precedence. If both "my.Act(my.Order)/Price" and "my.Act/Price" have a term, the
      // value at the first of them in `own` stays.
      const terms: Terms = Object.assign(
        {},
        ...targets.own.toReversed().map((target) => annotations[target]),
      );
      const place = `for target '${targets.own[0]}'`;
      if (!isDataService) {
        refuseOtherTerms(terms, place, model.sServiceUrl);
      }
      return Object.fromEntries(
        mappingsIn(terms).map(([qualifier, mapping, term]) => {
          // `requestValueListInfo` takes the mappings of the property's own service straight from
          // its terms, so they do not meet this check and may have these two names.
          for (const name of PLACES.filter((one) => one in mapping)) {
            throw new Error(
              `Property '${name}' is not allowed in annotation '${term.slice(1)}' ${place} in ${model.sServiceUrl}`,
            );
          }
          return [qualifier, mapping];
        }),
      );
    });
  }

  /** Keeps the lists whose qualifiers the annotation gives for the entity. */
  async filterValueListRelevantQualifiers(
    mappings: Mappings,
    qualifiers: unknown,
    annotationPath: string,
    context: MetadataValue,
  ): Promise<Mappings> {
    const relevant = await this.metaModel.requestValue4Annotation(
      qualifiers,
      annotationPath,
      context,
    );
    // The annotation may yield one qualifier or a list of them; `flat` makes both a list.
    // Qualifiers without a mapping are ignored, and if none fits, the result is empty rather than
    // an error.
    return Object.fromEntries(
      Object.entries(mappings).filter(([qualifier]) => [relevant].flat().includes(qualifier)),
    );
  }

  /** The model for a service, which belongs to the meta model. */
  getOrCreateSharedModel(
    url: string,
    copyAnnotations?: boolean,
    autoExpandSelect = false,
  ): ServiceModel {
    const { metaModel } = this;
    const { oModel: owner, sLanguage: language } = metaModel;
    const serviceUrl = metaModel.getAbsoluteServiceUrl(url);
    // Models that differ in `autoExpandSelect` are kept apart. `copyAnnotations` is not in the
    // key, so it has an effect only when the model is created.
    const key = `${autoExpandSelect}${serviceUrl}`;
    const existing = this.mSharedModelByUrl.get(key);
    if (existing) {
      return existing;
    }

    // The model is of the same class as the owner, whose constructor must therefore accept these
    // settings.
    const Model = owner.constructor as new (settings: object) => ServiceModel;
    const model = new Model({
      autoExpandSelect,
      ...(!copyAnnotations && { groupId: '$direct' }),
      httpHeaders: headersFor(serviceUrl, owner.sServiceUrl, owner.getHttpHeaders()),
      ...(language && { metadataUrlParams: { 'kaw-language': language } }),
      operationMode: OperationMode.Server,
      serviceUrl,
      sharedRequests: true,
    });
    // If this meta model itself takes its annotations from another, the new one is pointed to that
    // other directly.
    if (copyAnnotations) {
      model.getMetaModel()._copyAnnotations(metaModel.oMetaModelForAnnotations ?? metaModel);
    }
    // A shared model leaves it to the owner whether and when a failed request is repeated.
    model.setRetryAfterHandler((error) => owner.getOrCreateRetryAfterPromise(error));
    this.mSharedModelByUrl.set(key, model);
    return model;
  }

  destroy(): void {
    for (const model of this.mSharedModelByUrl.values()) {
      model.destroy();
    }
    this.mSharedModelByUrl.clear();
  }

  private async requestReferenced(
    terms: Terms,
    autoExpandSelect: boolean,
    ownerName: string,
    property: unknown,
    overloads: Overload[] | undefined,
  ): Promise<FoundMapping[]> {
    // A qualifier at the references themselves plays no part: those of the lists come from the
    // mappings in the referenced service.
    const urls = Object.keys(terms)
      .filter((term) => isTerm(term, REFERENCES))
      .flatMap((term) => terms[term] as string[]);
    const lists = urls.map(async (url) => {
      const model = this.getOrCreateSharedModel(url, true, autoExpandSelect);
      const mappings = await this.fetchValueListMappings(model, ownerName, property, overloads);
      return Object.entries(mappings).map(([qualifier, mapping]) => ({
        qualifier,
        mapping,
        url,
        model,
      }));
    });
    // The order of the URLs is kept, whichever answers first. One service that fails makes the
    // whole request fail.
    return (await Promise.all(lists)).flat();
  }

  /** One list for each qualifier. The property's own service may say where a list that others name is. */
  private collect(found: FoundMapping[], path: string, autoExpandSelect: boolean): Mappings {
    const sources = new Map<string, string>();
    const mappings: Mappings = {};

    for (const { qualifier, mapping, url, model: given } of found) {
      const { CollectionRoot, SearchSupported: _isSearchable, ...rest } = mapping;
      const model = CollectionRoot
        ? this.getOrCreateSharedModel(CollectionRoot, true, autoExpandSelect)
        : given;
      // Say a referenced service gives the qualifier "A", and the own mapping "A" has that service
      // as its `CollectionRoot`. Both lead to the same shared model, and the own mapping replaces
      // the other. This compares identity, so both models must be requested with the same
      // `autoExpandSelect`. Without a `CollectionRoot`, or with one elsewhere, the second "A" is a
      // duplicate.
      const isSame = CollectionRoot && mappings[qualifier]?.$model === model;
      if (sources.has(qualifier) && !isSame) {
        throw new Error(
          `Annotations '${MAPPING.slice(1)}' with identical qualifier '${qualifier}' for property ${path} in ${sources.get(qualifier)} and ${url}`,
        );
      }
      sources.set(qualifier, url);
      // The result is a copy, so `$model` does not get into the annotations of the metadata.
      mappings[qualifier] = { ..._Helper.clone(rest), $model: model };
    }
    return mappings;
  }

  /** Those of the property, the most exact first, and those that are neither its nor an operation's. */
  private findTargets(
    candidates: string[],
    ownerName: string,
    property: MetadataValue,
    overloads: Overload[] = [],
  ): { own: string[]; others: string[] } {
    // Parameters have a `$Name`, other properties do not. Those are compared by identity: a
    // derived type shares the property objects of its base type, so targets at either type lead to
    // the same object.
    if (!property.$Name) {
      const isOwn = (target: string) => this.metaModel.getObject(`/${target}`) === property;
      return {
        own: candidates.filter(isOwn),
        others: candidates.filter((target) => !isOwn(target)),
      };
    }

    // The targets of a parameter depend on the signature of its operation, which is clear for a
    // single overload only.
    if (overloads.length !== 1) {
      throw new Error(`Expected a single overload, but found ${overloads.length}`);
    }
    const known = operations.getTargets(ownerName, overloads[0], `/${property.$Name}`);
    // Filtering `known` rather than `candidates` keeps its order, on which the precedence of terms
    // rests. A target whose meta path equals the last known one concerns the same parameter, and
    // is not reported as foreign.
    return {
      own: known.filter((target) => candidates.includes(target)),
      others: candidates.filter(
        (target) => !known.includes(target) && _Helper.getMetaPath(target) !== known.at(-1),
      ),
    };
  }
}
export default ValueLists;

/**
 * The "#" matters: "ValueList" is also the beginning of "ValueListMapping", which a bare prefix
 * test would take for the same term.
 */
function isTerm(name: string, term: string): boolean {
  return name === term || name.startsWith(`${term}#`);
}

function kindOf(terms: Terms): ValueListKind {
  if (terms[FIXED_VALUES]) {
    return ValueListKind.Fixed;
  }
  // The first term that matches decides. A mapping means a fixed set only if `SearchSupported` is
  // exactly false; left out, it counts as searchable.
  for (const [name, value] of Object.entries(terms)) {
    if (isTerm(name, REFERENCES) || isTerm(name, LIST)) {
      return ValueListKind.Standard;
    }
    if (isTerm(name, MAPPING)) {
      return value.SearchSupported === false ? ValueListKind.Fixed : ValueListKind.Standard;
    }
  }
  return ValueListKind.None;
}

function mappingsIn(terms: Terms): [qualifier: string, mapping: Terms, term: string][] {
  // The qualifier follows the "#", so "ValueListMapping#in" gives "in"; without one, the slice
  // starts behind the end and gives "". Values that are no objects are passed over, such as a text
  // that annotates a mapping under a longer name.
  return Object.entries(terms)
    .filter(([name, value]) => isTerm(name, MAPPING) && isPlainObject(value))
    .map(([name, value]) => [name.slice(MAPPING.length + 1), value, name]);
}

function refuseOtherTerms(terms: Terms, place: string, serviceUrl: string): void {
  for (const name of Object.keys(terms).filter((term) => !isTerm(term, MAPPING))) {
    throw new Error(
      `Unexpected annotation '${name.slice(1)}' ${place} with namespace of data service in ${serviceUrl}`,
    );
  }
}

/**
 * Moves the single list to the empty name: `{ in: mapping }` becomes `{ "": mapping }` with "in"
 * as its `$qualifier`. None or several lists are an error.
 */
function onlyMapping(mappings: Mappings, path: string): Mappings {
  const entries = Object.entries(mappings);
  if (entries.length !== 1) {
    throw new Error(
      `Annotation '${FIXED_VALUES.slice(1)}' but not exactly one '${MAPPING.slice(1)}' for property ${path}`,
    );
  }
  const [[$qualifier, mapping]] = entries as [[string, ValueListMapping]];
  return { '': { ...mapping, $qualifier } };
}
