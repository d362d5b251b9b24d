import withoutQuery from '../../../base/util/withoutQuery.ts';
import type { FileUploader } from '../FileUploader.ts';
import formFields from './formFields.ts';
import uploadLog from './uploadLog.ts';

/** Uploads by a request, which has the same fields as the form. */
export class RequestUpload {
  private readonly uploader: FileUploader;
  private readonly running = new Set<XMLHttpRequest>();

  constructor(uploader: FileUploader) {
    this.uploader = uploader;
  }

  /** Takes the files that are chosen now; without any, nothing is sent. Never rejects. */
  async send(processFiles?: boolean): Promise<void> {
    const { uploader } = this;
    const chosen = uploader._field.getFiles();
    const processor = processFiles && chosen.length > 0 && uploader.getFileProcessor();
    try {
      const files: File[] = processor ? await processor(chosen) : chosen;
      if (files.length > 0 && !uploader.isDestroyed()) {
        this.start(this.createBody(files));
      }
    } catch (error) {
      uploadLog.failed(error);
    }
  }

  /** Nobody hears of the uploads that are given up. */
  destroy(): void {
    for (const request of this.running) {
      request.abort();
    }
    this.running.clear();
  }

  private createBody(files: File[]): FormData {
    const body = new FormData();
    for (const file of files) {
      body.append(
        formFields.getFileFieldName(this.uploader),
        file,
        file.webkitRelativePath || file.name,
      );
    }
    for (const { name, value = 'UTF-8' } of formFields.getHidden(this.uploader)) {
      if (name) {
        body.append(name, value);
      }
    }
    return body;
  }

  private start(body: FormData): void {
    const url = this.uploader.getUploadUrl();
    const request = new XMLHttpRequest();
    request.onload = request.onerror = () => this.finish(request, url);
    request.open(this.uploader.getHttpRequestMethod(), url);
    request.send(body);
    this.running.add(request);
  }

  private finish(request: XMLHttpRequest, url: string): void {
    const { status, responseText } = request;
    this.running.delete(request);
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
