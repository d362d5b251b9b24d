import DataType from '../base/DataType.ts';

/** The methods by which a file uploader can send. */
const FileUploaderHttpRequestMethod = { Post: 'POST', Put: 'PUT' } as const;

DataType.registerEnum(
  'kaw.ui.unified.FileUploaderHttpRequestMethod',
  FileUploaderHttpRequestMethod,
);

export default FileUploaderHttpRequestMethod;
