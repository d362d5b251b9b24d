/** Finds, loads and makes the models that a manifest declares under "/kaw.zt5/models". */
import future from '../../../base/future.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import ObjectPath from '../../../base/util/ObjectPath.ts';
import { SyncPromise } from '../../base/SyncPromise.ts';
import { Model } from '../../model/Model.ts';
import ComponentHooks from '../ComponentHooks.ts';
import classLoading from '../classLoading.ts';
import type { Manifest } from '../Manifest.ts';
import owners from './owners.ts';
import type {
  ComponentConfig,
  DataSource,
  DataSourceSection,
  ModelConfigurations,
  ModelDeclarations,
  ModelSection,
} from './types.ts';

export interface ModelSections {
  models?: ModelSection | null | undefined;
  dataSources?: DataSourceSection | undefined;
  componentName: string | undefined;
}

const ODATA_V2 = 'kaw.ui.model.odata.v2.ODataModel';
const ODATA_V4 = 'kaw.ui.model.odata.v4.ODataModel';

const CLASS_BY_VERSION = new Map([
  ['2.0', ODATA_V2],
  ['4.0', ODATA_V4],
]);
const CLASS_BY_TYPE = new Map([
  ['JSON', 'kaw.ui.model.json.JSONModel'],
  ['XML', 'kaw.ui.model.xml.XMLModel'],
]);

/**
 * findClasses settles a class name for each model, loadClasses fetches those classes, and create
 * makes the models. create doesn't wait for anything, so the classes have to be there by then.
 */
const manifestModels = {
  /** Each declaration with the name of its class; one that has none is reported and left out. */
  findClasses({ models, dataSources, componentName }: ModelSections): ModelDeclarations | null {
    if (!models) {
      return null;
    }
    const found = Object.entries(models).flatMap(([name, given]) => {
      // The short form is widened first: "orders": "mainService" is treated as { dataSource:
      // 'mainService' }.
      const declaration = typeof given === 'string' ? { dataSource: given } : given;
      const { dataSource = '' } = declaration;
      const source = dataSources?.[dataSource];
      // A type in the model's own declaration wins; the data source is asked only when there is
      // none. If that gives nothing either, the model is reported and the empty list makes flatMap
      // drop it.
      const type =
        declaration.type ||
        (isPlainObject(source) && classOf(source, { dataSource, model: name, componentName }));
      if (!type) {
        future.errorThrows(
          `${componentName}: Component Manifest: Missing "type" for model "${name}". ${placeOf(name)}.`,
        );
      }
      return type ? [[name, { ...declaration, type }]] : [];
    });
    return Object.fromEntries(found);
  },

  /** A class that can't be loaded is reported; its model is left out later. */
  loadClasses(
    declarations: ModelDeclarations | null,
    componentName: string | undefined,
    sync?: boolean,
  ): SyncPromise<unknown> {
    const loads = Object.entries(declarations ?? {}).map(([name, { type }]) => {
      // Caught for each class by itself, so the report can name the model that needed it.
      const loading = classLoading.load(classLoading.toPath(type), !sync).catch((cause) => {
        future.errorThrows(
          `${componentName}: Component Manifest: Class "${type}" for model "${name}" could not be loaded. ${placeOf(name)}.`,
          { cause },
        );
      });
      return sync ? loading.unwrap() : loading;
    });
    return SyncPromise.all(loads);
  },

  create(
    configurations: ModelConfigurations,
    factoryConfig?: ComponentConfig,
    manifest?: Manifest,
  ): Map<string, Model> {
    const models = new Map<string, Model>();
    for (const [modelId, { type, settings = [] }] of Object.entries(configurations)) {
      // A list is spread over the constructor's parameters, while any other value becomes the
      // single argument: ['/a', { b: 1 }] gives two arguments, { b: 1 } gives one, and missing
      // settings give none.
      const model = construct(type, Array.isArray(settings) ? settings : [settings], modelId);
      // Only the two OData models are announced, and each before it enters the map that the caller
      // gets.
      if (model?.isA([ODATA_V2, ODATA_V4])) {
        const owner = owners.current();
        ComponentHooks.onModelCreated.execute({
          factoryConfig,
          manifest,
          model,
          modelId,
          ...(owner && { owner: { id: owner.getId(), config: owner._componentConfig } }),
        });
      }
      if (model) {
        models.set(modelId, model);
      }
    }
    return models;
  },
};

export default manifestModels;

function classOf(
  { type, settings }: DataSource,
  { dataSource, model, componentName }: Record<string, string | undefined>,
): string | undefined {
  // A source without a type counts as OData. Any other type is looked up by name, and one that
  // isn't listed gives undefined, which findClasses reports as a missing type.
  if (type && type !== 'OData') {
    return CLASS_BY_TYPE.get(type);
  }
  const version = settings?.odataVersion ?? '2.0';
  // "4.0" gives the V4 class, and a source without a version gives the V2 class. A version such as
  // "3.0" isn't in the map, so it is reported before V2 is used for it.
  if (!CLASS_BY_VERSION.has(version)) {
    future.errorThrows(
      `${componentName}: Component Manifest: Provided OData version "${version}" in dataSource "${dataSource}" for model "${model}" is unknown. ["kaw.app"]["dataSources"]["${dataSource}"].`,
      { suffix: `Falling back to default model type "${ODATA_V2}".` },
    );
  }
  return CLASS_BY_VERSION.get(version) ?? ODATA_V2;
}

/** The name stands in a manifest, so it reaches no other global function than a class of models. */
function construct(type: string, args: unknown[], name: string): Model | undefined {
  const found = ObjectPath.get(type) ?? kaw.ui.require(classLoading.toPath(type));
  if (classLoading.isSubclass(found, Model)) {
    return Reflect.construct(found, args);
  }
  // When nothing is found under the name, no second report is made here, as loadClasses has one
  // for a class that fails to load. create leaves the model out in both cases.
  if (found !== undefined) {
    future.errorThrows(
      `Component Manifest: Class "${type}" for model "${name}" is no kaw.ui.model.Model. ${placeOf(name)}.`,
    );
  }
  return undefined;
}

function placeOf(model: string): string {
  return `["kaw.zt5"]["models"]["${model}"]`;
}
