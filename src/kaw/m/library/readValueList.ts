/** Reads, from the annotations of an OData service, where the values of a bound property come from. */

import { ManagedObject } from '../../ui/base/ManagedObject.ts';
import type { Control } from '../../ui/core/Control.ts';
import type { Model } from '../../ui/model/Model.ts';
import type { ODataModel } from '../../ui/model/odata/v2/ODataModel.ts';

export interface ValueList {
  searchSupported: boolean;
  /** By property of the model: the property of the value list that it narrows. */
  inParameters: Record<string, { value: string }>;
  /** The property that the input is bound to. */
  inProperty: string;
  collectionPath: string;
  /** The name of the service's model in the page. */
  model: string | undefined;
  /** The properties of the value list that a row shows, the field's own first. */
  selection: string[];
  /** The template of the rows. */
  listItem: Control;
}

interface ValueListAnnotation {
  CollectionPath: { String: string };
  SearchSupported?: { Bool: string };
  Parameters?: Parameter[];
}

interface Parameter {
  RecordType?: string;
  LocalDataProperty?: { PropertyPath: string };
  ValueListProperty: { String: string };
}

type ControlClass = new (settings: object) => Control;

/** Null where the input's value has no value list, or its annotation is not to be used. */
function readValueList(input: Control, useAnnotation: boolean): ValueList | null {
  const binding = input.getBinding('value');
  const context = binding?.getContext();
  const path = binding?.getPath() ?? '';
  const annotation =
    useAnnotation && context && findAnnotation(context.getModel(), context.getPath(), path);
  if (!annotation) {
    return null;
  }

  const { Parameters: parameters = [] }: ValueListAnnotation = annotation;
  const isOwn = (parameter: Parameter) => parameter.LocalDataProperty?.PropertyPath === path;
  // the field takes the first text of a picked row
  const columns = [...parameters.filter(isOwn), ...parameters.filter((each) => !isOwn(each))];
  const inParameters = parameters.flatMap(({ RecordType, LocalDataProperty, ValueListProperty }) =>
    LocalDataProperty && /ParameterIn(Out)?$/.test(RecordType ?? '')
      ? [[LocalDataProperty.PropertyPath, { value: ValueListProperty.String }] as const]
      : [],
  );
  const selection = columns.map(({ ValueListProperty }) => ValueListProperty.String);
  const model = input.getBindingInfo('value')?.parts?.[0]?.model;
  return {
    searchSupported: annotation.SearchSupported?.Bool === 'true',
    inParameters: Object.fromEntries(inParameters),
    inProperty: path,
    collectionPath: annotation.CollectionPath.String,
    model,
    selection,
    listItem: createRow(input, selection, model),
  };
}

function findAnnotation(
  model: Model,
  entityPath: string,
  property: string,
): ValueListAnnotation | undefined {
  if (!isServiceModel(model)) {
    return undefined;
  }
  const type = model.oMetadata._getEntityTypeByPath(entityPath);
  const all = model.getServiceAnnotations()?.propertyAnnotations;
  const terms = (type && all?.[`${type.namespace}.${type.name}`]?.[property]) ?? {};
  const term = Object.keys(terms).find((name) => name.endsWith('.ValueList'));
  return term ? (terms[term] as unknown as ValueListAnnotation) : undefined;
}

function isServiceModel(model: Model): model is ODataModel {
  return model.isA('kaw.ui.model.odata.v2.ODataModel');
}

/** Gives the input a column for each property, and answers a row for them that ends with the input. */
function createRow(input: Control, properties: string[], model?: string): Control {
  const [Column, Row, Label] = ['Column', 'ColumnListItem', 'Label'].map((name) =>
    kaw.ui.requireSync<ControlClass>(`kaw/m/${name}`),
  );
  for (const property of properties) {
    // as a binding, what the service calls it could run functions of the page
    const text = ManagedObject.escapeSettingsValue(property);
    input.addAggregation('suggestionColumns', new Column({ header: new Label({ text }) }));
  }
  const row = new Row({ cells: properties.map((path) => new Label({ text: { path, model } })) });
  input.addDependent(row);
  return row;
}

export default readValueList;
