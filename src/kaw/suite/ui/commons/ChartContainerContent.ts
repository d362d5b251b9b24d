/*
 * Registers a control that pairs one chart or table with an icon and a title. The child sits in
 * the single `content` aggregation, which is also the default one, so a child given without an
 * aggregation name lands there. The renderer writes that child alone; icon and title produce no
 * markup here.
 */
import './library.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import ChartContainerContentRenderer from './ChartContainerContentRenderer.ts';

/** One of the charts and tables of a chart container, with the icon that leads there. */
export class ChartContainerContent extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.ChartContainerContent', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          icon: { type: 'string', group: 'Misc', defaultValue: null },
          title: { type: 'string', group: 'Misc', defaultValue: null },
        },
        defaultAggregation: 'content',
        aggregations: { content: { type: 'kaw.ui.core.Control', multiple: false } },
      },
      renderer: ChartContainerContentRenderer,
    });
  }

  constructor(...args: Arguments<ChartContainerContent>) {
    super(...args);
  }
}
export default ChartContainerContent;
