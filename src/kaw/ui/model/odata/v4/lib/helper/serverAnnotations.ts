/** Annotations of the server's messages, whose names begin with an alias or a namespace. */
import Log from '../../../../../../base/Log.ts';

const serverAnnotations = {
  /** The one annotation that ends so, of the object or of one of its properties. */
  getAnnotationKey(object: object, suffix: string, property = ''): string | undefined {
    const keys = Object.keys(object).filter(
      (key) => key.startsWith(`${property}@`) && key.endsWith(suffix),
    );
    for (let index = 1; index < keys.length; index++) {
      Log.warning(
        `Cannot distinguish ${keys[index - 1]} from ${keys[index]}`,
        undefined,
        'kaw.ui.model.odata.v4.lib._Helper',
      );
    }
    return keys.length === 1 ? keys[0] : undefined;
  },

  /** The text of a message, which older services put into a record. */
  textOf({ message }: { message?: string | { value?: string } }): string | undefined {
    return typeof message === 'object' ? message?.value : message;
  },
};
export default serverAnnotations;
