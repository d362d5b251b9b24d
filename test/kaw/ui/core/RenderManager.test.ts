/*
 * Runs small inline renderers through RenderManager and compares the markup that ends up in the
 * page element 'area'. Renderers sit in the write field of a Canvas, and the helper render() draws
 * the same control twice, by patching and through a string, so one expectation covers both paths.
 * Reports of wrong use are read from spies on console.assert, and the icon tests replace the icon
 * module behind kaw.ui.require.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { declareClass } from '../../../../src/kaw/ui/base/declareClass.ts';
import { Control } from '../../../../src/kaw/ui/core/Control.ts';
import ControlBehavior from '../../../../src/kaw/ui/core/ControlBehavior.ts';
import LabelEnablement from '../../../../src/kaw/ui/core/LabelEnablement.ts';
import { RenderManager } from '../../../../src/kaw/ui/core/RenderManager.ts';
import { Box, byId, create, Field, startPage } from '../../../support/testControls.ts';

type Write = (rm: any, control: any) => void;

/** Writes what the test gives it. */
class Canvas extends Control {
  static {
    // The renderer only hands over to the write field, so a test must assign write before it
    // renders. With enabled and editable true by default, aria-disabled and aria-readonly stay out
    // of the markup.
    declareClass(this, 'test.Canvas', {
      metadata: {
        library: 'test',
        properties: {
          enabled: { type: 'boolean', defaultValue: true },
          editable: { type: 'boolean', defaultValue: true },
          selected: 'boolean',
        },
        associations: {
          ariaLabelledBy: { multiple: true, singularName: 'ariaLabelledBy' },
          ariaDescribedBy: { multiple: true, singularName: 'ariaDescribedBy' },
        },
      },
      renderer: { apiVersion: 2, render: (rm: any, control: any) => control.write(rm, control) },
    });
  }
  declare write: Write;
}

/** The markup of a control, which must be the same from a patching pass and from a string pass. */
function render(write: Write, settings: object = {}, prepare?: (control: any) => void): string {
  const control = create(Canvas, 'c', settings);
  control.write = write;
  prepare?.(control);
  const target = byId('area');
  const patched = new RenderManager().render(control, target) && target.innerHTML;

  const rm = new RenderManager();
  // The control is rendered a second time, so write has to give the same output when repeated. The
  // empty comment goes in first as raw markup and stays in the result, hence the prefix in the
  // expectation.
  rm.unsafeHtml('<!---->').renderControl(control).flush(target);
  expect(target.innerHTML).toBe(`<!---->${patched}`);
  // Takes out the marker attributes, so that expectations list only what the renderer asked for.
  // The second one matches because the control has the fixed id 'c'.
  return patched.replaceAll(' data-kaw-ui-render=""', '').replaceAll(' data-kaw-ui="c"', '');
}

/**
 * The callback runs while the start tag is open, so it may add attributes, classes and styles but
 * no content.
 */
const root =
  (write: (rm: any, control: any) => void): Write =>
  (rm, control) => {
    rm.openStart('p', control);
    write(rm, control);
    rm.openEnd().close('p');
  };

function pretendLoaded(moduleName: string, value: object): void {
  // Fetched before the spy is installed: a lookup of kaw.ui.require inside the mock would find the
  // mock again and recurse without end.
  const { require } = kaw.ui;
  vi.spyOn(kaw.ui, 'require').mockImplementation(((name: any) =>
    name === moduleName ? value : require(name)) as any);
}

beforeEach(startPage);

describe('the calls of renderers', () => {
  it('write the same into markup and into the document', () => {
    // Both results are read back through innerHTML, so the entities come from the serializer. The
    // ampersand of an entity given to text() counts as a plain character and is escaped once more.
    // class('') adds nothing, and rect gets an end tag because it is not an HTML void element like
    // br.
    const markup = render((rm, control) => {
      rm.openStart('section', control).attr('title', '<"&\'>').class('a').class('');
      rm.openEnd().text('<b>&amp;');
      rm.voidStart('br').voidEnd().unsafeHtml('<i>raw</i>');
      rm.openStart('svg').openEnd().voidStart('rect', 'r').attr('width', 5).voidEnd().close('svg');
      rm.close('section');
    });
    expect(markup).toBe(
      '<section id="c" title="&lt;&quot;&amp;\'&gt;" class="a">&lt;b&gt;&amp;amp;<br><i>raw</i>' +
        '<svg><rect id="r" width="5"></rect></svg></section>',
    );
  });

  it('write shapes where the control belongs into a picture', () => {
    byId('area').innerHTML = '<svg></svg>';
    const picture = byId('area').firstElementChild!;
    const shape = create(Canvas, 'shape');
    // A circle created as an HTML element would not be drawn, so the namespace has to come from
    // the element that the control is rendered into.
    shape.write = (rm: any) => rm.voidStart('circle', shape).attr('r', 1).voidEnd();
    new RenderManager().render(shape, picture);
    expect(byId('shape').namespaceURI).toBe(picture.namespaceURI);
  });

  it('write each attribute of an old renderer at once, into a tag that it writes itself', () => {
    const failed = vi.spyOn(console, 'assert');
    const rm = new RenderManager();
    // The raw text leaves the tag unfinished and no openStart was called, so attributes have to be
    // appended on the spot; held back for an openEnd, they would miss the closing bracket.
    rm.write('<p').writeAttributeEscaped('style', 'width: 1px;');
    rm.writeAccessibilityState({ role: 'note' }).write('></p>');
    rm.flush(byId('area'));
    expect(byId('area').innerHTML).toBe('<p style="width: 1px;" role="note"></p>');
    expect(failed).not.toHaveBeenCalled();
  });

  // The number 0 is dropped like null, undefined and the empty string, but the string '0' is
  // written. The number 1 goes out without a unit.
  it.each([
    ['', ''],
    [null, ''],
    [undefined, ''],
    [0, ''],
    ['0', ' style="width: 0;"'],
    [1, ' style="width: 1;"'],
  ])('style: the value %j writes "%s"', (value, expected) => {
    expect(render(root((rm) => rm.style('width', value)))).toBe(`<p id="c"${expected}></p>`);
  });

  it('give the custom style classes to the first element that does not refuse them', () => {
    const markup = render(
      (rm, control) => {
        // openEnd(true) refuses the custom classes, so they pass from b to i. They are handed out
        // once, so u gets none. The two blanks in 'x  y' yield no empty class.
        rm.openStart('b', control).class('own').openEnd(true);
        rm.openStart('i').class('own').openEnd().openStart('u').openEnd().close('u').close('i');
        rm.close('b');
      },
      {},
      (control) => control.addStyleClass('x  y'),
    );
    expect(markup).toBe('<b id="c" class="own"><i class="own x y"><u></u></i></b>');
  });

  it('mark the root with custom data that may be written', () => {
    const markup = render(
      root(() => {}),
      {},
      (control) => {
        // Entries without true as third argument stay out of the markup, as 'secret' does. The key
        // myKey is written in lower case, and the value ' X ' comes out as 'true'.
        control.data('myKey', 'my value', true).data('secret', 'x');
        control.data('kaw-ui-fastnavgroup', ' X ', true);
      },
    );
    expect(markup).toBe('<p id="c" data-mykey="my value" data-kaw-ui-fastnavgroup="true"></p>');
  });

  it('report wrong use and go on', () => {
    const failed = vi.spyOn(console, 'assert').mockImplementation(() => {});
    // The spy records passing assertions as well, so a list with exactly one message also shows
    // that console.assert is reached only for the broken rule. The condition, its first argument,
    // is dropped.
    const messagesOf = (write: (rm: any) => void) => {
      failed.mockClear();
      write(new RenderManager());
      return failed.mock.calls.map(([, message]) => message);
    };
    expect(messagesOf((rm) => rm.openStart('p').text('x'))).toEqual([
      "text: the start tag of 'p' is still open",
    ]);
    expect(messagesOf((rm) => rm.attr('title', 'x'))).toEqual(['attr: no start tag is open']);
    expect(messagesOf((rm) => rm.voidStart('br').openEnd())).toEqual([
      "openEnd: the start tag of 'br' was opened with voidStart",
    ]);
    expect(messagesOf((rm) => rm.openStart('p').attr('on x', 1))).toEqual([
      "attr: 'on x' is not a valid name",
    ]);
    expect(messagesOf((rm) => rm.openStart('p').openEnd().flush(byId('area')))).toEqual([
      'RenderManager: Mismatched opening and closing tags. Verify renderers!',
    ]);
  });
});

describe('accessibilityState', () => {
  it('follows from the control, and what is given overrides it', () => {
    vi.spyOn(LabelEnablement, 'isRequired').mockReturnValue(true);
    vi.spyOn(LabelEnablement, 'getReferencingLabels').mockReturnValue(['label', 'own']);
    // The labels 'label' and 'own' come first, the association repeats 'own', which is written
    // once, and append adds 'more': 'label own more'. Without append the given value replaces the
    // association, so 'instead' displaces 'd'. null suppresses the aria-readonly that editable:
    // false would cause, whereas false is written as 'false'. An object without a value writes
    // nothing.
    const markup = render(
      root((rm, control) =>
        rm.accessibilityState(control, {
          role: 'button',
          labelledby: { value: 'more', append: true },
          describedby: { value: 'instead' },
          readonly: null,
          live: false,
          ignored: {},
        }),
      ),
      {
        editable: false,
        enabled: false,
        selected: true,
        ariaLabelledBy: ['own'],
        ariaDescribedBy: ['d'],
      },
    );
    expect(markup).toBe(
      '<p id="c" aria-disabled="true" aria-selected="true" aria-required="true" ' +
        'aria-describedby="instead" aria-labelledby="label own more" role="button" ' +
        'aria-live="false"></p>',
    );
  });

  it('writes given values without an element, and nothing when accessibility is off', () => {
    const write = root((rm) => rm.accessibilityState({ role: 'alert', live: 'polite' }));
    expect(render(write)).toBe('<p id="c" role="alert" aria-live="polite"></p>');

    // render() creates a control with the id 'c' on each call, so the page is started anew before
    // the second one.
    startPage();
    vi.spyOn(ControlBehavior, 'isAccessibilityEnabled').mockReturnValue(false);
    expect(render(write)).toBe('<p id="c"></p>');
  });

  it('lets the parent have the last word, and then keeps the control from being skipped', () => {
    const box = create(Box, 'box', { content: [create(Canvas, 'child')] });
    const [child] = box.getContent();
    child.write = (rm: any) => {
      rm.openStart('p', 'child').accessibilityState(child, { role: 'a' }).openEnd().close('p');
    };
    // Changes the state of the child before it is written: posinset becomes aria-posinset, while
    // canSkipRendering is no ARIA attribute and shows up as the data-kaw-ui-render marker.
    box.enhanceAccessibilityState = (element: any, state: any) => {
      state.posinset = element.getId();
      state.canSkipRendering = false;
    };
    new RenderManager().render(box, byId('area'));
    expect(byId('child').outerHTML).toBe(
      '<p id="child" data-kaw-ui-render="" role="a" aria-posinset="child"></p>',
    );
  });
});

describe('icon', () => {
  const info = { name: 'add', content: '\ue058', fontFamily: 'My Icons', text: 'Add' };
  const write = (uri: string, attributes?: object): string => {
    const target = byId('area');
    new RenderManager().icon(uri, 'mine', { id: 'i', ...attributes }).flush(target);
    return target.innerHTML;
  };

  beforeEach(() => {
    pretendLoaded('kaw/ui/core/IconPool', {
      // Addresses ending in 'add' are known; others give undefined, which stands for an
      // unregistered icon.
      isIconURI: (uri: string) => uri.startsWith('kaw-icon:'),
      getIconInfo: (uri: string) => (uri.endsWith('add') ? info : undefined),
    });
  });

  it('writes a glyph with its accessible name', () => {
    const markup = write('kaw-icon://add');
    expect(markup).toContain('class="mine kawUiIcon kawUiIconMirrorInRTL"');
    expect(markup).toContain('data-kaw-ui-icon-content="\ue058"');
    expect(markup).toContain('title="Add"');
    expect(markup).toContain('aria-hidden="true" aria-label="Add"');
    expect((byId('i') as HTMLElement).style.fontFamily).toMatch(/^["']My Icons["']$/);
  });

  it('keeps a given label, and adds a hidden one to given references', () => {
    expect(write('kaw-icon://add', { 'aria-label': 'given' })).toContain('aria-label="given"');
    // References take precedence over aria-label, so the icon's own text goes into a hidden span
    // whose id is added to them.
    const markup = write('kaw-icon://add', { 'aria-labelledby': 'other' });
    expect(markup).toContain('aria-labelledby="other i-label"');
    expect(markup).toContain('<span id="i-label" style="display: none;">Add</span></span>');
  });

  it('writes an image for any other address, and nothing for an unknown icon', () => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    expect(write('a.png')).toBe(
      '<img role="presentation" alt="" src="a.png" id="i" aria-hidden="true" class="mine">',
    );
    expect(write('kaw-icon://unknown')).toBe('');
    expect(error.mock.calls[0][0]).toMatch(/^An unregistered icon: kaw-icon:\/\/unknown is used/);
  });

  it('keeps a generated id when it is written again', () => {
    const control = create(Canvas, 'c');
    control.write = (rm: any) => {
      rm.openStart('p', control).openEnd().icon('kaw-icon://add').close('p');
    };
    const rm = new RenderManager().render(control, byId('area'));
    const { id } = byId('c').firstElementChild!;
    rm.render(control, byId('area'));
    // Keeps two empty ids from passing as a reused one in the next check.
    expect(id).not.toBe('');
    expect(byId('c').firstElementChild!.id).toBe(id);
  });
});

describe('forceRepaint', () => {
  it('lays the element out again and keeps focus and style', () => {
    new RenderManager().render(create(Field, 'field'), byId('area'));
    const field = byId('field') as HTMLElement;
    field.style.display = 'inline';
    field.focus();
    RenderManager.forceRepaint('field');
    // No element has this id, and the call has to return without an exception.
    RenderManager.forceRepaint('nobody');
    expect([field.style.display, document.activeElement]).toEqual(['inline', field]);
  });
});
