import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Element } from '../../../../ui/core/Element.ts';
import '../library.ts';

/**
 * A class of the micro chart library, under the name that older applications know. That library is no
 * part of the runtime: without an app's own, the module that asks for the class can't be loaded.
 */
function aliasMicroChart(name: string, nameInLibrary: string): typeof Element {
  const MicroChart = kaw.ui.requireSync<typeof Element>(`kaw/suite/ui/microchart/${nameInLibrary}`);

  return class extends MicroChart {
    static {
      declareClass(this, `kaw.suite.ui.commons.${name}`, {
        metadata: { library: 'kaw.suite.ui.commons', deprecated: true },
      });
    }
  };
}

export default aliasMicroChart;
