import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import type { ControlEvent } from '../events/ControlEvent.ts';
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

  /** Has no texts of its own, and the markup may hold by now what others have put there, or the user has typed. */
  onlocalizationChanged(event: ControlEvent): void {
    event.preventDefault();
  }
}
export default HTML;
