/*
 * Checks how a NavContainer moves between its pages and what becomes of focus, typed text and
 * rendering on the way, and then the back button and floating footer of a Page. The container
 * tests start from create(), which shows three pages of two buttons and logs the target of each
 * afterNavigate. With 'show' a navigation is finished when the call returns; an animated one ends
 * through animationend events or, failing these, after a time limit. Importing the page helpers
 * also brings their setup and cleanup around each test.
 */
import { describe, expect, it, vi } from 'vitest';
import { Button } from '../../../../src/kaw/m/Button.ts';
import { Dialog } from '../../../../src/kaw/m/Dialog.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import { NavContainer } from '../../../../src/kaw/m/NavContainer.ts';
import { Page } from '../../../../src/kaw/m/Page.ts';
import { Toolbar } from '../../../../src/kaw/m/Toolbar.ts';
import { press, type } from '../../../support/gestures.ts';
import { platform } from '../../../support/platform.ts';
import { flush, focusedId, record, show, useDevice } from './page.ts';

describe('NavContainer', () => {
  async function create() {
    const pages = ['a', 'b', 'c'].map(
      (id) => new Page(id, { content: [new Button(`${id}1`), new Button(`${id}2`)] }),
    );
    const container = await show(new NavContainer({ pages }));
    // This reads the DOM at each call, so the result tells which pages are rendered at that moment
    // and with which classes.
    const shown = () =>
      [...container.getDomRef()!.children].map(({ id, className }) => `${id} ${className}`);
    return { container, pages, shown, log: record(container, ['afterNavigate'], 'to') };
  }

  it('goes back along the way that it came, to where the focus was', async () => {
    const { container, shown, log } = await create();
    document.getElementById('a2')!.focus();
    // The second call for c adds no step, since c is already current, so back() leads to b. The
    // log then reads b, c, b, and the focus is on the first button of b because nothing there had
    // it before.
    container.to('b', 'show').to('c', 'show').to('c', 'show').back();
    expect(focusedId()).toBe('b1');
    // backToPage skips b on the way from c to a, and the last back() has nowhere to go and fires
    // nothing. This adds c and a, which makes bcbca.
    container.to('c', 'show').backToPage('a').back();
    expect(log.map((entry) => entry.at(-1)).join('')).toBe('bcbca');
    expect([shown(), focusedId()]).toEqual([['a kawMPage kawMNavItem'], 'a2']);
  });

  it('opens no on-screen keyboard on a page that begins with a field', async () => {
    const { container, pages } = await create();
    pages[1].insertContent(new Input('field'), 0);
    const reached = (['desktop', 'phone'] as const).map((kind) => {
      useDevice(kind);
      container.to('b', 'show');
      const id = focusedId();
      container.back();
      return id;
    });
    // On the phone the active element has no id, so the field was passed over.
    expect(reached).toEqual(['field-inner', '']);
  });

  it.each([
    ['slide', 400],
    ['fade', 560],
    ['flip', 660],
    ['door', 1060],
  ])('ends a %s whose end is never reported, and then does what has waited', async (name, time) => {
    const { container, shown, log } = await create();
    vi.useFakeTimers();
    // back() is called while the first transition still runs, so it has to wait for the end of
    // that one.
    container.to('b', name).back();
    // One millisecond before the limit nothing is logged and both pages are in the DOM. The next
    // time + 10 covers that millisecond, the whole way back and 9 more.
    vi.advanceTimersByTime(time - 1);
    expect([log, shown().length]).toEqual([[], 2]);
    vi.advanceTimersByTime(time + 10);
    expect([log, shown()]).toEqual([
      ['afterNavigate b', 'afterNavigate a'],
      ['a kawMPage kawMNavItem'],
    ]);
  });

  it('leaves the focus in a field beside it where the next page has nothing to take it', async () => {
    const container = new NavContainer({ pages: [new Page('empty'), new Page('next')] });
    const dialog = new Dialog({ content: [new Input('search'), container] }).open();
    await flush();
    document.getElementById('search-inner')!.focus();
    container.to('next', 'show');
    expect(focusedId()).toBe('search-inner');
    // The dialog was opened without show(), so the shared cleanup does not know it.
    dialog.destroy();
  });

  it('leaves the focus where the user has put it while the pages were moving', async () => {
    const { container, pages, log } = await create();
    container.to('b');
    document.getElementById('b2')!.focus();
    // Page c takes no part and has no DOM element, hence the optional call.
    for (const page of pages) {
      page.getDomRef()?.dispatchEvent(new Event('animationend'));
    }
    expect([log, focusedId()]).toEqual([['afterNavigate b'], 'b2']);
  });

  it('ends a slide when both pages have reported', async () => {
    const { container, pages, log } = await create();
    container.to('b');
    // Page a reports twice before b does. The log is checked before each event, so a second report
    // from the same page must not count as that of the other.
    for (const page of [pages[0], pages[0], pages[1]]) {
      expect(log).toEqual([]);
      page.getDomRef()!.dispatchEvent(new Event('animationend'));
    }
    expect(log).toEqual(['afterNavigate b']);
  });

  it('keeps what was typed on the page that is left, though it is rendered on the way', async () => {
    const { container, pages } = await create();
    const input = new Input();
    pages[0].addContent(input);
    await flush();
    input.focus();
    type('Ring twice');
    // The rendering follows at once, while the transition is under way, so the typed text has to
    // be in the property before the DOM is built anew.
    container.to('b').rerender();
    expect(input.getProperty('value')).toBe('Ring twice');
  });

  it('renders only for the current page, and falls back when that goes', async () => {
    const { container, pages, shown } = await create();
    const rendered = vi.fn();
    // The delegate is added after the navigation, so it counts only later renderings.
    container.to('b', 'show').addEventDelegate({ onAfterRendering: rendered });
    pages[0].setTitle('Changed');
    // Page a is out of sight and c is not current, so neither the new title, the adding nor the
    // removal may render the container.
    container.addPage(pages[0]).removePage('c')?.destroy();
    await flush();
    expect(rendered).not.toHaveBeenCalled();
    // With the current page gone, a takes its place and shows the title it was given while out of
    // sight.
    pages[1].destroy();
    await flush();
    expect([shown(), pages[0].getDomRef('title')?.textContent]).toEqual([
      ['a kawMPage kawMNavItem'],
      'Changed',
    ]);
  });
});

describe('Page', () => {
  it('has a button that leads back', async () => {
    const page = await show(new Page('p', { showNavButton: true }));
    const log = record(page, ['navButtonTap', 'navButtonPress']);
    press('p-navButton');
    // One press fires both events, navButtonPress first.
    expect([log, page.getDomRef('navButton')?.title]).toEqual([
      ['navButtonPress', 'navButtonTap'],
      'Back',
    ]);
  });

  it('leads back once for a double tap, and again for a later press', async () => {
    const page = await show(new Page('p', { showNavButton: true }));
    const log = record(page, ['navButtonPress']);
    press('p-navButton');
    // The second press comes 150 ms after the first and is swallowed; the third comes 500 ms later
    // and counts.
    await platform.clock.advance(150);
    press('p-navButton');
    expect(log).toHaveLength(1);
    await platform.clock.advance(500);
    press('p-navButton');
    expect(log).toHaveLength(2);
  });

  it('hides a floating footer after its animation, unless it is shown again', async () => {
    const page = await show(new Page({ floatingFooter: true, footer: new Toolbar() }));
    const isHiddenAfter = (time: number) => {
      vi.advanceTimersByTime(time);
      return !!document.querySelector('.kawMPageFooter.kawUiHidden');
    };
    vi.useFakeTimers();
    // Showing the footer again has to cancel the hiding that has begun, or it would be hidden 300
    // ms later.
    page.setShowFooter(false).setShowFooter(true);
    expect(isHiddenAfter(300)).toBe(false);
    page.setShowFooter(false);
    // The elements are evaluated in order, so the clock goes to 299 ms and then to exactly 300,
    // where the class appears.
    expect([isHiddenAfter(299), isHiddenAfter(1)]).toEqual([false, true]);
  });
});
