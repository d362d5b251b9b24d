/** The parts of list items that only some cards have. Their modules run when a card needs them. */
import requireModule from '../../../../base/util/requireModule.ts';
import type { List } from '../../../../m/List.ts';
import type { Control } from '../../../core/Control.ts';
import cardLog from '../../util/cardLog.ts';
import type { ChartSection } from './sections.ts';

export interface Microchart extends Control {
  getChart?(): Control | null | undefined;
}

interface Legend extends Control {
  initItemsTitles(bars: object[] | undefined, path: string | undefined): void;
}

export interface MicrochartClasses {
  Microchart: { loadDependencies(): Promise<unknown>; create(section: ChartSection): Microchart };
  Legend: new (settings: {
    chart: Control | null | undefined;
    visible: ChartSection['visible'];
  }) => Legend;
  Resizer: new (list: List) => { destroy(): void };
}

const itemParts = {
  getActionsStrip: () => kaw.ui.requireSync('kaw/ui/integration/controls/ActionsStrip'),

  /** Answers nothing where the app has no micro charts: the list goes on without them. */
  async loadMicrocharts(): Promise<MicrochartClasses | undefined> {
    try {
      const Microchart = await requireModule<MicrochartClasses['Microchart']>(
        'kaw/ui/integration/controls/Microchart',
      );
      await Microchart.loadDependencies();
      return {
        Microchart,
        Legend: await requireModule<MicrochartClasses['Legend']>(
          'kaw/ui/integration/controls/MicrochartLegend',
        ),
        Resizer: await requireModule<MicrochartClasses['Resizer']>(
          'kaw/ui/integration/cards/list/MicrochartsResizeHelper',
        ),
      };
    } catch {
      cardLog.warning('Micro charts are not available, so the list is shown without them.');
      return undefined;
    }
  },
};

export default itemParts;
