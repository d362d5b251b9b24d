/*
 * Declares a deprecated control that holds a title, a description, a design and at most one
 * content control. It has no behaviour of its own: the metadata generates the accessors that the
 * renderer reads.
 */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import './library.ts';
import UnifiedThingGroupRenderer from './UnifiedThingGroupRenderer.ts';

/** A title and a description above one control. */
export class UnifiedThingGroup extends Control {
  static {
    // Both texts share this description; their default is null, which the renderer turns into
    // empty text.
    const text = { type: 'string', defaultValue: null };
    declareClass(this, 'kaw.suite.ui.commons.UnifiedThingGroup', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: {
          title: text,
          description: text,
          design: { type: 'kaw.suite.ui.commons.ThingGroupDesign', defaultValue: 'ZeroIndent' },
        },
        defaultAggregation: 'content',
        aggregations: { content: { type: 'kaw.ui.core.Control', multiple: false } },
      },
      renderer: UnifiedThingGroupRenderer,
    });
  }

  constructor(...args: Arguments<UnifiedThingGroup>) {
    super(...args);
  }
}
export default UnifiedThingGroup;
