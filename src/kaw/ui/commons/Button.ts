import { Button as MobileButton } from '../../m/Button.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import ButtonRenderer from './ButtonRenderer.ts';
import './library.ts';

/** A push button. Subclasses write their own attributes in the renderer's hooks. */
export class Button extends MobileButton {
  static {
    declareClass(this, 'kaw.ui.commons.Button', {
      metadata: { library: 'kaw.ui.commons' },
      renderer: ButtonRenderer,
    });
  }

  constructor(...args: Arguments<Button>) {
    super(...args);
  }
}
export default Button;
