/*
 * Checks how line tiles are decorated inside a paragraph, where each line of text gets a helper
 * element of its own. The tests write the geometry as inline styles with `flow`, then `drawn` lets
 * the due drawing run and reads the helpers back. Whatever should cause a new drawing has to
 * happen between these two calls.
 */
import { expect, it, vi } from 'vitest';
import { GenericTile } from '../../../../src/kaw/m/GenericTile.ts';
import type { Settings } from '../../../../src/kaw/ui/base/declared.ts';
import { platform } from '../../../support/platform.ts';
import { Box, byId, create, show } from '../../../support/testControls.ts';
import tiles from './tiles.ts';

tiles.usePage();

/** The line tiles "a" and "b" in a paragraph of 500 pixels, not yet drawn. */
async function showParagraph(): Promise<GenericTile[]> {
  const content = ['a', 'b'].map((id) => new GenericTile(id, { mode: 'LineMode', header: id }));
  const paragraph = create(Box, 'p', { content });
  await show(paragraph);
  // Faked after the first showing; the new rendering then leaves its drawing due on this clock,
  // which gives a test time to write the sizes first.
  vi.useFakeTimers();
  paragraph.rerender();
  tiles.style('p', { width: '500px' });
  return content;
}

/**
 * A line is 24px high, so three lines make 72px. `end` is where the text stops in the last line,
 * and thus the width of its helper.
 */
function flow(id: string, lines: number, { left = 0, width = 500, end = 120 } = {}): void {
  tiles.style(id, {
    lineHeight: '1.5rem',
    marginTop: '3.2px',
    height: `${lines * 24}px`,
    left: `${left}px`,
    width: `${width}px`,
  });
  tiles.style(`${id}-endMarker`, { left: `${end}px` });
}

/** Offset from the side, top and width of each line. */
function drawn(id: string, side: 'left' | 'right' = 'left'): string[] {
  vi.advanceTimersByTime(10);
  const lines = byId(id).querySelectorAll<HTMLElement>('.kawMGTLineStyleHelper');
  return Array.from(lines, ({ style }) => `${style[side]} ${style.top} ${style.width}`);
}

it('decorates each line, and begins a tile that wraps on a new one unless it is the first', async () => {
  await showParagraph();
  flow('a', 3);
  flow('b', 3);
  expect(drawn('a')).toEqual(['0px 4px 500px', '0px 28px 500px', '0px 52px 120px']);
  // "b" fills three lines but is not the first tile, so it gets a line break and its helpers begin
  // at the second line, 28px down.
  expect(drawn('b')).toEqual(['0px 28px 500px', '0px 52px 120px']);
  expect([byId('a-lineBreak'), byId('b').firstElementChild?.id]).toEqual([null, 'b-lineBreak']);
});

it('counts from the right where texts begin there', async () => {
  tiles.writeRightToLeft();
  await showParagraph();
  flow('a', 2);
  flow('b', 1, { left: 200, width: 80 });
  // The last line is measured from the other side: 500 - 120 = 380. For "b" the offset is 500 -
  // 200 = 300.
  expect(drawn('a', 'right')).toEqual(['0px 4px 500px', '0px 28px 380px']);
  expect(drawn('b', 'right')).toEqual(['300px 4px 80px']);
  expect([byId('b-styleHelper').style.right, byId('b-hdr-text').dir]).toEqual(['-300px', 'rtl']);
});

it('draws again after an animation outside the tiles', async () => {
  await showParagraph();
  const endAnimation = (id: string) =>
    byId(id).dispatchEvent(new Event('transitionend', { bubbles: true }));
  flow('b', 2);
  expect(drawn('b')).toEqual(['0px 28px 120px']);

  flow('b', 1, { left: 40, width: 80 });
  // An animation that ends inside a tile draws nothing again, so the old line stays although the
  // sizes have changed.
  endAnimation('a-hdr-text');
  expect(drawn('b')).toEqual(['0px 28px 120px']);
  endAnimation('p');
  expect([drawn('b'), byId('b-lineBreak')]).toEqual([['40px 4px 80px'], null]);
});

it.each<Settings<GenericTile>>([{ header: 'Longer' }, { visible: false }, { mode: 'HeaderMode' }])(
  'draws again when a tile before it gets %j',
  async (change) => {
    const [first] = await showParagraph();
    flow('b', 1, { left: 40, width: 80 });
    // Settles the first drawing, so that the next one can come from the changed tile alone.
    drawn('b');

    flow('b', 1, { left: 90, width: 80 });
    first.applySettings(change).rerender();
    expect(drawn('b')).toEqual(['90px 4px 80px']);
  },
);

it('is one box on a small screen', async () => {
  await tiles.show({ mode: 'LineMode', subheader: 'North', appShortcut: 'S', systemInfo: 'Test' });
  expect([byId('t').textContent, byId('t-focus')]).toEqual(['SalesNorthSTest', null]);
  platform.resize(449, 700);
  // The change of layout is rendered later on the real clock, hence the polling.
  await vi.waitFor(() => expect([!!byId('t-focus'), byId('t-styleHelper')]).toEqual([true, null]));
});
