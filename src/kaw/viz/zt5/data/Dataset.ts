import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Element } from '../../../ui/core/Element.ts';
import type { Context } from '../../../ui/model/Context.ts';
import type { ChartDataset } from '../../framework/core/options.ts';
import '../../library.ts';

/** What a chart control takes its data from. It offers the data in the forms that it can. */
export class Dataset extends Element {
  static {
    declareClass(this, 'kaw.viz.zt5.data.Dataset', {
      metadata: { library: 'kaw.viz', abstract: true },
    });
  }

  constructor(...args: Arguments<Dataset>) {
    super(...args);
  }

  /** False while the data is on its way. */
  isReady(): boolean {
    return true;
  }

  /** What the legacy charts take. Nothing while there is no data. */
  getVIZDataset(): ChartDataset | undefined {
    return undefined;
  }

  getRawDataset?(): ChartDataset;
  getVIZFlatDataset?(): ChartDataset;
  getVIZCrossDataset?(): ChartDataset;
  /** The row that a data point of the chart stands for. */
  findContext?(point: object | null | undefined): Context | null;
}

export default Dataset;
