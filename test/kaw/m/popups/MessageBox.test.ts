/*
 * Opens message boxes and toasts through their static calls and reads titles, texts, buttons and
 * focus from the document. The tests of boxes let each step settle with a flush, and dialogs that
 * are still open are closed after each test. The tests of toasts run on fake timers, which lets
 * them state to the millisecond how long a toast stays, and go back to real timers before their
 * last check.
 */
import { afterEach, expect, it, vi } from 'vitest';
import MessageBox from '../../../../src/kaw/m/MessageBox.ts';
import MessageToast from '../../../../src/kaw/m/MessageToast.ts';
import PopupInstances from '../../../../src/kaw/m/PopupInstances.ts';
import { VBox } from '../../../../src/kaw/m/VBox.ts';
import { key, press } from '../../../support/gestures.ts';
import { flush, focusedId, page, show } from './page.ts';

const find = (selector: string) => document.querySelector(`.kawMMessageBox ${selector}`);
/**
 * Disabled buttons are left out, so an index counts only what the user can press.
 */
const buttons = () => [
  ...document.querySelectorAll('.kawMMessageBox footer button:not([disabled])'),
];

afterEach(() => PopupInstances.closeAllDialogs());

// The text '{a}' must arrive as it is, not as a binding. An exclamation mark after a label stands
// for the highlighted button, as `labelOf` adds it. A title of undefined counts as left out, so
// the second row still gets 'Confirmation'.
it.each<[() => void, string, string[]]>([
  [() => MessageBox.confirm('{a}'), 'Confirmation', ['OK!', 'Cancel']],
  [
    () => MessageBox.confirm('{a}', { actions: ['YES', 'Later'], title: undefined }),
    'Confirmation',
    ['Yes', 'Later'],
  ],
  [() => MessageBox.error('{a}'), 'Error', ['Close']],
  [() => MessageBox.alert('{a}', () => {}, 'Own'), 'Own', ['OK!']],
  [
    () => MessageBox.show('{a}', 'WARNING', 'Own', ['NO', 'YES'], undefined, 'YES'),
    'Own',
    ['No', 'Yes!'],
  ],
])('fills in what the caller leaves out (%#)', async (show, title, labels) => {
  show();
  await flush();
  const labelOf = (button: Element) =>
    button.querySelector('[id$="-content"]')?.textContent +
    (/Emphasized|Inverted/.test(button.outerHTML) ? '!' : '');
  expect([find('.kawMDialogTitle')?.textContent, find('.kawMText')?.textContent]).toEqual([
    title,
    '{a}',
  ]);
  expect(buttons().map(labelOf)).toEqual(labels);
});

it('tells the chosen action, and none after Escape', async () => {
  const onClose = vi.fn();
  // The second button of a confirmation reports 'CANCEL', while Escape reports null, so a caller
  // can tell the two apart.
  for (const leave of [() => press(buttons()[1]), () => key('ESCAPE')]) {
    MessageBox.confirm('Sure?', onClose);
    await flush();
    leave();
    await flush();
  }
  expect([onClose.mock.calls, focusedId()]).toEqual([[['CANCEL'], [null]], 'opener']);
});

it('keeps the focus among several that open at once, until the last has closed', async () => {
  for (const text of ['One', 'Two', 'Three']) {
    MessageBox.error(text);
  }
  const heard: (string | null | undefined)[] = [];
  // Each Escape closes the box on top, so the focus passes through Three, Two and One before it
  // returns to the opener.
  for (let left = 3; left > 0; left--) {
    await flush();
    const { activeElement } = document;
    heard.push(activeElement?.closest('.kawMMessageBox')?.querySelector('.kawMText')?.textContent);
    expect(activeElement?.localName).toBe('button');
    key('ESCAPE');
  }
  await flush();
  expect([heard, focusedId()]).toEqual([['Three', 'Two', 'One'], 'opener']);
});

it('gives the focus back to what was busy when it opened', async () => {
  const form = await show(new VBox({ busyIndicatorDelay: 0, items: page.opener }));
  page.opener.focus();
  // The form is busy while the box opens and free again before it closes; the focus must then find
  // the opener inside the form.
  form.setBusy(true);
  MessageBox.error('Not saved');
  await flush();
  form.setBusy(false);
  key('ESCAPE');
  await flush();
  expect(focusedId()).toBe('opener');
});

it('loads details again after a failure, and never takes a record for markup', async () => {
  // Holds a tag, an entity and something like a placeholder; the details have to show the record's
  // JSON character for character.
  const record = { text: '<a href="x">&amp;</a> %%0' };
  MessageBox.error('Failed', {
    details: vi.fn().mockRejectedValueOnce(new Error()).mockResolvedValue(record),
  });
  await flush();
  press(find('.kawMMessageBoxLinkText'));
  await flush();
  // The first load is rejected, so the focus waits on the text that starts the second one. Once
  // that succeeds the text is gone, and the focus moves to the first button.
  expect(document.activeElement?.textContent).toBe('Try again');
  press(document.activeElement);
  await flush();
  expect(find('.kawMMessageBoxDetails')?.textContent).toBe(JSON.stringify(record, null, '\t'));
  expect([find('.kawMLnk'), document.activeElement]).toEqual([null, buttons()[0]]);
});

it('shows a toast for its time, without taking the focus', () => {
  const toast = () => document.querySelector('.kawMMessageToast')?.textContent;
  vi.useFakeTimers();
  MessageToast.show('<b>Saved', { duration: 10 });
  expect([toast(), focusedId()]).toEqual(['<b>Saved', 'opener']);
  vi.advanceTimersByTime(500);
  vi.useRealTimers();
  expect(toast()).toBeUndefined();
});

it('shows the latest toast alone, for its whole time', () => {
  const toasts = () =>
    [...document.querySelectorAll('.kawMMessageToast')].map((toast) => toast.textContent);
  vi.useFakeTimers();
  MessageToast.show('Saved', { duration: 20 });
  MessageToast.show('Sent', { duration: 200 });
  // The first toast's 20 ms run out within these 199, and must not take the second toast along,
  // whose 200 ms have one left.
  vi.advanceTimersByTime(199);
  expect(toasts()).toEqual(['Sent']);
  vi.advanceTimersByTime(500);
  vi.useRealTimers();
  expect(toasts()).toEqual([]);
});

it('keeps a toast that comes while the page is out of sight until somebody can have read it', () => {
  const toast = () => document.querySelector('.kawMMessageToast')?.textContent;
  const visibility = vi.spyOn(document, 'visibilityState', 'get');
  const turn = (state: DocumentVisibilityState) => {
    visibility.mockReturnValue(state);
    // The mocked state changes silently; the event is what lets a listener notice it.
    document.dispatchEvent(new Event('visibilitychange'));
  };
  vi.useFakeTimers();
  turn('hidden');
  MessageToast.show('Not saved', { duration: 200 });
  vi.advanceTimersByTime(60_000);
  turn('visible');
  vi.advanceTimersByTime(100);
  turn('hidden');
  vi.advanceTimersByTime(60_000);
  turn('visible');
  // The minute out of sight does not count, and neither do the 100 ms in view before the page was
  // hidden again: after the return the full 200 ms start afresh, so the toast is still there at
  // 199.
  vi.advanceTimersByTime(199);
  expect(toast()).toBe('Not saved');
  vi.advanceTimersByTime(500);
  vi.useRealTimers();
  // Without this, later tests would go on reading the mocked visibility.
  visibility.mockRestore();
  expect(toast()).toBeUndefined();
});
