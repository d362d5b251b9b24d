/*
 * Checks that a VBox keeps the element around an item in step with the item's visibility: the text
 * starts hidden, and only the text is changed, never the box.
 */
import { expect, it } from 'vitest';
import { Text } from '../../../src/kaw/m/Text.ts';
import { VBox } from '../../../src/kaw/m/VBox.ts';
import { nextRendering, show, startPage } from '../../support/testControls.ts';

it('shows and hides the element around an item with the item', async () => {
  startPage();
  const text = new Text({ visible: false });
  const box = new VBox({ items: [text] });
  await show(box);

  for (const visible of [true, false]) {
    text.setVisible(visible);
    await nextRendering();
    expect(box.getDomRef()!.firstElementChild!.matches('.kawUiHiddenPlaceholder')).toBe(!visible);
  }
});
