/** The tools around an editor, which here stands still: nothing can be drawn. */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Button } from '../../../../../../src/kaw/m/Button.ts';
import type { Input } from '../../../../../../src/kaw/m/Input.ts';
import { CustomSizeItem } from '../../../../../../src/kaw/suite/ui/commons/imageeditor/CustomSizeItem.ts';
import { ImageEditor } from '../../../../../../src/kaw/suite/ui/commons/imageeditor/ImageEditor.ts';
import { ImageEditorContainer } from '../../../../../../src/kaw/suite/ui/commons/imageeditor/ImageEditorContainer.ts';
import { platform } from '../../../../../support/platform.ts';

/**
 * Both are made anew before each test, and the helpers below read whatever container is current.
 */
let editor: ImageEditor;
let container: ImageEditorContainer;

const model = (path: string) => container._model.getProperty(path);
/**
 * Keeps the last part of each id, after the final hyphen, so the expectations do not depend on the
 * id of the container.
 */
const idsOf = (toolbar: 'header' | 'mobileFooter') =>
  container._toolbars[toolbar].getContent().map((control) => control.getId().split('-').at(-1));

/** An editor with an image of 400 x 300 pixels, whose edits are only counted. */
beforeEach(async () => {
  editor = new ImageEditor();
  // No image is ever loaded here, so the state of a loaded one is put together by hand. The source
  // is written with `setProperty`, past the setter of the editor, and the container is created
  // once everything is in place.
  editor._bImageLoaded = true;
  editor.setProperty('src', 'dog.png');
  Object.assign(editor._oCanvas, { width: 400, height: 300 });
  Object.assign(editor._picture.saved, { width: 400, height: 300 });
  // The document has no working canvas, so asking one for its data has to be answered here.
  vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockReturnValue('data:,');
  container = new ImageEditorContainer('tools', { imageEditor: editor }).placeAt('content');
  await platform.flush();
});

// The container has the fixed id `tools`, which must be free again before the next test creates
// one.
afterEach(() => {
  container.destroy();
});

it('offers the tools that are enabled, in their order, and the controls of the application', async () => {
  container.setEnabledButtons(['Crop', 'History', 'Filter']);
  container.addCustomToolbarControl(new Button('share'));
  await platform.flush();

  const header = idsOf('header');
  // History was enabled second but stands first: undo and history lead the toolbar, followed by
  // the zoom controls, and crop and filter come after the separator. The last two controls are cut
  // off and not checked.
  expect(header.slice(0, -2)).toEqual([
    ...['undoButton', 'historyButton', 'zoominButton', 'zoomLabel', 'zoomoutButton'],
    ...['zoomToFitButton', 'separator', 'cropButton', 'filterButton'],
  ]);
  expect(idsOf('mobileFooter').filter((id) => id?.startsWith('mobile'))).toEqual([
    ...['mobileUndoButton', 'mobileHistoryButton', 'mobileCropButton', 'mobileFilterButton'],
    'mobileApplyButton',
  ]);
  expect(container._toolbars.mobileHeader.getVisible()).toBe(true);
  // The header and the mobile toolbars exist side by side, yet the application's button may appear
  // in the page once.
  expect(document.querySelectorAll('#share')).toHaveLength(1);
});

it('takes the sizes of the application that are sizes', async () => {
  // Counted beforehand, so that the test sees just what the two calls add. The second size has no
  // height and is left out; the relative one is marked with a percent icon.
  const builtIn = model('/transform/resizes').length;
  container.addCustomResizeItem(
    new CustomSizeItem({ label: 'Third', width: 0.3, height: 0.3, relative: true }),
  );
  container.addCustomResizeItem(new CustomSizeItem({ label: 'None', width: 10 }));
  await platform.flush();

  const [entry, ...others] = model('/transform/resizes').slice(builtIn);
  expect([entry.text, entry.icon, others]).toEqual(['Third', 'kaw-icon://percent', []]);
});

it('keeps numbers out of the editor that are out of their limits', async () => {
  const setWidth = vi.spyOn(editor, 'setWidth');
  const field = container._panel.box
    .getItems()
    .flatMap((item) =>
      item.findAggregatedObjects(true, (each) => each.isA('kaw.m.Input')),
    )[0] as Input;

  // The field is the first input of the panel, the width. A number out of range and a text both
  // send the present 400 back to the editor and raise a warning; the valid 200 comes last, to show
  // that the warning goes away.
  for (const value of ['99999', 'abc', '200']) {
    field.fireChange({ value });
    await platform.flush();
    const isRejected = value !== '200';
    expect(setWidth.mock.lastCall?.[0]).toBe(isRejected ? 400 : 200);
    expect(field.getValueState()).toBe(isRejected ? 'Warning' : 'None');
  }
});

it('stops following an editor that it has lost', () => {
  const other = new ImageEditor();
  container.setImageEditor(other);
  // A listener left on the old editor would let it go on changing these tools. The new editor has
  // no image yet, so they are disabled.
  expect([editor.hasListeners('loaded'), other.hasListeners('loaded')]).toEqual([false, true]);
  expect(model('/enabled')).toBe(false);
});
