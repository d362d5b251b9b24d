import withoutQuery from '../../../base/util/withoutQuery.ts';
import type { FileUploader } from '../FileUploader.ts';
import formFields from './formFields.ts';
import uploadLog from './uploadLog.ts';

/**
 * Uploads by a request, which has the same fields as the form. It also goes on when the uploader is destroyed, as
 * in a row that a search takes out of view: its user has sent the file. Nobody hears of the answer then.
 */
export class RequestUpload {
  private readonly uploader: FileUploader;

  constructor(uploader: FileUploader) {
    this.uploader = uploader;
  }

  /** Takes the files that are chosen now; without any, nothing is sent. Never rejects. */
  async send(processFiles?: boolean): Promise<void> {
    const { uploader } = this;
    const chosen = uploader._field.getFiles();
    const submit = this.prepare();
    const processor = processFiles && chosen.length > 0 && uploader.getFileProcessor();
    try {
      const files: File[] = processor ? await processor(chosen) : chosen;
      if (files.length > 0) {
        submit(files);
      }
    } catch (error) {
      uploadLog.failed(error);
    }
  }

  /** While the files are processed, their user may go on to another record: they still belong to this one. */
  private prepare(): (files: File[]) => void {
    const { uploader } = this;
    const [url, method] = [uploader.getUploadUrl(), uploader.getHttpRequestMethod()];
    const fileField = formFields.getFileFieldName(uploader);
    const hidden = formFields.getHidden(uploader);

    return (files) => {
      const body = new FormData();
      for (const file of files) {
        body.append(fileField, file, file.webkitRelativePath || file.name);
      }
      for (const { name, value = 'UTF-8' } of hidden) {
        if (name) {
          body.append(name, value);
        }
      }
      const request = new XMLHttpRequest();
      request.onload = request.onerror = () => this.finish(request, url);
      request.open(method, url);
      request.send(body);
    };
  }

  private finish(request: XMLHttpRequest, url: string): void {
    const { status, responseText } = request;
    if (status >= 200 && status < 300) {
      uploadLog.done(url);
    } else {
      uploadLog.failed(
        `${withoutQuery(url)} ${status ? `answered with status ${status}` : 'did not answer'}`,
      );
    }
    this.uploader.fireUploadComplete({ response: status ? responseText : undefined, status });
  }
}

export default RequestUpload;
