/** Gives a file uploader its text field and its button, from whichever library of controls is loaded. */
import ObjectPath from '../../base/util/ObjectPath.ts';
import type { Button } from '../../m/Button.ts';
import type { Input } from '../../m/Input.ts';
import { Lib } from '../core/Lib.ts';

/** The classic controls have what the uploader uses of the mobile ones. */
export interface HelperVariant {
  createTextField(id: string): Input;
  setTextFieldContent(field: Input, width: string): void;
  createButton(id: string): Button;
  /**
   * A class for the uploader's root element, or null for none.
   */
  addFormClass(): string | null;
}

/**
 * The classes are required inside the functions, so they are loaded when a control is created and
 * not with this module.
 */
const mobile: HelperVariant = {
  createTextField: (id) => new (kaw.ui.requireSync('kaw/m/Input'))(id),
  setTextFieldContent: (field, width) => field.setWidth(width),
  createButton: (id) => new (kaw.ui.requireSync('kaw/m/Button'))(id),
  addFormClass: () => 'kawUiFUM',
};

/**
 * Takes over only the width setter from the mobile variant. The classes are looked up by their
 * global names at the moment of creation, so they must be defined by then.
 */
const classic: HelperVariant = {
  ...mobile,
  createTextField: (id) => new (ObjectPath.get<typeof Input>('kaw.ui.commons.TextField')!)(id),
  createButton: (id) => new (ObjectPath.get<typeof Button>('kaw.ui.commons.Button')!)(id),
  addFormClass: () => 'kawUiCFUM',
};

/**
 * Choosing this variant doesn't throw yet; the first attempt to create a control does.
 */
const failing: HelperVariant = {
  createTextField: () => lack('TextField'),
  setTextFieldContent: () => lack('TextField'),
  createButton: () => lack('Button'),
  addFormClass: () => null,
};

const FileUploaderHelper = {
  getHelper(): HelperVariant {
    // The mobile library wins when both are loaded.
    if (Lib.isLoaded('kaw.m')) {
      return mobile;
    }
    return Lib.isLoaded('kaw.ui.commons') ? classic : failing;
  },
};

export default FileUploaderHelper;

function lack(control: string): never {
  throw new Error(`no ${control} control available!`);
}
