import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import type { ChartDataset } from '../../framework/core/options.ts';
import { Dataset } from './Dataset.ts';

/** Hands a dataset that is ready for the engine to the chart as it is. */
export class CustomDataset extends Dataset {
  static {
    declareClass(this, 'kaw.viz.zt5.data.CustomDataset', {
      metadata: { library: 'kaw.viz', properties: { data: { type: 'object' } } },
    });
  }

  constructor(...args: Arguments<CustomDataset>) {
    super(...args);
  }

  override getVIZDataset(): ChartDataset | undefined {
    return this.getData() ?? undefined;
  }

  override getRawDataset(): ChartDataset {
    return this.getData();
  }
}

export default CustomDataset;
