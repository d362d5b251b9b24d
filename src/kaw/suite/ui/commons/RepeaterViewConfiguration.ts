import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Element } from '../../../ui/core/Element.ts';
import './library.ts';
import RepeaterViewConfigurationRenderer from './RepeaterViewConfigurationRenderer.ts';

/** One of the ways in which a view repeater shows its rows. What is not set stays as it was before. */
export class RepeaterViewConfiguration extends Element {
  static {
    const text = { type: 'string', defaultValue: '' };
    const size = { type: 'int', defaultValue: -1 };
    const control = { type: 'kaw.ui.core.Control', multiple: false };
    declareClass(this, 'kaw.suite.ui.commons.RepeaterViewConfiguration', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: {
          title: text,
          icon: { type: 'kaw.ui.core.URI', defaultValue: '' },
          /** Of the rows; counts only with a template. */
          path: text,
          responsive: { type: 'boolean', defaultValue: null },
          /** In pixels. */
          itemMinWidth: size,
          itemHeight: size,
          /** On one page. */
          numberOfTiles: size,
          /** The view is a control of the application, in place of rows. */
          external: { type: 'boolean', defaultValue: false },
        },
        aggregations: { template: control, externalRepresentation: control },
      },
      renderer: RepeaterViewConfigurationRenderer,
    });
  }

  constructor(...args: Arguments<RepeaterViewConfiguration>) {
    super(...args);
  }
}
export default RepeaterViewConfiguration;
