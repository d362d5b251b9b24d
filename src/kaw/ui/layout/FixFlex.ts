import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Control } from '../core/Control.ts';
import FixFlexRenderer from './FixFlexRenderer.ts';
import './library.ts';

/** A part that keeps its size, and one that takes the rest. */
export class FixFlex extends Control {
  static {
    declareClass(this, 'kaw.ui.layout.FixFlex', {
      metadata: {
        library: 'kaw.ui.layout',
        properties: {
          vertical: { type: 'boolean', defaultValue: true },
          fixFirst: { type: 'boolean', defaultValue: true },
          fixContentSize: { type: 'kaw.ui.core.CSSSize', defaultValue: 'auto' },
          /** In pixels; below it the flexible part scrolls. 0 for none. */
          minFlexSize: { type: 'int', defaultValue: 0 },
        },
        aggregations: {
          fixContent: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'fixContent' },
          flexContent: { type: 'kaw.ui.core.Control', multiple: false },
        },
      },
      renderer: FixFlexRenderer,
    });
  }

  constructor(...args: Arguments<FixFlex>) {
    super(...args);
  }
}
export default FixFlex;
