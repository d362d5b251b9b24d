import isPlainObject from '../../../../../base/util/isPlainObject.ts';
import type { Selector } from '../../../../framework/chartmodel/DataSelector.ts';
import type { DataContext } from '../../../../framework/chartmodel/types.ts';
import DataContextUtils from '../../../../framework/common/util/DataContextUtils.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';

/** How a chart's user names data points. */
export interface SelectionObject {
  data?: DataContext | null;
}

/** Finds the data points that contexts describe. The ids ascend; an empty context describes none. */
const PointQueries = {
  /** A context is any selector, such as that of a legend item. Its times may have any form. */
  getDataPointIds(context: Selector, service: InteractionService): string[] {
    return idsWhere(context, service, (own) => own);
  },

  /** Measures are compared as the numbers that the chart reports. */
  getTargets(objects: readonly (SelectionObject | null)[], service: InteractionService): string[] {
    const measures = service.getDataModel()?._rawData._FlatTableD?.getMeasures();

    return idsWhere(
      objects.map((object) => object?.data),
      service,
      (own) => DataContextUtils.convertBigNumString(measures, own),
    );
  },

  /** What tells a point from all others, whatever its values are: a context that also finds it in new data. */
  membersOf(id: string | number, service: InteractionService): DataContext {
    const model = service.getDataModel();
    const context = model?.getDataPoint(id)?.context() ?? {};
    const fields = Object.values(model?.getBindingMetaData() ?? {}).flat();
    const names = fields.filter(({ type }) => type === 'Dimension').map(({ id: name }) => name);

    return Object.fromEntries(
      ['measureNames', ...names]
        .filter((name) => Object.hasOwn(context, name))
        .map((name) => [name, context[name]]),
    );
  },
};

function idsWhere(
  selector: Selector,
  service: InteractionService,
  view: (context: DataContext) => DataContext,
): string[] {
  const matches = service.getSemanticManager().compileSelector(withoutAliases(selector));
  const points = service
    .getDataModel()
    ?.getDataPoints(
      (point) => !point.ignore && matches(view(point.context()), point.additionCtx()),
    );

  return points?.map(({ id }) => String(id)) ?? [];
}

/** A legend's context may name its measure a second time, under a key that no data point has. */
function withoutAliases(selector: Selector): Selector {
  if (!isPlainObject(selector)) {
    return selector;
  }
  const { measureNamesId, ...fields } = selector;
  return fields;
}

export default PointQueries;
