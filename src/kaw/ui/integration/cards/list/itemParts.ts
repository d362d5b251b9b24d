/** The parts of list items that only some cards have. Their modules run when a card needs them. */
import cardLog from '../../util/cardLog.ts';

const itemParts = {
  getActionsStrip: () => kaw.ui.requireSync('kaw/ui/integration/controls/ActionsStrip'),
  getMicrochart: () => kaw.ui.requireSync('kaw/ui/integration/controls/Microchart'),
  getLegend: () => kaw.ui.requireSync('kaw/ui/integration/controls/MicrochartLegend'),
  getResizer: () => kaw.ui.requireSync('kaw/ui/integration/cards/list/MicrochartsResizeHelper'),

  /** False where the app has no micro charts: the list goes on without them. */
  async loadMicrocharts(): Promise<boolean> {
    try {
      await itemParts.getMicrochart().loadDependencies();
      return true;
    } catch {
      cardLog.warning('Micro charts are not available, so the list is shown without them.');
      return false;
    }
  },
};

export default itemParts;
