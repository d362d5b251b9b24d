/*
 * Drives a slide tile on a faked clock and reads its state back from the page: inline offsets of
 * the wrappers, style classes, the spoken text and recorded presses. A test builds its slides with
 * `showSlides`, then moves time with `after`, whose calls add up, so the order of the calls is
 * part of each scenario. Between those steps it sends focus, keys or hits to see what pauses,
 * resumes or steps the tiles. Widths are written by hand where a result depends on them.
 */
import { expect, it, vi } from 'vitest';
import { GenericTile } from '../../../../src/kaw/m/GenericTile.ts';
import { SlideTile } from '../../../../src/kaw/m/SlideTile.ts';
import { declareClass } from '../../../../src/kaw/ui/base/declareClass.ts';
import type { Settings } from '../../../../src/kaw/ui/base/declared.ts';
import { key, keyDown, keyUp, press, tap } from '../../../support/gestures.ts';
import { platform } from '../../../support/platform.ts';
import { Box, byId, create, show } from '../../../support/testControls.ts';
import tiles from './tiles.ts';

tiles.usePage();

/** Each tile stays for 1000 ms and slides for 500; the clock stands at the start of the first. */
async function showSlides(count: number, settings: Settings<GenericTile> = {}): Promise<SlideTile> {
  // Created invisible, so that the first rendering, which runs on the real clock, has no slide to
  // start. The tiles get the ids t0, t1 and so on, and `settings` comes last, so it may replace
  // the header.
  const slides = new SlideTile('s', {
    visible: false,
    displayTime: 1000,
    transitionTime: 500,
    tiles: Array.from(
      { length: count },
      (_, index) => new GenericTile(`t${index}`, { header: `No. ${index}`, ...settings }),
    ),
  });
  // on a busy machine that takes longer than a slide
  await show(slides);
  // The clock has to be faked before the tiles become visible. Timers started by the rendering
  // below then belong to it, and the first display time begins at 0.
  vi.useFakeTimers();
  slides.setVisible(true).rerender();
  return slides;
}

/** The wrappers that have an offset after that time: the shown one, and one that is sliding out. */
function after(time: number, side: 'left' | 'right' = 'left'): string {
  // Time is relative to the previous call, and `after(0)` reads the offsets without moving on. A
  // wrapper without an inline offset on that side is left out, so "0:-100% 1:0rem" means that
  // wrapper 0 is leaving and wrapper 1 has its place.
  vi.advanceTimersByTime(time);
  return Array.from(byId('s').querySelectorAll<HTMLElement>('.kawMSTWrapper'))
    .flatMap(({ style }, index) => (style[side] ? [`${index}:${style[side]}`] : []))
    .join(' ');
}

/**
 * The icon offers what a hit would do, so the pause icon stands for tiles that are moving on.
 */
const isRunning = () => tiles.has('s', 'kawMSTPauseIcon');

// The times add up to 999, 1000, 1499, 1500, 2500 and 3000: a slide begins at 1000 and ends at
// 1500, and the way back to tile 0 takes from 2500 to 3000. Wrapper 0 has a width and leaves by
// -176px; wrapper 1 has none and leaves by -100%.
it.each(['left', 'right'] as const)('slides round and round, from the %s', async (side) => {
  if (side === 'right') {
    tiles.writeRightToLeft();
  }
  await showSlides(2);
  tiles.style('s-wrapper-0', { width: '176px' });
  expect([999, 1, 499, 1, 1000, 500].map((time) => after(time, side))).toEqual([
    '0:0rem',
    '0:-176px 1:0rem',
    '0:-176px 1:0rem',
    '1:0rem',
    '0:0rem 1:-100%',
    '0:0rem',
  ]);
});

// The focus comes 200 ms into the slide, so 300 remain: both wrappers still have an offset after
// 299, and one after 300. The blur then starts a whole display time of 1000.
it('ends a slide in what is left of its time, and stays paused', async () => {
  const slides = await showSlides(3);
  after(1200);
  slides.focus();
  expect([after(299), after(1), after(9000), isRunning()]).toEqual([
    '0:-100% 1:0rem',
    '1:0rem',
    '1:0rem',
    false,
  ]);
  byId('s').blur();
  expect([after(999), after(1), isRunning()]).toEqual(['1:0rem', '1:-100% 2:0rem', true]);
});

// 600 of the 1000 ms are used up before the pause, so 400 are left when the space key resumes,
// however long the pause was. The second space key falls at the start of the slide, which still
// ends, but the blur does not set the tiles going again.
it('keeps the rest of the display time over a pause, and a chosen pause beyond the focus', async () => {
  const slides = await showSlides(3);
  after(600);
  slides.focus();
  after(5000);
  key('SPACE');
  expect([after(399), after(1)]).toEqual(['0:0rem', '0:-100% 1:0rem']);
  key('SPACE');
  byId('s').blur();
  expect(after(9000)).toBe('1:0rem');
});

it('steps by keys while it is paused, tells where it is, and hands Enter to the shown tile', async () => {
  const slides = await showSlides(3);
  const presses = tiles.record(slides.getTiles()[2]);
  // The tiles are still running here, so this key has no effect.
  key('F', 's');
  expect(after(0)).toBe('0:0rem');
  slides.focus();
  // Going back from tile 0 wraps round to tile 2, and tile 0 leaves towards the other side, at
  // 100% instead of -100%.
  key('B');
  expect([after(0), after(9000)]).toEqual(['0:100% 2:0rem', '2:0rem']);
  expect(byId('s-ariaText').textContent).toMatch(/^Tile 3 of 3, paused\. No\. 2\n.*B goes back/s);
  // A release without a key press before it must not count, which is why just one press is
  // recorded. Enter on the arrow steps back to tile 1 and presses no tile.
  keyUp('ENTER');
  key('ENTER');
  key('ENTER', 's-previous');
  expect([presses, after(500)]).toEqual([['Press t2'], '1:0rem']);
  expect(byId('s-ariaText').textContent).toBe('Tile 2 of 3, paused. No. 1');
});

it('gives up an Enter that is held while its tile slides away', async () => {
  const slides = await showSlides(2);
  const presses = slides.getTiles().map(tiles.record);
  slides.focus();
  // The focus has paused the tiles, so they must be resumed for tile 0 to slide away under the
  // held key.
  key('SPACE');
  keyDown('ENTER');
  after(1500);
  keyUp('ENTER');
  expect([presses, tiles.has('t0', 'kawMGTPressActive')]).toEqual([[[], []], false]);
});

// Moving the focus from the slide tile to the button would normally end a pause by focus; here it
// stops tiles that the space key had set going, until the button loses the focus.
it('rests while the button of an article has the focus, also if it was running', async () => {
  const slides = await showSlides(2, { mode: 'ArticleMode', url: 'https://news.example/' });
  slides.focus();
  key('SPACE');
  byId('t0-navigateAction').focus();
  expect([after(1500), isRunning()]).toEqual(['0:0rem', false]);
  byId('t0-navigateAction').blur();
  expect(isRunning()).toBe(true);
});

it('widens its frame before a slide, and narrows it after one', async () => {
  const slides = await showSlides(2);
  slides.getTiles()[1].setFrameType('TwoByOne');
  tiles.style('s-wrapper-0', { width: '176px' });
  tiles.style('s-wrapper-1', { width: '360px' });
  const isWideAfter = (time: number) => {
    after(time);
    return tiles.has('s', 'TwoByOne');
  };
  // Read at 999, 1000, 2999 and 3000 ms. The frame is wide from the start of the slide to the wide
  // tile until the slide back has ended.
  expect([999, 1, 1999, 1].map(isWideAfter)).toEqual([false, true, true, false]);
});

it.each([press, tap])(
  'goes on at an indicator or a tile, and pauses at the icon or an arrow (%#)',
  async (hit) => {
    const slides = await showSlides(3);
    const presses = tiles.record(slides.getTiles()[0]);
    hit('t0');
    hit('s-indicatorTap-2');
    expect([after(500), isRunning(), presses]).toEqual(['2:0rem', true, ['Press t0']]);
    expect([slides._controls.previous.getEnabled(), slides._controls.next.getEnabled()]).toEqual([
      true,
      false,
    ]);
    hit('s-pause-play-icon');
    hit('s-indicatorTap-0');
    expect([after(0), after(9000)]).toEqual(['0:0rem 2:100%', '0:0rem']);
    hit('s-pause-play-icon');
    expect(isRunning()).toBe(true);
    // The arrow was disabled while the last tile was shown, so it is drawn afresh before its
    // element is hit.
    slides._controls.next.rerender();
    hit('s-next');
    expect(after(9000)).toBe('1:0rem');
  },
);

it.each<[Settings<GenericTile>, number[]]>([
  [{}, [0, 0, 0, 1, 2, 3, 0]],
  [{ sizeBehavior: 'Small' }, [0, 0, 1, 2, 3, 4, 0]],
  [{ frameType: 'TwoByOne' }, [0, 0, 0, 0, 1, 2, 0]],
])('keeps the indicator of the shown one of seven tiles %j in sight', async (settings, steps) => {
  await showSlides(7, settings);
  const seen = steps.map(() => {
    after(1500);
    return byId('s-indicators').style.transform;
  });
  // The first reading shows tile 1, the sixth tile 6 and the last tile 0 again. By default tile 4
  // is the first to move the row, by 24px, and tile 6 needs 72px; small tiles move it from tile 3,
  // wide ones from tile 5.
  expect(seen).toEqual(steps.map((step) => `translateX(${-24 * step}px)`));
});

it('keeps the shown tile over a rendering while it is there, and rests with one tile', async () => {
  const slides = await showSlides(3, { mode: 'ArticleMode', url: 'https://news.example/' });
  // This is 200 ms into the slide from tile 1 to tile 2, which runs from 2500 to 3000.
  after(2700);
  slides.rerender();
  expect(after(999)).toBe('2:0rem');
  expect(slides.getTiles().map((tile) => tile._parts.navigateAction._bExcludeFromTabChain)).toEqual(
    [true, true, false],
  );
  // With one tile left there is nothing to slide to, so the arrows go.
  slides.getTiles()[2].destroy();
  slides.getTiles()[1].destroy();
  slides.rerender();
  expect([after(9000), byId('s-next'), byId('t0').tabIndex]).toEqual(['0:0rem', null, -1]);
});

it('shows its actions when the slide has ended, and takes the presses then', async () => {
  const slides = await showSlides(2);
  const [own, inner] = [tiles.record(slides), tiles.record(slides.getTiles()[1])];
  after(1200);
  // The scope changes in the middle of a slide: the action buttons wait for its end, and the tiles
  // then stand still.
  slides.setScope('Actions');
  expect([after(299), byId('s-action-more')]).toEqual(['0:-100% 1:0rem', null]);
  expect(after(9000)).toBe('1:0rem');
  await platform.flush();

  press('t1');
  press('s-action-remove');
  key('ENTER');
  key('DELETE');
  const pair = ['Press s-action-more', 'Remove s-action-remove-inner'];
  expect([own, inner]).toEqual([[...pair, ...pair], []]);
});

it('follows the gap of a grid, as tiles do', async () => {
  let gap = '1rem';
  // The gap is read through a closure, so a test can change it later without touching the grid.
  class Grid extends Box {
    static {
      declareClass(this, 'kaw.f.GridContainer', { renderer: Box.getMetadata().getRenderer() });
    }
    getActiveLayoutSettings() {
      return { getGap: () => gap };
    }
  }
  const content = [new GenericTile('t'), new SlideTile('s', { tiles: new GenericTile('inner') })];
  await show(create(Grid, 'grid', { content }));
  const marked = () =>
    Array.from(document.querySelectorAll('[class*="OneRemGap"]'), ({ id }) => id);
  expect(marked()).toEqual(['t', 's', 'inner']);
  gap = '0.5rem';
  // Assigning the variable tells nobody; the resize makes the tiles ask for the gap again.
  platform.resize(900, 700);
  expect(marked()).toEqual([]);
});
