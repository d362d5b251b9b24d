/*
 * Checks the icon pool together with the icon control. The pool turns names, URIs and MIME types
 * into glyph data; the control writes the character, name and colours into the DOM and turns
 * clicks and keys into press events. Expected characters are read from the same glyph table that
 * the pool serves. A control has to be shown before its node exists. After that, changes of text
 * or tab stop are read after the next rendering, while colours and the pressed state are expected
 * on the node at once.
 */
import { readFileSync } from 'node:fs';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { Avatar } from '../../../../src/kaw/m/Avatar.ts';
import { Icon } from '../../../../src/kaw/ui/core/Icon.ts';
import IconPool from '../../../../src/kaw/ui/core/IconPool.ts';
import { InvisibleText } from '../../../../src/kaw/ui/core/InvisibleText.ts';
import glyphs from '../../../../src/kaw/ui/core/icons/glyphs.ts';
import jQuery from '../../../../src/kaw/ui/dom/jQuery.ts';
import { findSources } from '../../../../tools/modules.ts';
import { nextRendering, show, startPage } from '../../../support/testControls.ts';

beforeEach(startPage);

describe('icon pool', () => {
  it('has a character and a text for every icon', () => {
    const infos = Object.keys(glyphs).map((path) => IconPool.getIconInfo(`kaw-icon://${path}`)!);
    expect(infos.filter((info) => !info.text)).toEqual([]);
    // A set drops duplicates, so two icons that share a character make it smaller than the list.
    expect(new Set(infos.map((info) => info.content)).size).toBe(infos.length);
    // a control writes this one itself
    expect(glyphs.add!.content).toBe('\ue038');
  });

  it('has every icon that the runtime names, whole or but for a part', () => {
    // Reads the sources as plain text. A placeholder such as ${type} is matched as a unit, so
    // quotes or blanks inside it do not cut the URI short; elsewhere they end it.
    const named = findSources()
      .flatMap(
        ({ file }) => readFileSync(file, 'utf8').match(/kaw-icon:\/\/(\$\{.*?\}|[^'"`\s])+/g) ?? [],
      )
      .filter((uri) => uri !== Avatar.EMPTY_BADGE);
    const known = Object.keys(glyphs).map((path) => `kaw-icon://${path}`);
    const isKnown = (uri: string) => {
      const pattern = new RegExp(`^${uri.replace(/\$\{.*?\}/g, '[a-z]+')}$`);
      return known.some((each) => pattern.test(each));
    };
    // Without this, a search that finds nothing would pass the next check with an empty list.
    expect(named.length).toBeGreaterThan(100);
    expect(named.filter((uri) => !isKnown(uri))).toEqual([]);
  });

  it('finds icons by URI, by name and in other collections', () => {
    const uri = IconPool.getIconURI('context-menu', 'trovel');
    expect(uri).toBe('kaw-icon://trovel/context-menu');
    expect(IconPool.getIconInfo(uri)).toMatchObject({ name: 'context-menu' });
    // Compared by identity: a name with its collection leads to the very object that the URI leads
    // to.
    expect(IconPool.getIconInfo('context-menu', 'trovel')).toBe(IconPool.getIconInfo(uri));
    expect(IconPool.getIconInfo('sys-add')!.text).toBe('Add');
    expect(IconPool.getIconInfo('kaw-icon://TrovelInAppSymbols/icon-Quorvel')).toBeDefined();
    expect(IconPool.getIconInfo('kaw-icon://context-menu')).toBeUndefined();
    // Every plain object inherits a property called constructor, so a lookup that does not ask for
    // own keys would find something here.
    expect(IconPool.getIconInfo('kaw-icon://constructor')).toBeUndefined();
  });

  it.each([
    ['kaw-icon://add', true],
    ['kaw-icon://', false],
    ['https://cards.example/add.png', false],
    [null, false],
  ])('tells whether %s is an icon URI', (uri, expected) => {
    expect(IconPool.isIconURI(uri)).toBe(expected);
  });

  it('has the document load the font, once', async () => {
    // The font is requested directly and then possibly again by a lookup; together they may leave
    // one rule.
    IconPool.insertFontFaceStyle();
    IconPool.getIconInfo('add');
    const styles = [...document.querySelectorAll('style')].map((style) => style.textContent!);
    // A style element without the font yields undefined, which flatMap keeps as an entry. The
    // empty rest therefore means that the document has a single style element, and that it is the
    // one with the font.
    const [url, ...others] = styles.flatMap(
      (text) => /"KAW-icons".*url\("([^"]+)"\)/.exec(text)?.[1],
    );
    expect(others).toEqual([]);
    expect((await fetch(new URL(url!, document.baseURI))).ok).toBe(true);
  });

  it('creates icons and images from the same settings', () => {
    class Image {
      settings: object;

      constructor(settings: object) {
        this.settings = settings;
      }
    }
    // The spy still calls the real console.assert and records its arguments. Calls whose condition
    // holds are fine, so the check below looks for those with a falsy first argument.
    const assertion = vi.spyOn(console, 'assert');
    const settings = { src: 'kaw-icon://add', densityAware: true, useIconTooltip: false };
    expect(IconPool.createControlByURI(settings, Image)).toBeInstanceOf(Icon);
    expect(IconPool.createControlByURI('kaw-icon://add')).toBeInstanceOf(Icon);
    expect(assertion.mock.calls.filter(([holds]) => !holds)).toEqual([]);

    const image = IconPool.createControlByURI({ ...settings, src: 'a.png' }, Image) as Image;
    // The tooltip setting is meant for icons and is taken out before the image class sees the
    // settings; the others pass through unchanged.
    expect(image.settings).toEqual({ src: 'a.png', densityAware: true });
    // Without a class for images there is nothing to create from an ordinary URL.
    expect(IconPool.createControlByURI('a.png')).toBeUndefined();
  });

  it.each([
    ['application/pdf', 'document-pdf'],
    ['application/vnd.oasis.opendocument.spreadsheet', 'document-table'],
    ['text/html; charset=utf-8', 'document-code'],
    ['text/plain', 'document-text'],
    ['application/octet-stream', 'document'],
    [null, 'document'],
  ])('has an icon for %s', (mimeType, name) => {
    expect(IconPool.getIconForMimeType(mimeType)).toBe(`kaw-icon://${name}`);
    // The mapping is worth something only if the name it gives is in the pool too.
    expect(IconPool.getIconInfo(name)).toBeDefined();
  });
});

describe('rendering', () => {
  it('writes the character, the sizes and the title', async () => {
    const icon = new Icon('i', { src: 'kaw-icon://decline', height: '2rem', color: '#ff0000' });
    await show(icon);
    const node = icon.getDomRef()!;
    expect(node.getAttribute('data-kaw-ui-icon-content')).toBe(glyphs.decline.content);
    expect(node.className).toBe('kawUiIcon kawUiIconMirrorInRTL');
    expect(node.getAttribute('role')).toBe('img');
    expect(node.getAttribute('aria-label')).toBe('Close');
    expect(node.hasAttribute('tabindex')).toBe(false);
    // The line height follows the height, though only the height was set. The colour reads as rgb
    // because the browser normalizes the hex value.
    expect(node.style).toMatchObject({
      height: '2rem',
      lineHeight: '2rem',
      color: 'rgb(255, 0, 0)',
    });
    // The tooltip sits on an inner span that is hidden from screen readers, as the aria-label of
    // the outer node already gives the name.
    expect(node.innerHTML).toBe(
      '<span title="Close" aria-hidden="true" class="kawUiIconTitle"></span>',
    );
  });

  it('is a button while somebody listens', async () => {
    const icon = new Icon({ src: 'kaw-icon://media-play', useIconTooltip: false });
    await show(icon);
    expect(icon.getDomRef()!.className).toBe('kawUiIcon');
    expect(icon.getAccessibilityInfo()).toEqual({
      role: 'img',
      type: 'Image',
      description: 'Play',
      focusable: false,
    });

    icon.attachPress(() => {});
    // Renders synchronously, so the button role and the tab stop can be read without waiting.
    icon.rerender();
    const node = icon.getDomRef()!;
    expect(node.classList).toContain('kawUiIconPointer');
    expect([node.tabIndex, node.getAttribute('role'), node.innerHTML]).toEqual([0, 'button', '']);
    expect(icon.getAccessibilityInfo()).toMatchObject({ role: 'button', type: 'Button' });

    icon.setNoTabStop(true);
    await nextRendering();
    // This is the node fetched before the change: a rendering patches the element in place, so
    // references to it stay valid.
    expect(node.hasAttribute('tabindex')).toBe(false);
  });

  it('adds its own text to those that label it', async () => {
    const label = new InvisibleText('l', { text: 'Details' });
    const icon = new Icon('i', {
      src: 'kaw-icon://add',
      alt: 'New <entry>',
      ariaLabelledBy: label,
    });
    await show(label, icon);
    // The foreign label comes first and the icon's own text second, which is the order in which
    // they are read out.
    const [first, second] = icon.getDomRef()!.getAttribute('aria-labelledby')!.split(' ');
    expect(first).toBe('l');
    expect(document.getElementById(second!)!.textContent).toBe('New <entry>');

    icon.setAlt('Other');
    await nextRendering();
    // The id is not fetched again, because the text element has to keep it when its content
    // changes.
    expect(document.getElementById(second!)!.textContent).toBe('Other');
  });

  it('hides a decorative icon from screen readers', async () => {
    const icon = new Icon({ src: 'kaw-icon://add', decorative: true, alt: 'Add' });
    await show(icon);
    // Decorative wins over the alternative text: there is no accessibility info, and no label on
    // the node.
    expect(icon.getAccessibilityInfo()).toBeNull();
    expect(icon.getDomRef()!.getAttribute('aria-hidden')).toBe('true');
    expect(icon.getDomRef()!.hasAttribute('aria-label')).toBe(false);
  });

  it('leaves the box empty for an unknown icon, and says so', async () => {
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const icon = new Icon({ src: 'kaw-icon://nobody-knows', alt: 'Own text' });
    await show(icon);
    const node = icon.getDomRef()!;
    expect([node.className, node.innerHTML]).toEqual(['kawUiIcon', '']);
    expect(node.hasAttribute('data-kaw-ui-icon-content')).toBe(false);
    expect(icon.getAccessibilityInfo()!.description).toBe('Own text');
    expect(log.mock.calls[0]?.[0]).toContain('kaw-icon://nobody-knows');
  });

  it('leaves the box empty until the icon is there', async () => {
    // Fetched before the pool is mocked, as the next lookup will get a promise instead.
    const info = IconPool.getIconInfo('add')!;
    let arrive = (_info: typeof info) => {};
    const later = new Promise<typeof info>((resolve) => {
      // The executor runs while the promise is being constructed, so arrive is already the real
      // resolve when the test calls it.
      arrive = resolve;
    });
    // One lookup gets the promise; later ones reach the real pool again.
    vi.spyOn(IconPool, 'getIconInfo').mockReturnValueOnce(later as any);
    const icon = new Icon({ src: 'kaw-icon://add' });
    await show(icon);
    expect(icon.getDomRef()!.hasAttribute('data-kaw-ui-icon-content')).toBe(false);
    arrive(info);
    await nextRendering();
    expect(icon.getDomRef()!.getAttribute('data-kaw-ui-icon-content')).toBe(info.content);
  });
});

describe('colours', () => {
  it('takes colours of the theme by name, and others as they are', async () => {
    const icon = new Icon({ src: 'kaw-icon://add', color: 'Critical' });
    await show(icon);
    const node = icon.getDomRef()!;
    expect(node.classList).toContain('kawUiIconColorCritical');
    // A theme colour works through its class. An inline colour left beside it would override the
    // class.
    expect(node.style.color).toBe('');

    icon.setColor('#00ff00').setBackgroundColor('Marker');
    // No rendering is awaited, so the setters have to change the node themselves. The class of the
    // former theme colour must go when a plain colour replaces it.
    expect(node.className).toBe('kawUiIcon kawUiIconMirrorInRTL kawUiIconBGColorMarker');
    expect(node.style.color).toBe('rgb(0, 255, 0)');
    // The text carries a second style declaration after the colour, and the setter throws instead
    // of taken it over.
    expect(() => icon.setColor('red;position:fixed')).toThrow();
  });

  it('has other colours while it is pressed, even when it changes meanwhile', async () => {
    const icon = new Icon({ src: 'kaw-icon://add', color: '#00ff00', activeColor: 'Negative' });
    // Enter fires press on keydown, so the source changes while the key is still down and a
    // rendering falls between keydown and keyup.
    icon.attachPress(() => icon.setSrc('kaw-icon://less'));
    await show(icon);
    const node = icon.getDomRef()!;
    press(icon, 'keydown', 13);
    expect([...node.classList]).toEqual(
      expect.arrayContaining(['kawUiIconActive', 'kawUiIconColorNegative']),
    );
    expect(node.style.color).toBe('');
    await nextRendering();
    press(icon, 'keyup', 13);
    // Both the active class and the active colour have to go although the icon was rendered
    // meanwhile; the inline colour then returns.
    expect(node.className).not.toMatch(/Active|Color/);
    expect(node.style.color).toBe('rgb(0, 255, 0)');

    jQuery(node).trigger('touchstart');
    expect(node.classList).toContain('kawUiIconActive');
    jQuery(node).trigger('touchend');
    expect(node.className).not.toMatch(/Active|Color/);
  });
});

const ENTER = 13;
const SPACE = 32;
const A = 65;

/**
 * Sends a key event through jQuery and returns it, so that callers can ask whether its default was
 * prevented. Entries of the last argument override the others.
 */
function press(icon: Icon, type: string, keyCode: number, more: object = {}) {
  const event = jQuery.Event(type, { keyCode, which: keyCode, ...more } as any);
  jQuery(icon.getDomRef()!).trigger(event);
  return event;
}

describe('press', () => {
  // A step is a sign and a key code: +32 presses Space and -32 releases it; 27 is Escape and 16 is
  // Shift. In +32 +27 -32 the Escape takes the press back, so the release counts for nothing. This
  // affects the held Space alone: a further +32 -32 gives one press.
  it.each([
    ['Enter when it goes down', ['+13'], 1],
    ['Enter once', ['+13', '-13'], 1],
    ['Space when it comes up', ['+32', '-32'], 1],
    ['not Space while it is held', ['+32'], 0],
    ['not Space with Escape', ['+32', '+27', '-32'], 0],
    ['not Space with Shift', ['+32', '+16', '-16', '-32'], 0],
    ['Space again after a press that was taken back', ['+32', '+27', '-32', '+32', '-32'], 1],
  ])('comes from %s', async (_title, steps, count) => {
    const icon = new Icon({ src: 'kaw-icon://add' });
    const listener = vi.fn();
    icon.attachPress(listener);
    await show(icon);
    for (const step of steps) {
      // The sign is cut off first, as Number('-32') would give a negative key code.
      press(icon, step.startsWith('+') ? 'keydown' : 'keyup', Number(step.slice(1)));
    }
    expect(listener).toHaveBeenCalledTimes(count);
  });

  it('comes from a click, and from no key with Ctrl', async () => {
    const listener = vi.fn();
    const icon = new Icon({ src: 'kaw-icon://add', press: listener });
    await show(icon);
    press(icon, 'keydown', ENTER, { ctrlKey: true });
    expect(listener).not.toHaveBeenCalled();
    icon.getDomRef()!.click();
    expect(listener).toHaveBeenCalledTimes(1);
  });

  it('keeps the page still while Space is held', async () => {
    const icon = new Icon({ src: 'kaw-icon://add', press: () => {} });
    await show(icon);
    expect(press(icon, 'keydown', A).isDefaultPrevented()).toBe(false);
    expect(press(icon, 'keydown', SPACE).isDefaultPrevented()).toBe(true);
    // Space has not been released since the line before, so even a letter loses its default now.
    // The same letter kept it two lines earlier, which makes the order of these checks matter.
    expect(press(icon, 'keydown', A).isDefaultPrevented()).toBe(true);
  });
});
