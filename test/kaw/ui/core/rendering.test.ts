/*
 * Checks rendering against a real document: controls are made with create, put into the element
 * 'area' with show, changed through their setters, and compared with the page after nextRendering.
 * The shared list rendered names the controls whose renderers ran, in order; show leaves it empty,
 * so what it holds afterwards comes from the changes under test. The later groups drive
 * RenderManager directly, where render and flush act at once and a failure reaches the caller.
 * startPage runs before each test, so nodes and controls must not be carried from one test to
 * another.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { Control } from '../../../../src/kaw/ui/core/Control.ts';
import { HTML } from '../../../../src/kaw/ui/core/HTML.ts';
import { RenderManager } from '../../../../src/kaw/ui/core/RenderManager.ts';
import { UIArea } from '../../../../src/kaw/ui/core/UIArea.ts';
import { documentChanges } from '../../../support/documentChanges.ts';
import {
  Box,
  byId,
  create,
  Field,
  nextRendering,
  OldBox,
  PureBox,
  Raw,
  rendered,
  show,
  startPage,
} from '../../../support/testControls.ts';

/**
 * Looked up at each call instead of being kept, so that no test holds on to the area of an earlier
 * page.
 */
const getArea = () => UIArea.registry.get('area')!;

beforeEach(startPage);

describe('rendering again', () => {
  it('keeps nodes, focus and browser events when something around them changes', async () => {
    const field = create(Field, 'field', { value: 'a' });
    const box = create(Box, 'box', { text: 'old', content: [field] });
    const pressed = vi.fn();
    field.attachBrowserEvent('click', pressed);
    await show(box);

    const node = byId('field') as HTMLInputElement;
    node.focus();
    // Set on the node alone, so the control still holds 'a'. The field's renderer runs again along
    // with the box and must not write 'a' over what was typed.
    node.value = 'typed';
    box.setText('new');
    await nextRendering();
    expect(byId('box').textContent).toBe('new');
    expect(byId('field')).toBe(node);
    expect(document.activeElement).toBe(node);
    expect(node.value).toBe('typed');
    // One call proves two things: the handler is still bound after the second rendering, and that
    // rendering has not bound it a second time.
    node.click();
    expect(pressed).toHaveBeenCalledTimes(1);
  });

  it('renders a control once, however often it has changed, and nothing else', async () => {
    const [a, b] = [create(Box, 'a'), create(Box, 'b')];
    await show(a, b);
    // Ten changes before the next rendering end up in one run of the renderer, which sees only the
    // last value, 'text 9'. Box b is untouched and must not appear in the list.
    for (let i = 0; i < 10; i++) {
      a.setText(`text ${i}`);
    }
    await nextRendering();
    expect(rendered).toEqual(['a']);
    expect(byId('a').textContent).toBe('text 9');
  });

  it('gives long words places to break at, as a browser lays out all of a word for each line of it', async () => {
    // The word has 1200 characters. In the box, 'x ' comes before it, so the pieces are 2 + 500,
    // 500 and 200 characters; the two zeros between them are the empty break elements. The HTML
    // control has the bare word, cut into 500, 500 and 200, hence two breaks as well.
    const word = 'AV'.repeat(600);
    const [box, html] = [create(Box, 'box'), create(HTML, 'html', { content: `<i>${word}</i>` })];
    await show(box, html);
    box.setText(`x ${word}`);
    await nextRendering();
    const parts = () => [...byId('box').childNodes].map(({ textContent }) => textContent?.length);
    expect(parts()).toEqual([502, 0, 500, 0, 200]);
    expect(byId('box').textContent).toBe(`x ${word}`);
    expect(byId('html').querySelectorAll('i > .kawUiWordBreak')).toHaveLength(2);

    // Also long, 2000 characters, but no single word is, so it has to stay one text node without
    // breaks.
    box.setText('x '.repeat(1000));
    await nextRendering();
    expect(parts()).toEqual([2000]);
  });

  it('changes nothing in the document when nothing has changed', async () => {
    const box = create(Box, 'box', {
      content: [create(Field, 'field'), create(PureBox, 'pure', { text: 'x' })],
    }).addStyleClass('mine');
    // The hidden box is there so that its placeholder, too, is covered by the check that nothing
    // in the document is touched.
    await show(box, create(Box, 'hidden', { visible: false }));

    const changes = await documentChanges(() => {
      box.invalidate();
      return nextRendering();
    });
    getArea().invalidate();
    changes.push(...(await documentChanges(nextRendering)));
    // The first two entries come from invalidating the box, which skips the unchanged 'pure'. The
    // last three come from invalidating the area, which runs 'pure' as well. The renderers do run,
    // then, and it is the patching that finds no difference to write.
    expect(rendered).toEqual(['box', 'field', 'box', 'field', 'pure']);
    expect(changes).toEqual([]);
  });

  it('is for nothing that a control only owns', async () => {
    const box = create(Box, 'box');
    await show(box);
    // Inserting at 0 puts 'menu' ahead of 'dialog'. Once 'menu' is removed, 'dialog' is the first
    // dependent, and destroying it must take it out of the list. None of these steps may cause a
    // rendering.
    box.addDependent(create(Box, 'dialog')).insertDependent(create(Box, 'menu'), 0);
    box.removeDependent('menu').destroy();
    box.getDependents()[0].destroy();
    await nextRendering();
    expect([box.getDependents(), rendered]).toEqual([[], []]);
  });

  it('skips an unchanged control whose output depends on nothing else', async () => {
    const inner = create(PureBox, 'inner');
    const outer = create(Box, 'outer', {
      content: [create(PureBox, 'pure', { content: [inner] })],
    });
    await show(outer);

    outer.invalidate();
    await nextRendering();
    // Skipping 'pure' leaves out its whole subtree, so 'inner' is not listed either. The splice
    // returns the entries and empties the list for the next step.
    expect(rendered.splice(0)).toEqual(['outer']);

    // A change inside a skipped control is not lost.
    outer.invalidate();
    inner.setText('new');
    await nextRendering();
    // 'pure' itself has not changed and is still skipped, yet 'inner' below it is rendered for its
    // own change.
    expect(rendered.splice(0)).toEqual(['outer', 'inner']);
    expect(byId('inner').textContent).toBe('new');

    // A plain Box always has to be rendered with its parent, so from now on neither 'inner' nor
    // 'pure' around it can be skipped. The rendering caused by adding it is dropped from the list;
    // only the next one, started from 'outer' alone, is compared.
    inner.addContent(create(Box, 'dependent'));
    await nextRendering();
    rendered.length = 0;
    outer.invalidate();
    await nextRendering();
    expect(rendered).toEqual(['outer', 'pure', 'inner', 'dependent']);
  });

  it('does not skip a control in whose rendering a delegate takes part', async () => {
    const pure = create(PureBox, 'pure');
    const outer = create(Box, 'outer', { content: [pure] });
    await show(outer);
    const onAfterRendering = vi.fn();

    // This delegate says that it does not mind skipping and has no rendering hook, so 'pure' is
    // still left out. The second delegate below has onAfterRendering and no such flag: skipping
    // would keep its hook from being called, so the control must be rendered.
    pure.addEventDelegate({ canSkipRendering: true, onclick() {} });
    outer.invalidate();
    await nextRendering();
    expect(rendered.splice(0)).toEqual(['outer']);

    pure.addEventDelegate({ onAfterRendering });
    outer.invalidate();
    await nextRendering();
    expect(rendered).toEqual(['outer', 'pure']);
    expect(onAfterRendering).toHaveBeenCalledTimes(1);
  });

  it('writes old renderers as markup among controls that are patched', async () => {
    const old = create(OldBox, 'old', { text: '<old>', content: [create(Field, 'inner')] });
    const box = create(Box, 'box', { content: [create(Field, 'a'), old, create(Field, 'b')] });
    await show(box);
    const ids = () => [...byId('box').querySelectorAll('[id]')].map(({ id }) => id);
    expect(ids()).toEqual(['a', 'old', 'inner', 'b']);
    expect(byId('old').getAttribute('style')).toBe('width: 0;');
    expect(byId('old').textContent).toBe('<old>');

    // The nodes are remembered before both the old control and its parent change. Markup is parsed
    // into new elements, so the node of 'old' is replaced, while the fields on either side are
    // patched and must stay the same nodes in the same order.
    const [a, oldNode, b] = ['a', 'old', 'b'].map(byId);
    old.setText('new');
    box.setText('text');
    await nextRendering();
    expect(ids()).toEqual(['a', 'old', 'inner', 'b']);
    expect(byId('old')).not.toBe(oldNode);
    expect([byId('a'), byId('b')]).toEqual([a, b]);
  });

  it('moves a control with an old renderer out of a parent that is rendered later', async () => {
    const old = create(OldBox, 'old', { content: [create(Field, 'inner')] });
    const [from, to] = [create(Box, 'from', { content: [old] }), create(Box, 'to')];
    await show(from, to);
    const clicked = vi.fn();
    old.attachBrowserEvent('click', clicked);
    const seen: unknown[] = [];
    // Looks at the page at the moment the hook runs, not after the pass. The parent must already
    // be 'to', and a count of 2 means one 'old' and one 'inner', with no second copy left in
    // 'from'.
    old.onAfterRendering = () => {
      seen.push(old.getDomRef().parentNode.id, document.querySelectorAll('#old, #inner').length);
    };
    byId('inner').focus();

    // Invalidated ahead of the move so that 'to' has its turn before 'from'. At that point the
    // previous nodes of 'old' are still inside 'from' and must not remain beside the new ones with
    // the same ids.
    to.invalidate();
    to.addContent(old);
    await nextRendering();
    expect(seen).toEqual(['to', 2]);
    // The focused element has been written anew, so this compares with whatever node now has the
    // id: focus has to be set again on the new one. The click handler likewise has to be bound to
    // the new root.
    expect(document.activeElement).toBe(byId('inner'));
    byId('old').click();
    expect(clicked).toHaveBeenCalledTimes(1);
  });

  it('keeps the place of an invisible control', async () => {
    const box = create(Box, 'box', { text: 'x' }).addStyleClass('mine');
    await show(create(Box, 'before'), box, create(Box, 'after'));
    const order = () => [...byId('area').children].map(({ id }) => id);

    // An invisible control leaves a placeholder with an id derived from its own. It marks the
    // position between 'before' and 'after', so that the control can return to the same place when
    // it becomes visible.
    box.setVisible(false);
    await nextRendering();
    expect(order()).toEqual(['before', 'kaw-ui-invisible-box', 'after']);
    const placeholder = byId('kaw-ui-invisible-box');
    expect(placeholder.outerHTML).toBe(
      '<span id="kaw-ui-invisible-box" data-kaw-ui="kaw-ui-invisible-box" aria-hidden="true" ' +
        'class="kawUiHiddenPlaceholder"></span>',
    );
    // Distinct from false, which stands for a control that has written nothing at all and so has
    // no placeholder either.
    expect(box.bOutput).toBe('invisible');

    box.setVisible(true);
    await nextRendering();
    expect(order()).toEqual(['before', 'box', 'after']);
    expect(byId('box').className).toBe('box mine');
  });

  it('removes a control that writes nothing, and shows it again', async () => {
    // One control sits inside a box and the other directly in the area, because the two have
    // different parents to be removed from and put back into.
    const raw = create(Raw, 'raw', { text: 'x' });
    const top = create(Raw, 'top', { text: 'y' });
    const afterRendering = vi.fn();
    raw.addEventDelegate({ onAfterRendering: afterRendering });
    await show(create(Box, 'box', { content: [raw, create(Field, 'field')] }), top);
    // Drops the calls made while the controls were first shown, so that the check below sees only
    // the pass in which 'raw' writes nothing. With no element to work on, its hook must stay
    // silent.
    afterRendering.mockClear();

    raw.setText('');
    top.setText('');
    await nextRendering();
    expect([raw.bOutput, top.bOutput, byId('raw'), byId('top')]).toEqual([
      false,
      false,
      null,
      null,
    ]);
    expect(afterRendering).not.toHaveBeenCalled();

    raw.setText('x');
    top.setText('y');
    await nextRendering();
    expect(byId('area').textContent).toBe('xy');
    // Having had no element in between, 'raw' must still come back in front of the field, as the
    // order of the content demands, and not at the end.
    expect(byId('box').firstChild).toBe(byId('raw'));

    // Goes from a placeholder straight to no output. The area has to end up with the box alone, so
    // the placeholder must be removed as well.
    top.setVisible(false);
    await nextRendering();
    top.setVisible(true).setText('');
    await nextRendering();
    expect([...byId('area').children]).toEqual([byId('box')]);
  });

  it('keeps what hooks change after a rendering for the next one', async () => {
    const box = create(Box, 'box');
    let rounds = 0;
    // Changes its own control while the pass is ending. The first rendering sets 'round 1', the
    // second shows it and sets 'round 2', the third shows that and changes nothing more. The limit
    // of 3 is what ends the cycle.
    box.onAfterRendering = () => {
      rounds += 1;
      if (rounds < 3) {
        box.setText(`round ${rounds}`);
      }
    };
    await show(box);
    await nextRendering();
    await nextRendering();
    expect(rounds).toBe(3);
    expect(byId('box').textContent).toBe('round 2');
  });

  it('takes changes of a before-rendering hook into the same rendering', async () => {
    const box = create(Box, 'box');
    // The text is set before the renderer runs, so the output already has it. The change must not
    // leave the area waiting for another pass, which bNeedsRerendering would show.
    box.onBeforeRendering = () => box.setText('prepared');
    await show(box);
    expect(byId('box').textContent).toBe('prepared');
    expect(getArea().bNeedsRerendering).toBe(false);
  });

  it.each([Box, OldBox])('leaves out what its hooks destroy (%o)', async (BoxClass: any) => {
    const names = ['earlier', 'itself', 'later', 'last'];
    const controls = names.map((name) => create(Box, name, { text: name }));
    const [earlier, itself, later, last] = controls;
    // Runs while the box is being written and destroys one control that is already written, the
    // one in hand, and one still to come. Only 'last' may remain, and 'earlier' must not be
    // notified although it had been rendered before it was destroyed.
    itself.onBeforeRendering = () => {
      for (const control of [earlier, itself, later]) {
        control.destroy();
      }
    };
    const notified = vi.fn();
    last.onAfterRendering = notified;
    earlier.onAfterRendering = notified;
    const box = create(BoxClass, 'box', { content: controls });
    await show(box);
    expect([byId('box').textContent, byId('box').childElementCount]).toEqual(['last', 1]);
    expect(notified).toHaveBeenCalledOnce();
  });

  it('goes on with the other controls when one fails', async () => {
    const error = vi.spyOn(console, 'error').mockImplementation(() => {});
    const [broken, fine] = [create(Box, 'broken'), create(Box, 'fine')];
    await show(broken, fine);
    // Set only after the first rendering has succeeded, so the failure falls into the pass that
    // also has to render 'fine'. The error is expected on the console instead of ending the pass.
    broken.onBeforeRendering = () => {
      throw new Error('no');
    };
    broken.setText('x');
    fine.setText('y');
    await nextRendering();
    expect(byId('fine').textContent).toBe('y');
    expect(error).toHaveBeenCalled();
  });

  it('makes up for what is missing when that which failed has changed', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const broken = create(Field, 'broken');
    const box = create(Box, 'box', { content: [create(Box, 'first'), broken] });
    await show(box);
    // Fails as long as the field has no value. The content is 'first', 'broken', 'late', so the
    // failure in the middle keeps 'late' from being shown.
    broken.onBeforeRendering = () => {
      if (!broken.getValue()) {
        throw new Error('no');
      }
    };
    box.addContent(create(Box, 'late'));
    await nextRendering();
    expect(document.getElementById('late')).toBeNull();
    // Only the field is changed here, not the box. That 'late' appears nevertheless shows that the
    // parent whose rendering was cut short is completed along with it.
    broken.setValue('fine');
    await nextRendering();
    expect(byId('late')).not.toBeNull();
  });

  it('tells all controls that they are in the document when one fails', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const inner = create(Box, 'inner');
    const outer = create(Box, 'outer', { content: [inner] });
    outer.onAfterRendering = vi.fn();
    inner.onAfterRendering = () => {
      throw new Error('no');
    };
    const rm = new RenderManager();
    // Called directly, so the error reaches the caller. Children are told first, which means that
    // 'inner' fails before it is the turn of 'outer'; 'outer' must be told all the same, and its
    // phase flag must be cleared, or later calls would take it to be still in that phase.
    expect(() => rm.render(outer, byId('area'))).toThrow('no');
    expect(outer.onAfterRendering).toHaveBeenCalledTimes(1);
    expect(outer._kawui_bInAfterRenderingPhase).toBeUndefined();
  });
});

describe('RenderManager.render', () => {
  it('moves a control into another parent', async () => {
    const field = create(Field, 'field');
    const box = create(Box, 'box', { content: [field] });
    await show(box);
    document.body.insertAdjacentHTML('beforeend', '<div id="target"><p></p></div>');
    const old = byId('box');
    const input = byId('field') as HTMLInputElement;
    input.focus();

    // The target already has a paragraph, and the box is added behind it instead of replacing it.
    // The box gets a new node, so the old one has to leave the document, and focus has to pass to
    // the new input with the same id.
    new RenderManager().render(box, byId('target'));
    expect(byId('target').lastChild).toBe(byId('box'));
    expect(byId('box')).not.toBe(old);
    expect(old.isConnected).toBe(false);
    expect(document.querySelectorAll('#field')).toHaveLength(1);
    expect(document.activeElement).toBe(byId('field'));
  });

  it('takes in what the control changes before, though it was unchanged', async () => {
    const pure = create(PureBox, 'pure');
    await show(create(Box, 'outer', { content: [pure] }));
    // At the time of the call nothing has changed, so the control could be skipped. The hook has
    // to run before that is decided, or its text would be lost.
    pure.onBeforeRendering = () => pure.setText('prepared');
    new RenderManager().render(pure, byId('outer'));
    expect(byId('pure').textContent).toBe('prepared');
  });

  it('is refused while it would break into a rendering', async () => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const [first, second] = [create(Box, 'first'), create(Box, 'second')];
    await show(first, second);
    // Asks for a rendering of another control from within a hook. The call is dropped and logged,
    // so 'second' never gets into the list.
    first.onAfterRendering = () => second.rerender();
    first.invalidate();
    await nextRendering();
    expect(rendered).toEqual(['first']);
    expect(error.mock.calls[0][0]).toBe(
      'Render must not be called within Before or After Rendering Phase. Call ignored.',
    );
  });

  it('tells the controls once all are in the document, children first', () => {
    const told: string[] = [];
    const watch = (id: string, settings?: object) => {
      const control = create(Box, id, settings);
      control.onBeforeRendering = () => told.push(`before ${id}`);
      // Also records whether 'outer' can be found in the document when the hook runs. It has to be
      // true even for 'inner', which is told first: the whole output is inserted before the first
      // hook is called.
      control.onAfterRendering = () => told.push(`after ${id} ${!!byId('outer')}`);
      return control;
    };
    new RenderManager().render(watch('outer', { content: [watch('inner')] }), byId('area'));
    expect(told).toEqual(['before outer', 'before inner', 'after inner true', 'after outer true']);
  });
});

describe('RenderManager.flush', () => {
  it.each([
    ['in place of the old content', undefined, 'new'],
    ['at the start', 0, 'new a b'],
    ['behind the first child', 1, 'a new b'],
    ['at the end, beyond the last child', 7, 'a b new'],
    ['at the end', true, 'a b new'],
  ])('puts everything written %s', (_case, position, expected) => {
    const target = byId('area');
    target.innerHTML = '<p id="a"></p><p id="b"></p>';
    const rm = new RenderManager();
    // The third argument of flush decides the place: without it the children 'a' and 'b' are
    // replaced, a number is an index among them, and one past their count, such as 7 with two
    // children, means the end, as does true.
    rm.renderControl(create(Box, 'new')).flush(target, false, position);
    expect([...target.children].map(({ id }) => id).join(' ')).toBe(expected);
  });

  it('writes several controls and loose elements in one go', () => {
    const rm = new RenderManager();
    rm.openStart('ul').openEnd();
    rm.renderControl(create(Box, 'one')).renderControl(create(Box, 'two'));
    rm.close('ul').flush(byId('area'));
    expect(byId('area').querySelectorAll('ul > div')).toHaveLength(2);

    // The same manager is used again after a flush, so nothing of the list may be left in its
    // buffer. As no position is given, the second flush also replaces the list in the area.
    rm.renderControl(create(Box, 'first')).openStart('hr', 'line').openEnd().close('hr');
    rm.renderControl(create(Box, 'last')).flush(byId('area'));
    expect([...byId('area').children].map(({ id }) => id)).toEqual(['first', 'line', 'last']);
  });

  it('leaves out what was written before a control failed', () => {
    const broken = create(Box, 'broken');
    broken.onBeforeRendering = () => {
      throw new Error('no');
    };
    const rm = new RenderManager();
    rm.openStart('ul').openEnd();
    expect(() => rm.renderControl(broken)).toThrow('no');
    // The opened list was never closed. It has to be thrown away with the failed control,
    // otherwise 'fine' would end up inside it.
    rm.renderControl(create(Box, 'fine')).flush(byId('area'));
    expect([...byId('area').children]).toEqual([byId('fine')]);
  });
});

describe('preserved content', () => {
  const preserve = 'data-kaw-ui-preserve';

  it('keeps marked content when its surroundings are replaced', () => {
    const target = byId('area');
    // The value of the attribute names the owner of the marked element: 'view' for the outer one,
    // 'x' for the one nested in it.
    target.innerHTML = `<p>old</p><p><b id="kept" ${preserve}="view"><i id="inner" ${preserve}="x"></i></b></p>`;
    const [kept, inner] = [byId('kept'), byId('inner')];

    new RenderManager().renderControl(create(Box, 'new')).flush(target);
    expect(target.textContent).toBe('');
    expect(RenderManager.isPreservedContent(kept)).toBe(true);
    expect(RenderManager.findPreservedContent('view')[0]).toBe(kept);
    // Its owner is another one, so it is kept on its own.
    expect(inner.parentElement).toBe(kept.parentElement);
    expect(document.querySelectorAll('#kaw-ui-preserve')).toHaveLength(1);
  });

  it('leaves what is rendered together with its owner where it is', async () => {
    const inner = create(Box, 'inner');
    const hidden = create(Box, 'hiddenLater');
    const box = create(Box, 'box', { content: [inner, hidden] });
    await show(box);
    byId('inner').innerHTML =
      `<b id="own" ${preserve}="inner"></b><b id="foreign" ${preserve}="x"></b>`;
    byId('hiddenLater').innerHTML = `<b id="lost" ${preserve}="hiddenLater"></b>`;
    // No rendering follows before the check, so the element of this control, with 'lost' in it, is
    // still in the document.
    hidden.setProperty('visible', false, true);

    RenderManager.preserveContent(byId('box'), true, false, box);
    const isKept = (id: string) => RenderManager.isPreservedContent(byId(id));
    // 'own' belongs to 'inner', which is rendered again with the box, so it may stay. 'foreign'
    // has an owner outside the box, and the owner of 'lost' is no longer visible; both would
    // vanish with the next output and are moved away.
    expect(['own', 'foreign', 'lost'].map(isKept)).toEqual([false, true, true]);
  });

  it('stays whole while its controls are written elsewhere', async () => {
    const inner = create(Box, 'inner');
    const view = create(Box, 'view', { content: [inner] });
    await show(create(Box, 'outer', { content: [view] }));
    const [viewNode, innerNode] = [byId('view'), byId('inner')];
    viewNode.setAttribute(preserve, 'view');
    RenderManager.preserveContent(byId('outer'));

    new RenderManager().render(create(Box, 'other', { content: [inner] }), byId('area'));
    // The control gets a new element in 'other' instead of its old one being pulled out of the
    // preserved view, which would leave a gap there.
    expect(innerNode.parentNode).toBe(viewNode);
    expect(byId('inner').parentNode).toBe(byId('other'));
  });

  it('keeps every element with an id on request', () => {
    byId('area').innerHTML = '<div><p id="a"><b id="inside"></b></p><p></p></div>';
    RenderManager.preserveContent(byId('area'), false, true);
    // An element without the mark gets its own id as the value. 'inside' has an id too but stays
    // within 'a', since it is kept together with it.
    expect(byId('a').getAttribute(preserve)).toBe('a');
    expect(RenderManager.isPreservedContent(byId('a'))).toBe(true);
    expect(byId('inside').parentElement).toBe(byId('a'));
  });
});

describe('a control that changes its root', () => {
  /** Its text is the name of its element. */
  const define = (name: string, apiVersion: number) =>
    Control.extend(name, {
      metadata: { properties: { text: 'string' } },
      renderer: {
        apiVersion,
        render(rm: RenderManager, control: any) {
          if (control.getText()) {
            rm.openStart(control.getText(), control).openEnd().close(control.getText());
          }
        },
      },
    });
  // The same renderer under both values of apiVersion, so that the tests can choose between them.
  const [Tag, OldTag] = [define('test.Tag', 2), define('test.OldTag', 1)];

  it.each([
    ['to another element', { text: 'div' }],
    ['to a placeholder', { visible: false }],
  ])('%s leaves no browser events on the old one', async (_way, change) => {
    const pressed = vi.fn();
    const tag = create(Tag, 'tag', { text: 'span' }).attachBrowserEvent('click', pressed);
    await show(tag);
    const old = byId('tag');

    tag.applySettings(change);
    await nextRendering();
    // The node is out of the document by now, but a handler still bound to it would be called by
    // this click.
    old.click();
    expect(pressed).not.toHaveBeenCalled();
  });

  it.each([true, false])('to nothing asks its parent, which takes over: %s', async (answer) => {
    const tag = create(OldTag, 'tag', { text: 'span' });
    const box = create(Box, 'box', { content: [tag] });
    // The answer tells whether the parent deals with the empty child itself. With true the old
    // element is left to the parent, so one child remains; with false it is removed and none does.
    box._onChildRerenderedEmpty = () => answer;
    await show(box);

    tag.setText('');
    await nextRendering();
    expect(byId('box').childElementCount).toBe(answer ? 1 : 0);
  });
});

it('skips the first control of a pass too, unless its hook changes it', async () => {
  const pure = create(PureBox, 'pure', { text: 'old' });
  await show(create(Box, 'box', { content: [pure] }));
  // Here 'pure' is where the pass starts, not a child met on the way. Unchanged, it is still not
  // rendered and its old node stays.
  new RenderManager().render(pure, byId('box'));
  expect([rendered, byId('box').textContent]).toEqual([[], 'old']);

  pure.onBeforeRendering = () => pure.setText('new');
  new RenderManager().render(pure, byId('box'));
  expect(byId('box').textContent).toBe('new');
});

it('gives a copy the browser events of its class once, and those from outside too', async () => {
  const calls: string[] = [];
  const Clicky = Box.extend('test.Clicky', {
    init(this: Control) {
      this.attachBrowserEvent('click', () => calls.push(this.getId()));
    },
  });
  const original = create(Clicky, 'one').attachBrowserEvent('click', () => calls.push('outside'));
  // The class binds its handler in init, which runs for the copy as well. Cloning must therefore
  // carry over only the handler added from outside; taking both would put a second entry, 'one',
  // into the list.
  await show(original.clone('copy'));
  byId('one-copy').click();
  expect(calls).toEqual(['one-copy', 'outside']);
});

it('appends nothing to the labels of a control for an absent id', () => {
  const box = create(Box, 'box', { ariaLabelledBy: 'label' });
  const rm = new RenderManager().openStart('p');
  // The id to append is null, so the attribute has to hold just 'label', with no trailing blank or
  // the word null.
  rm.accessibilityState(box, { labelledby: { value: null, append: true } })
    .openEnd()
    .close('p');
  rm.flush(byId('area'));
  expect(byId('area').innerHTML).toBe('<p aria-labelledby="label"></p>');
});
