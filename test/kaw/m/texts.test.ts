/*
 * Checks what Link, Title and FormattedText render from their settings and how they answer to
 * later changes. The link tests run through use(), which shows a link, performs a gesture and
 * counts both the press events and the clicks that would lead away. The others render a control,
 * compare its element and, after a change, await the next rendering before they look again. The
 * page is started afresh before each test.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../src/kaw/base/Log.ts';
import { FormattedText } from '../../../src/kaw/m/FormattedText.ts';
import { Link } from '../../../src/kaw/m/Link.ts';
import { Text } from '../../../src/kaw/m/Text.ts';
import { Title } from '../../../src/kaw/m/Title.ts';
import type { PropagatesTitle } from '../../../src/kaw/m/TitlePropagationSupport.ts';
import TitlePropagationSupport from '../../../src/kaw/m/TitlePropagationSupport.ts';
import { VBox } from '../../../src/kaw/m/VBox.ts';
import type { Settings } from '../../../src/kaw/ui/base/declared.ts';
import { key, keyDown, keyUp, mouse } from '../../support/gestures.ts';
import { Box, byId, nextRendering, show, startPage } from '../../support/testControls.ts';

beforeEach(startPage);

describe('Link', () => {
  const href = 'https://example.org/';

  /** Answers how often `press` is fired, and how often the document would follow the link. */
  async function use(settings: Settings<Link>, gesture: () => void): Promise<number[]> {
    const pressed = vi.fn();
    // The counter is attached besides a press handler that the settings may bring, so both hear
    // the event.
    await show(new Link('l', { text: 'More', ...settings }).attachPress(pressed));
    let followed = 0;
    const follow = (event: Event) => {
      // The document hears the click after the link has handled it, so defaultPrevented tells
      // whether the link or its listener held it back. The default is then prevented in any case,
      // so that the test page is never left.
      followed += event.defaultPrevented ? 0 : 1;
      event.preventDefault();
    };
    // A click that does not bubble never gets to the document and is counted here; one that
    // bubbles is left to the listener there, so none counts twice.
    byId('l').addEventListener('click', (event) => event.bubbles || follow(event));
    document.addEventListener('click', follow);
    gesture();
    // The document outlives the test, and a listener left on it would also act on the clicks of
    // later ones.
    document.removeEventListener('click', follow);
    return [pressed.mock.calls.length, followed];
  }

  // The gestures are functions because the link they aim at exists only once use() has shown it.
  describe.each<[string, () => void]>([
    ['a click', () => mouse('click', byId('l').firstElementChild)],
    ['Enter', () => key('ENTER', 'l')],
    ['Space', () => key('SPACE', 'l')],
  ])('on %s', (_name, gesture) => {
    // The pairs are presses and followed clicks. [1, 0] means that the event was fired but the
    // page stays, as when a listener prevents the default or there is no href.
    it.each<[string, Settings<Link>, number[]]>([
      ['is followed', { href }, [1, 1]],
      ['stays for a listener', { href, press: (event) => event.preventDefault() }, [1, 0]],
      ['stays without a target', {}, [1, 0]],
      ['leads into an app', { href: 'orders-app://open/4711' }, [1, 1]],
      ['does nothing while disabled', { href, enabled: false }, [0, 0]],
    ])('%s', async (_case, settings, expected) => {
      expect(await use(settings, gesture)).toEqual(expected);
    });
  });

  it('runs no script, and says so', async () => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const click = () => mouse('click', byId('l').firstElementChild);

    // The press is still fired for a script URL; only the navigation is held back.
    expect(await use({ href: 'javascript:alert(1)' }, click)).toEqual([1, 0]);
    expect(error).toHaveBeenCalled();
  });

  it('lets Escape take Space back', async () => {
    // Escape comes between the pressing and the release of Space, so the release must neither fire
    // a press nor follow the link.
    const gesture = () => [keyDown('SPACE', 'l'), key('ESCAPE', 'l'), keyUp('SPACE', 'l')];
    expect(await use({ href }, gesture)).toEqual([0, 0]);
  });

  it('keeps the page from a window that it opens, and describes its look', async () => {
    const link = new Link('l', {
      text: 'More',
      href,
      target: '_blank',
      emphasized: true,
      subtle: true,
    });
    await show(link);
    // For a link to a new window, noopener leaves that window without a reference to this one, and
    // noreferrer also withholds the address of this page.
    expect(byId('l').getAttribute('rel')).toBe('noopener noreferrer');
    expect(link.getAccessibilityInfo()).toMatchObject({
      role: 'link',
      description: 'More Emphasized Subtle',
    });
  });
});

describe('Title', () => {
  // A level gives the native element, which needs no role. Without one the title is a div with the
  // role heading, and aria-level comes from the style, as 5 from H5, or is 2 when there is no
  // style either.
  it.each<[Settings<Title>, unknown[]]>([
    [{ level: 'H3' }, ['h3', null, null]],
    [{}, ['div', 'heading', '2']],
    [{ titleStyle: 'H5' }, ['div', 'heading', '5']],
  ])('%j is the heading %j', async (settings, expected) => {
    await show(new Title('t', settings));
    const root = byId('t');
    expect([root.localName, root.getAttribute('role'), root.getAttribute('aria-level')]).toEqual(
      expected,
    );
  });

  it('follows an associated title until it has content', async () => {
    const source = new Title({ text: 'Old', level: 'H1', tooltip: 'Tip' });
    const title = new Title('t', { text: 'Own', level: 'H4', title: source });
    // The element is looked up each time, because a change of level replaces it by one with
    // another name.
    const look = () => [byId('t').localName, byId('t').textContent, byId('t').title];
    await show(title);
    source.setText('New');
    await nextRendering();
    expect(look()).toEqual(['h1', 'New', 'Tip']);

    title.setContent(new Link({ text: 'Link' }));
    await nextRendering();
    // With content of its own the title goes back to its own level, H4, and drops the tooltip of
    // the associated one.
    expect(look()).toEqual(['h4', 'Link', '']);
  });

  it.each([
    ['kaw.ui.layout.form.Form', 1],
    ['test.Other', 0],
  ])('is handed on to a first child of the class %s', async (name, count) => {
    // The stub lies on the prototype, so it records a call on whichever instance the box holds.
    // The two cases differ in nothing but the class name.
    const Form = Box.extend(name, { _suggestTitleId: vi.fn(), renderer: {} });
    const box = new VBox({ items: [new Form(), new Text()] }) as VBox & PropagatesTitle;
    // The support is mixed into a box that is already constructed, so its initialisation is called
    // by hand, before the box is rendered.
    TitlePropagationSupport.call(box, 'items', () => 'title');
    box._initTitlePropagationSupport();
    await show(box);
    expect(Form.prototype._suggestTitleId.mock.calls).toEqual(Array(count).fill(['title']));
  });
});

describe('FormattedText', () => {
  // A script goes with its content, while a div goes and leaves what it held. An anchor loses a
  // script URL but stays, and a target is turned into _blank together with the matching rel.
  it.each([
    ['<p id="x" onclick="run()">a<script>run()</script></p>', '<p>a</p>'],
    ['<div><img src="x.png"><input><em>a</em></div>', '<em>a</em>'],
    ['<a href="javascript:run()">a</a>', '<a>a</a>'],
    [
      '<a href="/b" target="_top">a</a>',
      '<a href="/b" target="_blank" rel="noopener noreferrer">a</a>',
    ],
    ['<span title="%%0 <img src=x onerror=run()>">a</span>', '<span>a</span>'],
  ])('cleans %s', async (htmlText, expected) => {
    await show(new FormattedText('f', { htmlText }));
    expect(byId('f').innerHTML).toBe(expected);
  });

  it('keeps each control at its mark, once, through renderings', async () => {
    const controls = [new Link('one', { text: '1' }), new Link('two', { text: '2' })];
    // The number in a mark is the index in controls, not the order in the text: %%1 stands for the
    // link with the text 2.
    const text = new FormattedText('f', { htmlText: 'a %%1 <strong>b %%0</strong> c', controls });
    await show(text);
    expect(byId('f').textContent).toBe('a 2 b 1 c');

    text.rerender();
    controls[0].setText('I');
    controls[1].setVisible(false);
    await nextRendering();
    // The hidden link leaves its place empty, so the spaces on both sides of the mark meet. The
    // other link is still inside the strong element.
    expect([byId('f').textContent, byId('one').parentElement?.localName]).toEqual([
      'a  b I c',
      'strong',
    ]);

    controls[1].setVisible(true);
    // The new text has the marks in the other order, and the same two controls move to their new
    // places.
    text.setHtmlText('%%0 and %%1');
    await nextRendering();
    expect(byId('f').textContent).toBe('I and 2');
  });
});
