/*
 * Checks how form data is matched to the fields of a card manifest and how a message is written
 * into one of them.
 */
import { expect, it } from 'vitest';
import formLayout from '../../../src/kaw/bridge/formLayout.ts';

/**
 * This is a function because patch changes the manifest it is given, so each use needs a fresh
 * one.
 */
const manifest = () => ({
  'kaw.card': {
    content: {
      groups: [
        { items: [{ id: 'a', type: 'Input' }, { type: 'Text' }] },
        {
          items: [
            { id: 'a', type: 'TextArea' },
            { id: 'toString', type: 'Input' },
          ],
        },
      ],
    },
  },
});

it('maps data to the fields that have an id; the later of two counts', () => {
  // 'b' has no field and is dropped. 'toString' gets undefined, because the function that the data
  // object inherits must not count as its value.
  expect(formLayout.mapFormData({ resolvedManifest: manifest() }, { a: 1, b: 2 })).toEqual({
    a: { type: 'TextArea', value: 1 },
    toString: { type: 'Input', value: undefined },
  });
});

it('writes a message into the first record of an id', () => {
  const patched = manifest();
  const expected = manifest();
  Object.assign(expected['kaw.card'].content.groups[0].items[0], {
    messageText: 'm',
    messageType: 'Error',
  });

  expect(formLayout.patch(patched, 'nobody', 'm', 'Error')).toBe(false);
  expect(formLayout.patch(patched, 'a', 'm', 'Error')).toBe(true);
  expect(patched).toEqual(expected);
});
