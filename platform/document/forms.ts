/** Files in forms: lists of files, and the submission of a form into a frame. */
import type { NetworkResponse } from '../Network.ts';
import { encodeBody } from './body.ts';
import type { DocumentServices, DocumentWindow } from './services.ts';
import type { Transport } from './transport.ts';

export function installForms(
  window: DocumentWindow,
  services: DocumentServices,
  transport: Transport,
): void {
  const { prototype } = window.HTMLFormElement;
  const { reset } = prototype;

  /** jsdom's own keeps the chosen files. */
  prototype.reset = function (this: HTMLFormElement) {
    let announcement: Event | undefined;
    this.addEventListener('reset', (event) => (announcement = event), { once: true });
    reset.call(this);
    if (!announcement?.defaultPrevented) {
      for (const input of this.querySelectorAll<HTMLInputElement>('input[type=file]')) {
        input.files = services.createFileList([]);
      }
    }
  };

  /** The page itself never navigates, and only files need a form to be sent. */
  prototype.submit = function (this: HTMLFormElement) {
    const frame = [...window.document.querySelectorAll('iframe')].find(
      ({ name }) => name && name === this.target,
    );
    if (!frame || this.method !== 'post' || this.enctype !== 'multipart/form-data') {
      throw new window.DOMException(
        'submit: only a multipart form can be posted, and only into a frame',
        'NotSupportedError',
      );
    }
    const { body, contentType = '' } = encodeBody(window, services, entriesOf(window, this));
    const headers = { 'content-type': contentType };
    transport.send({ method: 'POST', url: this.action, headers, body }).then(
      (response) => showInFrame(window, frame, response),
      () => showInFrame(window, frame, null),
    );
  };
}

/** As much of it as carries files: the one way for a script to make a list of them. */
export function createDataTransfer(services: DocumentServices) {
  return class DataTransfer {
    files = services.createFileList([]);
    readonly items = {
      add: (file: File): void => {
        this.files = services.createFileList([...this.files, file]);
      },
    };
  };
}

function entriesOf(window: DocumentWindow, form: HTMLFormElement): FormData {
  const entries = new window.FormData(form);
  if (form.querySelector('input[type=hidden][name=_charset_]')) {
    entries.set('_charset_', 'UTF-8');
  }
  return entries;
}

/** The page of another origin can't be read, nor can the one that tells of a failed request. */
function showInFrame(
  window: DocumentWindow,
  frame: HTMLIFrameElement,
  response: NetworkResponse | null,
): void {
  if (!frame.isConnected) {
    return;
  }
  Reflect.deleteProperty(frame, 'contentDocument');
  if (response && new window.URL(response.url).origin === window.location.origin) {
    const { documentElement, body } = frame.contentDocument!;
    const text = new window.TextDecoder().decode(response.body);
    if (response.headers['content-type']?.includes('html') ?? true) {
      documentElement.innerHTML = text;
    } else {
      body.textContent = text;
    }
  } else {
    Object.defineProperty(frame, 'contentDocument', { value: null, configurable: true });
  }
  frame.dispatchEvent(new window.Event('load'));
}
