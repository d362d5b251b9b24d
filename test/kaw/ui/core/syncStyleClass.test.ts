/*
 * Checks that a class is copied to a control or jQuery object when the source element or an
 * ancestor has it, and removed otherwise. The source may be a control, an id or a jQuery object.
 */
import { expect, it, vi } from 'vitest';
import syncStyleClass from '../../../../src/kaw/ui/core/syncStyleClass.ts';
import jQuery from '../../../../src/kaw/ui/dom/jQuery.ts';
import { Box, byId } from '../../../support/testControls.ts';

it('gives the destination the class exactly when it counts at the source', () => {
  document.body.innerHTML = '<p class="small"><b id="inside"></b></p><i id="outside"></i>';
  // Takes the id of an element already in the page, so the control counts as rendered there and
  // finds 'small' on the parent paragraph.
  const inside = new Box('inside');
  const control = new Box();
  const wrapped = jQuery('<u>');

  for (const source of [inside, 'inside', jQuery(byId('inside'))]) {
    expect(syncStyleClass('small', source, control).hasStyleClass('small')).toBe(true);
    expect(syncStyleClass('small', 'outside', control).hasStyleClass('small')).toBe(false);
  }
  expect(syncStyleClass('small', inside, wrapped).hasClass('small')).toBe(true);
  expect(syncStyleClass('', 'outside', wrapped).hasClass('small')).toBe(true);

  const assertion = vi.spyOn(console, 'assert').mockImplementation(() => {});
  syncStyleClass('small', {} as any, control);
  syncStyleClass('small', 'inside', 'outside' as any);
  expect(assertion.mock.calls.map(([, text]) => text)).toEqual([
    expect.stringContaining('the source must be'),
    expect.stringContaining('the destination must be'),
  ]);
});
