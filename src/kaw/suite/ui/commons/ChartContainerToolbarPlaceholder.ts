/*
 * Registers a control without properties of its own that only marks a position among other
 * controls. Its renderer writes nothing, so the control has no DOM element and takes no room by
 * itself.
 */
import './library.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import ChartContainerToolbarPlaceholderRenderer from './ChartContainerToolbarPlaceholderRenderer.ts';

/** Where the buttons of a chart container stand in a toolbar of the application. */
export class ChartContainerToolbarPlaceholder extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.ChartContainerToolbarPlaceholder', {
      metadata: { library: 'kaw.suite.ui.commons' },
      renderer: ChartContainerToolbarPlaceholderRenderer,
    });
  }

  constructor(...args: Arguments<ChartContainerToolbarPlaceholder>) {
    super(...args);
  }
}
export default ChartContainerToolbarPlaceholder;
