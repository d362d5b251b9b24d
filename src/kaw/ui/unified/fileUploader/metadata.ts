/** What a file uploader declares. */
import '../library.ts';

const text = { type: 'string', defaultValue: '' } as const;
const flag = { type: 'boolean', defaultValue: false } as const;
const list = { type: 'string[]', defaultValue: null } as const;

const metadata = {
  library: 'kaw.ui.unified',
  properties: {
    /** The name of the chosen file; where several may be chosen, their names in quotation marks. */
    value: text,
    enabled: { type: 'boolean', defaultValue: true },

    // choosing
    multiple: flag,
    directory: flag,
    /** Choosing the same file again counts as a new choice. */
    sameFilenameAllowed: flag,
    /** The allowed extensions, without the dot. */
    fileType: list,
    /** The allowed media types. "image/*" stands for all images. */
    mimeType: list,
    /** 0 sets no limit. */
    maximumFilenameLength: { type: 'int', defaultValue: 0 },

    // sending
    uploadUrl: { type: 'kaw.ui.core.URI', defaultValue: '' },
    httpRequestMethod: {
      type: 'kaw.ui.unified.FileUploaderHttpRequestMethod',
      defaultValue: 'POST',
    },
    /** Of the form field that has the files. Without one it is the id. */
    name: text,
    /** Sent in the field whose name ends in "-data". */
    additionalData: text,
    uploadOnChange: flag,
    /** Sends by a request instead of the form. */
    sendXHR: flag,
    /** Is given the chosen files by `upload(true)`, and answers those to send, or a promise of them. */
    fileProcessor: { type: 'function', defaultValue: null },

    // look
    width: { type: 'kaw.ui.core.CSSSize', defaultValue: '' },
    placeholder: text,
    buttonText: text,
    icon: { type: 'kaw.ui.core.URI', defaultValue: '' },
    iconOnly: flag,
    buttonOnly: flag,
  },
  aggregations: {
    parameters: {
      type: 'kaw.ui.unified.FileUploaderParameter',
      multiple: true,
      singularName: 'parameter',
    },
  },
  events: {
    change: { parameters: { id: 'string', newValue: 'string', files: 'object' } },
    fileAllowed: {},
    typeMissmatch: { parameters: { fileName: 'string', fileType: 'string', mimeType: 'string' } },
    filenameLengthExceed: { parameters: { fileName: 'string' } },
    /** Whatever the server has said. Only a request knows the status; it is 0 without an answer. */
    uploadComplete: { parameters: { response: 'string', status: 'int' } },
    beforeDialogOpen: {},
    afterDialogClose: {},
  },
} as const;

export default metadata;
