/*
 * Shows a control with raw markup and follows its innerHTML through two later changes, each of
 * which needs a rendering before it can be read.
 */
import { beforeEach, expect, it } from 'vitest';
import { HTML } from '../../../../src/kaw/ui/core/HTML.ts';
import { byId, nextRendering, show, startPage } from '../../../support/testControls.ts';

beforeEach(startPage);

it('writes markup as it stands, or without what could run code', async () => {
  const markup = 'a<b id="b">b</b><i onclick="alert(1)">i</i><script>1</script>';
  const control = new HTML('html', { content: markup });
  await show(control);
  expect(byId('html').innerHTML).toBe(markup);

  control.setSanitizeContent(true);
  await nextRendering();
  // Sanitizing drops the script with its text and the handler, and prefixes the id.
  expect(byId('html').innerHTML).toBe('a<b id="user-content-b">b</b><i>i</i>');

  control.setContent('');
  await nextRendering();
  expect(byId('html').innerHTML).toBe('');
});
