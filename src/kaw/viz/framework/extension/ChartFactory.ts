import LangManager from '../common/lang/LangManager.ts';
import Logger from '../common/log/Logger.ts';
import type { BaseChart, ExtensionChartClass } from './BaseChart.ts';

const ChartFactory = {
  /** A new extension chart. One that cannot be built is logged and costs only itself. */
  createChart(Definition: ExtensionChartClass | null | undefined): BaseChart | undefined {
    try {
      return Definition ? new Definition() : undefined;
    } catch (error) {
      Logger.error(LangManager.get('IDS_WRONG_EXTENSIONVERSION'), error);
      return undefined;
    }
  },
};

export default ChartFactory;
