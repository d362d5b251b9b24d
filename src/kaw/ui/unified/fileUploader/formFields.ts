/** The fields of an upload, whether the form sends them or a request. */
import type { FileUploader } from '../FileUploader.ts';

export interface HiddenField {
  id?: string;
  name: string;
  /** The field of the encoding has none: whoever sends it fills that in. */
  value?: string;
}

const formFields = {
  getFileFieldName(uploader: FileUploader): string {
    return nameOf(uploader) + (uploader._takesSeveral() ? '[]' : '');
  },

  /** They follow the files. */
  getHidden(uploader: FileUploader): HiddenField[] {
    return [
      { name: '_charset_' },
      {
        id: uploader.getId('fu_data'),
        name: `${nameOf(uploader)}-data`,
        value: uploader.getAdditionalData(),
      },
      ...uploader.getParameters().map((item) => ({ name: item.getName(), value: item.getValue() })),
    ];
  },
};

export default formFields;

function nameOf(uploader: FileUploader): string {
  return uploader.getName() || uploader.getId();
}
