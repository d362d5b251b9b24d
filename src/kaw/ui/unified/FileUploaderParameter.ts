/*
 * Holds one name and one value, both strings that are empty by default, and adds no behaviour of
 * its own; the class declares itself when the module loads, and the library module is imported for
 * its effects.
 */
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Element } from '../core/Element.ts';
import './library.ts';

/** A form field that is sent along with the files of an uploader. */
export class FileUploaderParameter extends Element {
  static {
    declareClass(this, 'kaw.ui.unified.FileUploaderParameter', {
      metadata: {
        library: 'kaw.ui.unified',
        properties: {
          name: { type: 'string', group: 'Data', defaultValue: '' },
          value: { type: 'string', group: 'Data', defaultValue: '' },
        },
      },
    });
  }

  constructor(...args: Arguments<FileUploaderParameter>) {
    super(...args);
  }
}

export default FileUploaderParameter;
