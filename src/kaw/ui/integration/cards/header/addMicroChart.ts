import type { NumericHeader } from '../../../../f/cards/NumericHeader.ts';
import type { ChartSection } from '../../controls/microchart/sections.ts';
import cardLog from '../../util/cardLog.ts';

/** Nothing waits for the chart, and where the app has no micro charts the header goes on without. */
async function addMicroChart(header: NumericHeader, section: ChartSection): Promise<void> {
  try {
    const Microchart = kaw.ui.requireSync('kaw/ui/integration/controls/Microchart');
    await Microchart.loadDependencies();
    if (!header.isDestroyed()) {
      header.setMicroChart(Microchart.create(section, true));
    }
  } catch {
    cardLog.warning('Micro charts are not available, so the header is shown without its chart.');
  }
}

export default addMicroChart;
