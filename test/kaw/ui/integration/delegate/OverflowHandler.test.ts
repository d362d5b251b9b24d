/*
 * Shows a list card whose overflowing content is cut off behind a button for more, and checks
 * scrolling and focus around the hidden part. Heights are mocked, and a resize event makes the
 * card compare content and room again. Scrolling is imitated by setting the position and sending
 * the event, after which the card either leaves it or puts it back. The focus tests depend on the
 * order of keys and scrolls, because the last key tells where the user came from.
 */
import { expect, it, vi } from 'vitest';
import Geometry from '../../../../../src/kaw/ui/dom/Geometry.ts';
import type { ListSection } from '../../../../../src/kaw/ui/integration/cards/list/sections.ts';
import { key, press } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';
import { entries, manifestOf, show } from '../widgets/cards.ts';

/** A card with room for 200 pixels. */
async function showCard() {
  const data = { json: entries('a', 'b') };
  const content: ListSection = { item: { title: '{name}' } };
  const card = await show(manifestOf({ type: 'List', data, content }), { overflow: 'ShowMore' });
  const section = card.getDomRef('contentSection')!;
  const inner = card.getBaseContent()!.getAggregation('_content')!.getDomRef()!;

  const resize = async (height: number) => {
    // The section stays at 200 pixels and every other element gets the given height, so only that
    // number decides whether the content overflows.
    vi.spyOn(Geometry, 'boxOf').mockImplementation((element) => ({
      x: 0,
      y: 0,
      width: 300,
      height: element === section ? 200 : height,
    }));
    inner.getBoundingClientRect = () => new DOMRect(0, 0, 300, height);
    // The mocks alone change nothing; this event makes the card measure again.
    window.dispatchEvent(new Event('resize'));
    await platform.flush();
  };
  // Returns the position left after the handlers have run: 0 if the scroll was undone, 50 if it
  // was allowed.
  const scroll = () => {
    section.scrollTop = 50;
    section.dispatchEvent(new Event('scroll'));
    return section.scrollTop;
  };
  // Reading the state also scrolls. That entry comes last, so the button and the class are read
  // beforehand.
  const state = () => [
    card.getCardFooter()?.getShowMoreButton(),
    card.hasStyleClass('kawUiIntCardIsOverflowing'),
    scroll(),
  ];
  return { card, resize, scroll, state };
}

it('offers more and undoes scrolling while the content is higher than its room', async () => {
  const { card, resize, state } = await showCard();
  await resize(300);
  expect(state()).toEqual([true, true, 0]);
  press(card.getCardFooter()!.getDomRef('showMore'));
  await platform.flush();
  // The dialog holds both entries, also those the card itself cuts off.
  expect(document.querySelectorAll('.kawUiIntCardDialog .kawMLIB')).toHaveLength(2);

  // Content exactly as high as its room does not count as overflowing, so scrolling is allowed
  // again.
  await resize(200);
  expect(state()).toEqual([false, false, 50]);

  await resize(300);
  // The card overflows at this moment. With the content gone there is nothing left to measure, so
  // the next resize must clear the state rather than keep it or fail.
  card.getBaseContent()!.destroy();
  await resize(400);
  expect(state()).toEqual([false, false, 50]);
});

it('takes the focus on to the footer, and back with Shift+Tab', async () => {
  const { card, resize, scroll } = await showCard();
  await resize(300);
  const button = card.getCardFooter()!.getDomRef('showMore')!;
  const start = card.getDomRef()!;
  start.focus();
  key('TAB', start);

  // Imitates the browser scrolling to a focused element in the hidden part. After a Tab this sends
  // the focus forward to the footer button.
  scroll();
  key('TAB', button);
  expect(document.activeElement).toBe(button);
  // A second button after the first lets the focus come back through the footer. The test moves
  // the focus by hand between the keys, as a browser would.
  const next = button.parentElement!.appendChild(document.createElement('button'));
  next.focus();
  key('TAB', next, { shiftKey: true });
  button.focus();
  key('TAB', button, { shiftKey: true });
  // Going backwards skips the hidden part and returns to the element the user left by Tab.
  expect(document.activeElement).toBe(start);
});

// No Tab has gone through the card before, so there is no earlier element to return to. The focus
// goes to the first one in the card with a tabindex instead.
it('lets Shift+Tab leave a card that the user has entered from below', async () => {
  const { card, resize, scroll } = await showCard();
  await resize(300);
  const button = card.getCardFooter()!.getDomRef('showMore')!;
  scroll();
  key('TAB', button, { shiftKey: true });
  expect(document.activeElement).toBe(card.getDomRef()!.querySelector('[tabindex]'));
});

it('leaves the focus in a field whose text grows into the hidden part, until the user goes on', async () => {
  const { card, resize, scroll } = await showCard();
  await resize(300);
  const section = card.getDomRef('contentSection')!;
  // Both fields are inside the section, one to type in and one for the focus to reach afterwards.
  const [note, next] = [0, 1].map(() => section.appendChild(document.createElement('textarea')));
  note.focus();
  key('A', note);
  // After a letter key the scroll comes from typing. Undoing it would hide the text being written,
  // so position and focus both stay.
  expect([scroll(), document.activeElement]).toEqual([50, note]);

  key('TAB', note);
  next.focus();
  // The position is put back as soon as the focus leaves the field by Tab.
  expect(section.scrollTop).toBe(0);
  scroll();
  // The scroll now follows a Tab, so it is undone and the focus leaves the section altogether.
  expect([section.scrollTop, section.contains(document.activeElement)]).toEqual([0, false]);
});
