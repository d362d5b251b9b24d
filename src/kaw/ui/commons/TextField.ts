import { Input } from '../../m/Input.ts';
import InputRenderer from '../../m/InputRenderer.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import type { RendererInterface } from '../core/rendering/RendererInterface.ts';
import './library.ts';

/** A field for one line of text, which can be of limited length. */
export class TextField extends Input {
  static {
    declareClass(this, 'kaw.ui.commons.TextField', {
      metadata: {
        library: 'kaw.ui.commons',
        properties: {
          /** So many characters can be typed; 0 is no limit. */
          maxLength: { type: 'int', defaultValue: 0 },
        },
      },
      renderer: {
        ...InputRenderer,

        writeInnerAttributes(rm: RendererInterface, field: TextField): void {
          InputRenderer.writeInnerAttributes(rm, field);
          if (field.getMaxLength() > 0) {
            rm.attr('maxlength', field.getMaxLength());
          }
          // labels come before it; the title of the whole field is not read as a name
          const tooltip = field.getTooltip_AsString();
          if (tooltip) {
            rm.attr('aria-label', tooltip);
          }
        },
      },
    });
  }

  constructor(...args: Arguments<TextField>) {
    super(...args);
  }
}
export default TextField;
