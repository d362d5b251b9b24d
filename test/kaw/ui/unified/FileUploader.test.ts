/*
 * Works a FileUploader as a user does, by presses, drops and keys, and checks its events, its
 * markup and what reaches a real HTTP server. A test begins with show, which fills the shared
 * uploader and empties the shared list of events; choose and drop act on that uploader. Changes to
 * the control take effect on the page at the next flush, and several tests act before it on
 * purpose. The uploading tests also share the list of received requests, which is emptied after
 * each of them.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { buffer } from 'node:stream/consumers';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { sendHttp } from '../../../../platform/http.ts';
import Log from '../../../../src/kaw/base/Log.ts';
import { Label } from '../../../../src/kaw/m/Label.ts';
import '../../../../src/kaw/m/library.ts';
import type { Settings } from '../../../../src/kaw/ui/base/declared.ts';
import { Lib } from '../../../../src/kaw/ui/core/Lib.ts';
import Geometry from '../../../../src/kaw/ui/dom/Geometry.ts';
import { FileUploader } from '../../../../src/kaw/ui/unified/FileUploader.ts';
import { FileUploaderParameter } from '../../../../src/kaw/ui/unified/FileUploaderParameter.ts';
import { key, keyUp, press } from '../../../support/gestures.ts';
import { platform } from '../../../support/platform.ts';

let uploader: FileUploader;
/** The uploader's events, each with its main parameter. */
let events: string[];

async function show(settings: Settings<FileUploader> = {}): Promise<void> {
  events = [];
  // The given settings come last, so a test that passes its own change or uploadComplete replaces
  // the recording handler, and that event no longer appears in the list.
  uploader = new FileUploader({
    name: 'doc',
    uploadUrl: '/upload',
    // A cleared field is recorded as 'change ' with the space at its end, which the expectations
    // below rely on.
    change: (event) => events.push(`change ${event.getParameter('newValue')}`),
    typeMissmatch: (event) => events.push(`type ${event.getParameter('fileType')}`),
    filenameLengthExceed: (event) => events.push(`length ${event.getParameter('fileName')}`),
    uploadComplete: (event) => events.push(`complete ${event.getParameter('response')}`),
    ...settings,
  }).placeAt('content');
  await platform.flush();
}

/**
 * The content repeats the name, so a received field shows both which file came and that its bytes
 * belong to it.
 */
const file = (name: string, type = 'text/plain') => new File([`in ${name}`], name, { type });

/**
 * An input accepts nothing but a FileList for its files, and a script obtains a filled one through
 * a DataTransfer.
 */
function transferOf(files: File[]): DataTransfer {
  const transfer = new DataTransfer();
  for (const each of files) {
    transfer.items.add(each);
  }
  return transfer;
}

/** The user presses the button and picks files in the system's dialog. */
function choose(...files: File[]): void {
  press(uploader.oBrowse);
  uploader.oFileUpload!.files = transferOf(files).files;
  // Setting the files by script fires no event, so the change that a browser would send is
  // dispatched by hand.
  uploader.oFileUpload!.dispatchEvent(new Event('change', { bubbles: true }));
}

function drop(...files: File[]): void {
  // A plain event with the files attached stands for the drag event. It must bubble, as it starts
  // at the button and may be handled further up.
  const event = new Event('drop', { bubbles: true, cancelable: true });
  uploader.oBrowse
    .getDomRef()!
    .dispatchEvent(Object.assign(event, { dataTransfer: transferOf(files) }));
}

afterEach(() => {
  // This also runs after the test that destroys the uploader itself, so a second destroy has to be
  // harmless.
  uploader.destroy();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

describe('uploading', () => {
  let received: { request: string; fields: string[] }[] = [];
  // Takes a multipart body apart by hand, so that the tests see names, order and bytes as they
  // were sent.
  const server = createServer(async (request, response) => {
    const boundary = request.headers['content-type']!.split('boundary=')[1];
    // Latin-1 maps each byte to one character, which keeps binary content comparable: the bytes 0,
    // 255 and 10 become \0, \xff and \n. The slice drops the empty piece before the first boundary
    // and the closing dashes after the last.
    const parts = (await buffer(request)).toString('latin1').split(`--${boundary}`).slice(1, -1);
    const fields = parts.map((part) => {
      // The file name is optional, as plain fields have none, and the s flag lets the content span
      // lines. The last line break belongs to the boundary and stays out of the content.
      const [, name, fileName, content] =
        /name="(.*?)"(?:; filename="(.*?)")?.*?\r\n\r\n(.*)\r\n$/s.exec(part)!;
      // A file becomes 'doc: a.txt: in a.txt' and a plain field 'submit: yes', because the missing
      // file name is filtered out.
      return [name, fileName, content].filter(Boolean).join(': ');
    });
    received.push({ request: `${request.method} ${request.url}`, fields });
    response
      .writeHead(request.url === '/full' ? 507 : 200, { 'content-type': 'text/html' })
      .end('<b>ok</b>');
  });

  beforeAll(async () => {
    // Port 0 lets the system pick a free port, which can be read once the server is listening.
    await once(server.listen(0, '127.0.0.1'), 'listening');
    const origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
    for (const route of [
      'POST /upload',
      'PUT /upload',
      'POST /full',
      'POST https://other.example/upload',
    ]) {
      // Only the path is passed on: /full?token=1 reaches the server as /full and still gets
      // status 507, and the other origin ends at the same server.
      platform.network.answer(route, (request) =>
        sendHttp({ ...request, url: origin + new URL(request.url).pathname }),
      );
    }
  });
  afterEach(() => {
    received = [];
  });
  afterAll(() => void server.close());

  // The last column is the value after the upload: the form clears it, while the request keeps the
  // quoted names.
  it.each<[string, Settings<FileUploader>, string, string]>([
    ['the form', {}, 'POST', ''],
    ['the form, with PUT', { httpRequestMethod: 'PUT' }, 'PUT', ''],
    ['a request', { sendXHR: true }, 'POST', '"a.txt" "b.bin"'],
  ])(
    'sends by %s the files that were chosen before a rendering',
    async (_, settings, method, value) => {
      const parameters = [new FileUploaderParameter({ name: 'submit', value: 'yes' })];
      await show({ name: 'old', multiple: true, additionalData: 'more', parameters, ...settings });
      choose(file('a.txt'), new File([new Uint8Array([0, 255, 10])], 'b.bin'));
      // Renaming after the choice forces a rendering between choosing and sending. The files must
      // survive it and go out under the new name, whose ampersand also tests the escaping in the
      // markup.
      uploader.setName('a&b');
      await platform.flush();
      uploader.upload();
      await platform.flush();

      // The order counts as well: files first, with brackets on the name because several are
      // allowed, then the charset, the additional data under the name plus -data, and the
      // parameters.
      const fields = [
        'a&b[]: a.txt: in a.txt',
        'a&b[]: b.bin: \0\xff\n',
        '_charset_: UTF-8',
        'a&b-data: more',
        'submit: yes',
      ];
      expect(received).toEqual([{ request: `${method} /upload`, fields }]);
      expect([events.at(-1), uploader.getValue()]).toEqual(['complete <b>ok</b>', value]);
      expect(uploader.getDomRef('fu_form')!.getAttribute('method')).toBe(method.toLowerCase());
    },
  );

  it.each<[string, () => unknown, object]>([
    ['URL', () => uploader.setUploadUrl('/full'), { request: 'POST /full' }],
    [
      'field name',
      () => uploader.setMultiple(true),
      { fields: expect.arrayContaining(['doc[]: a.txt: in a.txt']) },
    ],
    [
      'data',
      () => uploader.setAdditionalData('late'),
      { fields: expect.arrayContaining(['doc-data: late']) },
    ],
  ])(
    'uploads on a change with the %s that its handler has set, and keeps the name',
    async (_, change, sent) => {
      // The handler under test takes the place of the recording one. It runs during the choice,
      // and what it sets must already be in the request that the same choice starts.
      await show({ uploadOnChange: true, change });
      choose(file('a.txt'));
      await platform.flush();

      expect(received).toMatchObject([sent]);
      // Unlike after a call of upload, the file name stays in the field here.
      expect([received[0].fields[0], uploader.oFilePath.getDOMValue()]).toEqual([
        expect.stringContaining(': a.txt: in a.txt'),
        'a.txt',
      ]);
    },
  );

  it('sends what was chosen in a tab that its user has left', async () => {
    await show();
    choose(file('a.txt'));
    // The flush renders the uploader as hidden before upload is called, so neither the chosen file
    // nor the sending may depend on its visible markup.
    uploader.setVisible(false);
    await platform.flush();
    uploader.upload();
    await platform.flush();
    expect(received[0]?.fields[0]).toBe('doc: a.txt: in a.txt');
    expect([events.at(-1), uploader.getValue()]).toEqual(['complete <b>ok</b>', '']);
  });

  it('has no response from another origin', async () => {
    await show({ uploadUrl: 'https://other.example/upload', uploadOnChange: true });
    choose(file('a.txt'));
    await platform.flush();
    // The file does arrive, but a browser does not let a page read a frame of another origin. The
    // upload still completes, with an undefined response.
    expect([received.length, events.at(-1)]).toEqual([1, 'complete undefined']);
  });

  it('sends processed files, and tells of a refusal', async () => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const statuses: number[] = [];
    await show({
      sendXHR: true,
      uploadUrl: '/full?token=1',
      // Passing true to upload sends the files through this function first, so the server gets
      // small-a.txt in place of a.txt.
      fileProcessor: async ([first]: File[]) => [file(`small-${first.name}`)],
      uploadComplete: (event) => statuses.push(event.getParameter('status')),
    });
    choose(file('a.txt'));
    uploader.upload(true);
    await platform.flush();

    expect([received[0].fields[0], statuses]).toEqual(['doc: small-a.txt: in small-a.txt', [507]]);
    // The logged address ends before the query, which keeps the token out of the log.
    expect(error.mock.calls[0][0]).toBe('File upload failed:\n/full answered with status 507');
  });

  it.each<[string, Settings<FileUploader>]>([
    ['the form', {}],
    [
      'a request that waits for its files',
      { sendXHR: true, fileProcessor: async (files) => files },
    ],
  ])('sends files by %s to the record for which they were chosen', async (_, settings) => {
    await show(settings);
    choose(file('a.txt'));
    uploader.setAdditionalData('first').upload(true);
    // These setters run while the upload is still pending. The request must hold the address and
    // data of the moment when upload was called, or the file would end up with the next record.
    uploader.setUploadUrl('/full').setAdditionalData('next');
    await platform.flush();
    const fields = expect.arrayContaining(['doc-data: first']);
    expect(received).toEqual([{ request: 'POST /upload', fields }]);
  });

  it('sends nothing while disabled or to a script, and stays usable after an error', async () => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    await show();
    choose(file('a.txt'));
    uploader.setEnabled(false).upload();
    // A script address must not even reach the markup, which is why the action of the form is
    // checked after the flush.
    uploader.setEnabled(true).setUploadUrl('javascript:go').upload();
    await platform.flush();
    expect(uploader.getDomRef('fu_form')!.getAttribute('action')).toBe('');

    // Fails a single submit; the next one goes through to the browser's own method again.
    vi.spyOn(HTMLFormElement.prototype, 'submit').mockImplementationOnce(() => {
      throw new Error('gone');
    });
    uploader.setUploadUrl('/upload').upload();
    await platform.flush();
    // The list is still empty after all three attempts: disabled, with a script address, and with
    // the failing submit.
    expect([received, error.mock.lastCall![0]]).toEqual([[], 'File upload failed:\ngone']);

    // No new choice is made here, so the failed upload must have kept its file.
    uploader.upload();
    await platform.flush();
    expect(received[0].fields[0]).toBe('doc: a.txt: in a.txt');
  });

  it.each([true, false])(
    'leaves nothing behind when destroyed during an upload (request: %s)',
    async (sendXHR) => {
      await show({ sendXHR, uploadOnChange: true });
      choose(file('a.txt'));
      // Destroying before the flush catches the upload midway: no complete event may follow, and
      // neither a frame nor an input may remain in the document.
      uploader.destroy();
      await platform.flush();
      expect([events, document.querySelector('iframe, input')]).toEqual([['change a.txt'], null]);
    },
  );
});

describe('choosing', () => {
  // The same name comes three times, twice by choice and once by drop. Unless repeats are allowed,
  // only the first one counts as a change.
  it.each([
    [false, ['change a.txt']],
    [true, ['change a.txt', 'change a.txt', 'change a.txt']],
  ])('takes the same file again if that is allowed: %s', async (sameFilenameAllowed, expected) => {
    await show({ sameFilenameAllowed });
    choose(file('a.txt'));
    choose(file('a.txt'));
    drop(file('a.txt'));
    expect(events).toEqual(expected);
    await expect(uploader.checkFileReadable()).resolves.toBeUndefined();
  });

  // The extension counts even where the MIME type would fit, and a file called just png has none,
  // so its refusal reports an empty type. For the length, a.PNG has five characters and passes,
  // while xx.png has six.
  it.each<[Settings<FileUploader>, string, string, string, string | null]>([
    [{ fileType: ['png'] }, 'x.exe', 'image/png', 'type exe', '.png'],
    [{ fileType: ['gif', 'png'] }, 'png', 'image/png', 'type ', '.gif,.png'],
    [{ mimeType: ['image/*'] }, 'x.png', 'text/html', 'type png', 'image/*'],
    [{ maximumFilenameLength: 5 }, 'xx.png', 'image/png', 'length xx.png', null],
  ])(
    'with %j refuses %s, and drops the former choice',
    async (settings, name, type, refusal, accept) => {
      await show({ ...settings, fileAllowed: () => events.push('allowed') });
      choose(file('a.PNG', 'image/png'));
      choose(file(name, type));

      // A refusal is followed by a change to the empty value, because the earlier file is dropped
      // along with the refused one.
      expect(events).toEqual(['allowed', 'change a.PNG', refusal, 'change ']);
      expect([uploader.oFileUpload!.files!.length, uploader.oFilePath.getDOMValue()]).toEqual([
        0,
        '',
      ]);
      expect(uploader.oFileUpload!.getAttribute('accept')).toBe(accept);
    },
  );

  it('compares the extension exactly where there are no file objects', async () => {
    const files = [file('x.PDF'), file('x.pdf')];
    await show({ fileType: ['pdf'] });
    // The files are made before this line, as their constructor is gone afterwards.
    vi.stubGlobal('File', undefined);
    choose(files[0]);
    choose(files[1]);
    // Here PDF does not match pdf, whereas a.PNG passes for png in the test above, where file
    // objects exist.
    expect(events).toEqual(['type PDF', 'change x.pdf']);
  });

  // Two files on an uploader for a single one are both refused; it does not settle for the first.
  it.each<[Settings<FileUploader>, number, number]>([
    [{}, 1, 1],
    [{}, 2, 0],
    [{ multiple: true }, 2, 2],
    [{ directory: true }, 1, 0],
    [{ enabled: false }, 1, 0],
  ])('with %j takes of %i dropped files %i', async (settings, count, taken) => {
    await show(settings);
    drop(...[file('a.txt'), file('b.txt')].slice(0, count));
    // Two accepted files still make one change event, hence the minimum of the count and 1.
    expect([uploader.oFileUpload!.files!.length, events.length]).toEqual([
      taken,
      Math.min(taken, 1),
    ]);
  });

  it('forgets the file of a hidden uploader with its value', async () => {
    await show();
    choose(file('a.txt'));
    uploader.setVisible(false);
    await platform.flush();
    // The value is cleared while the control is hidden. When it is shown again, its file input
    // must be empty too, or the next upload would send a forgotten file.
    uploader.setValue('').setVisible(true);
    await platform.flush();
    expect(uploader.getDomRef()!.querySelector<HTMLInputElement>('[type=file]')!.value).toBe('');
  });

  it('opens the dialog once for each press, label or key, and not while disabled', async () => {
    await show({
      beforeDialogOpen: () => events.push('open'),
      afterDialogClose: () => events.push('close'),
    });
    const label = new Label({ text: 'File', labelFor: uploader }).placeAt('content');
    await platform.flush();
    // A second rendering comes first, since listeners attached once more by it would open the
    // dialog twice for one press.
    uploader.invalidate();
    await platform.flush();
    const useAll = () => {
      for (const use of [
        () => press(uploader.oBrowse),
        () => press(uploader.oFilePath),
        () => press(label),
        () => key('ENTER', uploader.oBrowse),
        () => key('SPACE', uploader.oBrowse),
      ]) {
        use();
        // The window regains the focus when the system's dialog closes, and that is taken as the
        // close. The second focus event must not report another one.
        window.dispatchEvent(new Event('focus'));
        window.dispatchEvent(new Event('focus'));
      }
    };

    useAll();
    // Taking the entries out with splice leaves the list empty, so the round with the disabled
    // uploader is judged by itself.
    expect(events.splice(0)).toEqual(Array(5).fill(['open', 'close']).flat());
    uploader.setEnabled(false);
    useAll();
    expect(events).toEqual([]);
    label.destroy();
  });

  it('clears on Delete, and keeps the release of letters to itself', async () => {
    await show();
    choose(file('a.txt'));
    // The default is prevented for the letter alone. Tab, the arrow and Delete keep theirs,
    // although Delete also clears the field and fires the empty change.
    const prevented = (['A', 'TAB', 'ARROW_LEFT', 'DELETE'] as const).map(
      (name) => keyUp(name).defaultPrevented,
    );
    expect([prevented, events]).toEqual([
      [true, false, false, false],
      ['change a.txt', 'change '],
    ]);
  });
});

describe('the look', () => {
  it('describes itself, and keeps its field out of the tab order', async () => {
    await show({ placeholder: 'None yet', tooltip: 'Receipt', iconOnly: true, buttonOnly: true });
    const label = new Label({ required: true, labelFor: uploader });
    await platform.flush();
    // The order is fixed: the required mark from the label, the tooltip, the placeholder, then the
    // hint on usage.
    expect(uploader.getDomRef('AccDescr')!.textContent).toMatch(/^Required Receipt None yet Use /);
    expect([uploader.oBrowse.getText(), uploader.oBrowse.getTooltip()]).toEqual(['', 'Receipt']);

    // The field is rendered without its uploader here, so the attributes must come back with the
    // field's own rendering.
    uploader.oFilePath.rerender();
    expect(uploader.oFilePath.getFocusDomRef()!.matches('[tabindex="-1"][aria-live=polite]')).toBe(
      true,
    );
    expect(uploader.setTooltip(null).oFileUpload!.title).toBe('No file chosen');
    label.destroy();
  });

  it('gives the field the width that the button leaves', async () => {
    // Fixed sizes replace the measured ones: 300 for the uploader less 80 for the button leaves
    // 220 for the field.
    vi.spyOn(Geometry, 'boxOf').mockImplementation(({ localName }) => ({
      x: 0,
      y: 0,
      height: 20,
      width: localName === 'button' ? 80 : 300,
    }));
    await show({ width: '300px' });
    expect(uploader.oFilePath.getWidth()).toBe('220px');
  });

  it('needs a library of controls', async () => {
    // The constructor below throws, so this gives afterEach an uploader to destroy.
    await show();
    vi.spyOn(Lib, 'isLoaded').mockReturnValue(false);
    expect(() => new FileUploader()).toThrow('no TextField control available!');
  });
});
