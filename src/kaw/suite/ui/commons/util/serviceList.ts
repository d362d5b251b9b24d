/** What an OData service knows of a list beyond the entries that were read. */
import type { Filter } from '../../../../ui/model/Filter.ts';
import type { ListBinding } from '../../../../ui/model/ListBinding.ts';
import type { ODataModel as ModelV2 } from '../../../../ui/model/odata/v2/ODataModel.ts';
import type { ODataModel as ModelV4 } from '../../../../ui/model/odata/v4/ODataModel.ts';
import { Sorter } from '../../../../ui/model/Sorter.ts';

/** Which entry of a list is meant: the first one in this order. */
interface Place {
  list: ListBinding;
  sorter: Sorter;
  filters: Filter[];
}

const serviceList = {
  /** Services refuse to search a number or a date for a text. Of other models, all can be searched. */
  holdsText(list: ListBinding, path: string): boolean {
    const field = `${list.getResolvedPath()}/${path}`;
    const type =
      modelV4(list)?.getMetaModel().getMetaContext(field).getProperty('$Type') ??
      modelV2(list)?.getProperty(`${field}/#@type`);
    return !type || type === 'Edm.String';
  },

  /** The least or the greatest value of all entries that the filters leave; undefined without a service. */
  readOutermost(
    list: ListBinding,
    path: string,
    end: 'least' | 'greatest',
    filters: Filter[],
  ): Promise<unknown> {
    const place = { list, sorter: new Sorter(path, end === 'greatest'), filters };
    const [v4, v2] = [modelV4(list), modelV2(list)];
    if (v4) {
      return readFromV4(v4, place, path);
    }
    return v2 ? readFromV2(v2, place, path) : Promise.resolve();
  },
};

export default serviceList;

function modelV4(list: ListBinding): ModelV4 | undefined {
  const model = list.getModel();
  return model?.isA('kaw.ui.model.odata.v4.ODataModel') ? (model as ModelV4) : undefined;
}

function modelV2(list: ListBinding): ModelV2 | undefined {
  const model = list.getModel();
  return model?.isA('kaw.ui.model.odata.v2.ODataModel') ? (model as ModelV2) : undefined;
}

async function readFromV4(
  model: ModelV4,
  { list, sorter, filters }: Place,
  path: string,
): Promise<unknown> {
  const ordered = model.bindList(list.getPath()!, list.getContext(), sorter, filters);
  try {
    const [entry] = await ordered.requestContexts(0, 1);
    return await entry?.requestProperty(path);
  } finally {
    ordered.destroy();
  }
}

function readFromV2(
  model: ModelV2,
  { list, sorter, filters }: Place,
  path: string,
): Promise<unknown> {
  return new Promise((resolve, reject) => {
    model.read(list.getPath()!, {
      context: list.getContext(),
      filters,
      sorters: [sorter],
      urlParameters: { $top: '1' },
      success: ({ results }) => resolve(results[0]?.[path]),
      error: reject,
    });
  });
}
