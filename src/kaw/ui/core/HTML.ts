import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Control } from './Control.ts';
import HTMLRenderer from './HTMLRenderer.ts';

/**
 * Shows markup. It is written as it stands, so markup from outside needs `sanitizeContent`, which
 * takes out whatever could run code.
 */
export class HTML extends Control {
  static {
    declareClass(this, 'kaw.ui.core.HTML', {
      metadata: {
        library: 'kaw.ui.core',
        properties: {
          content: { type: 'string', defaultValue: '' },
          sanitizeContent: { type: 'boolean', defaultValue: false },
        },
      },
      renderer: HTMLRenderer,
    });
  }

  constructor(...args: Arguments<HTML>) {
    super(...args);
  }
}
export default HTML;
