import requireModule from '../../../../base/util/requireModule.ts';
import type { NumericHeader } from '../../../../f/cards/NumericHeader.ts';
import type { Control } from '../../../core/Control.ts';
import cardLog from '../../util/cardLog.ts';

interface MicrochartClass {
  loadDependencies(): Promise<unknown>;
  create(section: object, isInHeader: boolean): Control;
}

/** Nothing waits for the chart, and where the app has no micro charts the header goes on without. */
async function addMicroChart(header: NumericHeader, section: object): Promise<void> {
  try {
    const Microchart = await requireModule<MicrochartClass>(
      'kaw/ui/integration/controls/Microchart',
    );
    await Microchart.loadDependencies();
    if (!header.isDestroyed()) {
      header.setMicroChart(Microchart.create(section, true));
    }
  } catch {
    cardLog.warning('Micro charts are not available, so the header is shown without its chart.');
  }
}

export default addMicroChart;
