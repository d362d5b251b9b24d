/** What both ways of uploading write into the log. */
import Log from '../../../base/Log.ts';
import withoutQuery from '../../../base/util/withoutQuery.ts';

const COMPONENT = 'kaw.ui.unified.FileUploader';

const uploadLog = {
  COMPONENT,

  done(url: string): void {
    Log.info(`File uploaded to ${withoutQuery(url)}`, null, COMPONENT);
  },

  failed(error: unknown): void {
    // `Object(error)` turns null and undefined into an empty object, so destructuring cannot
    // throw. A thrown string 'timeout' has no message and is logged as 'timeout'.
    const { message = String(error) } = Object(error);
    Log.error(`File upload failed:\n${message}`, null, COMPONENT);
  },
};

export default uploadLog;
