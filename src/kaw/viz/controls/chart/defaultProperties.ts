/*
 * Lays the settings of one chart type over the common ones, then converts the merged tree for that
 * type. Without a type the answer is an empty object, and the configuration is not read.
 */
import type { PropertyTree } from '../../framework/core/options.ts';
import type { UIConfig } from '../common/records.ts';
import ChartTypeUtil from '../common/utils/ChartTypeUtil.ts';
import Utils from '../common/utils/Utils.ts';
import VizUtils from '../common/utils/VizUtils.ts';

/** The properties that the configuration gives a new chart of the type. */
function defaultProperties(config: UIConfig, type: string | null | undefined): PropertyTree {
  if (!type) {
    return {};
  }
  const own = config.specificProperties?.[ChartTypeUtil.getChartId(type) ?? ''];
  const merged = Utils.updateJSON(config.defaultProperties, own);
  return VizUtils.convertProperties(merged, ChartTypeUtil.getVizType(type), type);
}

export default defaultProperties;
