/*
 * Checks that Patcher turns a series of write calls into changes of an existing DOM tree and
 * leaves alone what is already right. A pass sets the root node, writes elements in document
 * order, each with a start, its attributes, the end of the start and a close, and finishes with
 * reset. Elements with an id are recognised by it, even when they have moved. Where the number of
 * changes matters, documentChanges reports the mutations that a pass causes.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { Patcher } from '../../../../src/kaw/ui/core/Patcher.ts';
import { documentChanges } from '../../../support/documentChanges.ts';

const SVG = 'http://www.w3.org/2000/svg';

const patcher = new Patcher();
let root: HTMLElement;

beforeEach(() => {
  document.body.innerHTML = '<div id="root"></div>';
  root = document.getElementById('root')!;
});

/** One pass over the root element; the callback writes what is inside it. */
function patch(writeContent: () => void): void {
  // The root is written as well, with its own id, so that the pass goes into the existing element
  // instead of making another.
  patcher.setRootNode(root);
  patcher.openStart('div', 'root').openEnd();
  writeContent();
  patcher.close('div');
  // One patcher serves all tests, so whatever a pass has gathered must be dropped before the next
  // begins.
  patcher.reset();
}

const item = (id: string) => {
  patcher.openStart('li', id).openEnd().text(id).close('li');
};

/**
 * Takes each character as an id, so abc writes three list items, and returns a callback in the
 * form that patch expects.
 */
const items = (ids: string) => () => {
  for (const id of ids) {
    item(id);
  }
};

describe('Patcher', () => {
  it('changes nothing when the same output is written again', async () => {
    // The title comes twice and tabIndex in mixed case. The markup has one title and a lower-case
    // tabindex, and neither may look like a difference when the same calls are made again.
    const write = () => {
      patcher
        .openStart('span')
        .attr('title', 'a "title"')
        .attr('tabIndex', 0)
        .attr('title', 'a "title"')
        .class('one')
        .class('two')
        .style('width', '3em')
        .style('color', 'red')
        .openEnd()
        .text('text')
        .close('span');
      patcher.voidStart('input', 'field').attr('value', 'x').voidEnd();
    };
    patch(write);
    expect(root.innerHTML).toBe(
      '<span title="a &quot;title&quot;" tabindex="0" class="one two" ' +
        'style="width: 3em; color: red;">text</span><input id="field" value="x">',
    );
    // Setting an attribute to the value it already has would be reported as a mutation too, so the
    // empty list means that equal values are not written at all.
    expect(await documentChanges(() => patch(write))).toEqual([]);
  });

  it('writes only the differences of an element and keeps it', async () => {
    const write = (title: string | null, text: string) => () => {
      patcher.openStart('p', 'p').attr('lang', 'de');
      if (title) {
        patcher.attr('title', title);
      }
      patcher.class('c').openEnd().text(text).close('p');
    };
    patch(write('old', 'old'));
    const node = document.getElementById('p');
    const text = node!.firstChild;

    const changes = await documentChanges(() => patch(write(null, 'new')));
    // The title is removed and the text changed inside its node. The unchanged lang and class
    // cause no record, and the order shows that attributes are settled before the content.
    expect(changes.map(({ type, attributeName }) => attributeName ?? type)).toEqual([
      'title',
      'characterData',
    ]);
    expect(document.getElementById('p')).toBe(node);
    expect(node!.firstChild).toBe(text);
    expect(root.innerHTML).toBe('<p id="p" lang="de" class="c">new</p>');
  });

  it.each([
    ['swapped', 'ab', 'ba'],
    ['with a new first', 'ab', 'xab'],
    ['with one moved to the end', 'abc', 'bca'],
    ['shortened', 'abc', 'c'],
    ['emptied', 'abc', ''],
  ])('keeps the identity of elements with ids: %s', (_case, before, after) => {
    patch(items(before));
    const nodes = new Map([...root.children].map((node) => [node.id, node]));

    patch(items(after));
    expect([...root.children].map(({ id }) => id).join('')).toBe(after);
    // An id that did not exist before, such as x in xab, is compared with itself and passes; for
    // the others the very same node must be there again.
    for (const node of root.children) {
      expect(node).toBe(nodes.get(node.id) ?? node);
    }
  });

  it.each(['c', 'cbad'])('leaves the focus in an element that becomes the first of %s', (after) => {
    // Index 2 is the item c. For the output c, the items before it have to go; for cbad, c has to
    // become the first. Taking a focused node out of the document loses the focus, so the other
    // items must move around it. The tabIndex is needed because a list item cannot take the focus
    // otherwise.
    patch(items('abcd'));
    const node = root.children[2] as HTMLElement;
    node.tabIndex = 0;
    node.focus();

    patch(items(after));
    expect(document.activeElement).toBe(node);
    expect([...root.children].map(({ id }) => id).join('')).toBe(after);
  });

  it('takes an element back from elsewhere in the document, also into a new subtree', () => {
    document.body.insertAdjacentHTML('beforeend', '<aside><input id="field"></aside>');
    const field = document.getElementById('field') as HTMLInputElement;
    field.value = 'typed';
    field.focus();

    // The pass is written out here instead of using patch, because getMovedFocus is asked before
    // reset.
    patcher.setRootNode(root);
    patcher.openStart('div', 'root').openEnd();
    patcher.openStart('section').openEnd();
    patcher.voidStart('input', 'field').voidEnd();
    patcher.close('section').close('div');
    expect(root.querySelector('section > input')).toBe(field);
    expect(document.querySelectorAll('#field')).toHaveLength(1);
    expect(field.value).toBe('typed');
    // The field has to move into a new section, so its focus cannot be kept in place. The patcher
    // names the element instead, and a caller can focus it again.
    expect(patcher.getMovedFocus()).toBe(field);
    patcher.reset();
  });

  it('does not take the root of a control for an element without id', () => {
    root.innerHTML = '<div id="control" data-kaw-ui="control"></div>';
    const control = root.firstChild;
    patch(() => {
      // The element without id is written where the root of the control stands. If it took that
      // node, the control would have none left to be recognised by. It has to be created anew, and
      // the control then moves into it.
      patcher.openStart('div').openEnd();
      patcher.openStart('div', 'control').attr('data-kaw-ui', 'control').openEnd();
      patcher.close('div').close('div');
    });
    expect(root.firstChild!.firstChild).toBe(control);
  });

  it('brings a new subtree into the document in one piece', async () => {
    const changes = await documentChanges(() =>
      patch(() => {
        patcher.openStart('ul', 'list').openEnd();
        item('a');
        item('b');
        patcher.close('ul');
      }),
    );
    // A single record means that the list was filled before it was attached. Filling it inside the
    // document would add a record for each item.
    expect(changes).toHaveLength(1);
    expect(root.innerHTML).toBe('<ul id="list"><li id="a">a</li><li id="b">b</li></ul>');
  });

  it('replaces the collected styles when the style attribute is written', () => {
    patch(() => {
      // The order matters: the colour is collected first and is lost once the whole attribute is
      // written. The attribute then appears exactly as given, without a semicolon added.
      patcher.openStart('i').style('color', 'red').attr('style', 'width: 1em').openEnd();
      patcher.close('i');
    });
    expect(root.innerHTML).toBe('<i style="width: 1em"></i>');
  });

  it('makes pictures in their own namespace and pages inside them in that of pages', () => {
    patch(() => {
      patcher.openStart('svg').openEnd();
      patcher.voidStart('rect').voidEnd();
      patcher.openStart('foreignObject').openEnd();
      patcher.openStart('div').openEnd().close('div');
      patcher.close('foreignObject').close('svg');
    });
    // The capital O of foreignObject survives only in an element created with a namespace; an HTML
    // document lowers the names it is given without one. The div inside must be an HTML element
    // again, or it would not behave as one.
    const [rect, foreignObject] = root.firstElementChild!.children;
    expect([rect.namespaceURI, rect.localName]).toEqual([SVG, 'rect']);
    expect(foreignObject.localName).toBe('foreignObject');
    expect(foreignObject.firstElementChild).toBeInstanceOf(HTMLDivElement);
  });

  it.each([
    ['at the beginning', () => {}, '<b id="x">new</b>tail'],
    ['after an element', () => item('a'), '<li id="a">a</li><b id="x">new</b>tail'],
    ['after a text', () => patcher.text('text'), 'text<b id="x">new</b>tail'],
  ])('inserts markup %s in place of the old element', (_case, writeBefore, expected) => {
    patch(() => {
      writeBefore();
      patcher.unsafeHtml('<b id="x">old</b>').text('tail');
    });
    // The second argument names the old element that the markup replaces. Without it in place, old
    // and new would both have the id x. The three cases leave the patcher at different spots
    // beforehand: at the start of the parent, behind an element and behind a text.
    patch(() => {
      writeBefore();
      patcher.unsafeHtml('<b id="x">new</b>', 'x').text('tail');
    });
    expect(root.innerHTML).toBe(expected);
  });

  it('leaves the page around its root alone, however wrong the calls are', () => {
    root.after(document.createElement('p'));
    patch(() => {
      // After the text no start is open, so the attribute, the style and openEnd have nothing to
      // refer to. Two closes follow, and patch adds its own. None of this may change the root's
      // attributes or climb out to the paragraph behind it.
      patcher.text('text').attr('title', 'late').style('top', '0').openEnd();
      patcher.close('div').close('div');
    });
    expect(document.body.innerHTML).toBe('<div id="root">text</div><p></p>');
  });

  it('parses markup inside a picture as part of the picture', () => {
    patch(() => {
      // Parsed as HTML, the slash at the end of the circle would be ignored and the path would end
      // up inside it. As part of a picture both close themselves and become siblings.
      patcher.openStart('svg').openEnd().unsafeHtml('<circle r="1"/><path d=""/>').close('svg');
    });
    expect([...root.firstElementChild!.children].map((node) => node.namespaceURI)).toEqual([
      SVG,
      SVG,
    ]);
  });

  it('lets a changed value reach a field in which somebody has typed, and no other', () => {
    const write = (value: string, checked: boolean) => () => {
      patcher.voidStart('input', 'field').attr('value', value).voidEnd();
      patcher.voidStart('input', 'box').attr('type', 'checkbox');
      if (checked) {
        patcher.attr('checked', 'checked');
      }
      patcher.voidEnd();
    };
    patch(write('a', true));
    const field = document.getElementById('field') as HTMLInputElement;
    const box = document.getElementById('box') as HTMLInputElement;
    // Once a field has been typed in, its value no longer follows the attribute; the same holds
    // for checked once it has been set. Changing attributes alone would therefore not show below.
    field.value = 'typed';
    box.checked = true;

    // The output repeats the value a, so there is no change to pass on and the typed text stays.
    patch(write('a', true));
    expect(field.value).toBe('typed');
    // The written value goes from a to b and replaces the typed text. The missing checked
    // attribute has to clear the box as well.
    patch(write('b', false));
    expect([field.value, box.checked]).toEqual(['b', false]);
  });
});
