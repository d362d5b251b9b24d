import '../library.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { Control } from '../../core/Control.ts';
import applyManifestValues from '../util/applyManifestValues.ts';
import MicrochartRenderer from './MicrochartRenderer.ts';
import chartKinds from './microchart/chartKinds.ts';
import chartLibrary from './microchart/chartLibrary.ts';
import chartValues from './microchart/chartValues.ts';
import type { ChartSection } from './microchart/sections.ts';

/** The small chart of a list item or a numeric header, with its value beside it. */
export class Microchart extends Control {
  static {
    declareClass(this, 'kaw.ui.integration.controls.Microchart', {
      metadata: {
        library: 'kaw.ui.integration',
        properties: {
          displayValue: { type: 'string', defaultValue: '' },
          valueColor: { type: 'kaw.m.ValueColor', defaultValue: 'Neutral' },
          /** Counts where the size is Responsive. */
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: '1rem' },
          size: { type: 'kaw.m.Size', defaultValue: 'Responsive' },
        },
        aggregations: { chart: { type: 'kaw.ui.core.Control', multiple: false } },
      },
      renderer: MicrochartRenderer,
    });
  }

  constructor(...args: Arguments<Microchart>) {
    super(...args);
  }

  /** Fails where the app has no library of micro charts. */
  static loadDependencies(): Promise<void> {
    return chartLibrary.load();
  }

  /** Only once the dependencies are there. The section holds binding infos. */
  static create(section: ChartSection, isInHeader = false): Microchart {
    const { type, color, displayValue, visible } = section;
    const kind = chartKinds.get(type);
    const size = chartValues.size(section.size);

    const wrapper = new Microchart({
      chart: kind?.create({ ...section, size }),
      height: kind?.height,
    });
    wrapper.toggleStyleClass('kawUiIntMicrochartInHeader', isInHeader);
    return applyManifestValues(wrapper, { valueColor: color, size, displayValue, visible });
  }
}

export default Microchart;
