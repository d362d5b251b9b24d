/*
 * Renders layouts, forms and an avatar group into a page and reads the outcome from styles, class
 * names and attributes. Sizes are faked, either by own properties on single elements or by spies
 * on the getters, so each expected value follows from numbers in the test. Rendering is deferred:
 * a test shows a control, changes it, and has to await a flush before the page tells anything new.
 * The form tests look mainly at the cell around a control, because the grid puts its spans and row
 * marks there.
 */
import { describe, expect, it, vi } from 'vitest';
import { AvatarGroup } from '../../../../src/kaw/f/AvatarGroup.ts';
import { AvatarGroupItem } from '../../../../src/kaw/f/AvatarGroupItem.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import { Label } from '../../../../src/kaw/m/Label.ts';
import { Text } from '../../../../src/kaw/m/Text.ts';
import { AlignedFlowLayout } from '../../../../src/kaw/ui/layout/AlignedFlowLayout.ts';
import { FixFlex } from '../../../../src/kaw/ui/layout/FixFlex.ts';
import { Form } from '../../../../src/kaw/ui/layout/form/Form.ts';
import { FormContainer } from '../../../../src/kaw/ui/layout/form/FormContainer.ts';
import { FormElement } from '../../../../src/kaw/ui/layout/form/FormElement.ts';
import { ResponsiveGridLayout } from '../../../../src/kaw/ui/layout/form/ResponsiveGridLayout.ts';
import { SimpleForm } from '../../../../src/kaw/ui/layout/form/SimpleForm.ts';
import { Grid } from '../../../../src/kaw/ui/layout/Grid.ts';
import { press } from '../../../support/gestures.ts';
import { flush, own, show } from '../../m/popups/page.ts';

/**
 * Calls make once for each entry, so that no control is shared between two places.
 */
const many = <Made>(length: number, make: () => Made) => Array.from({ length }, make);
/**
 * The grids mark the element around a control and not the control itself. This throws for a
 * control that is not rendered.
 */
const cellOf = (element: { getDomRef(): Element | null }) => element.getDomRef()!.parentElement!;

/**
 * The names lack their prefix: { Width: 400 } defines offsetWidth. The own property hides the
 * getter of the prototype, and being configurable it can be defined again.
 */
function place(element: Element, offsets: Record<string, number>): void {
  for (const [name, value] of Object.entries(offsets)) {
    Object.defineProperty(element, `offset${name}`, { value, configurable: true });
  }
}

describe('an aligned flow layout', () => {
  // The last item is 200 pixels wide in a root of 400. An end item of 50 makes 250 and fits, so
  // the spacer reserves its width without height. One of 250 makes 450, so the spacer takes its
  // height of 20 too and becomes a block. With a root width of 0 no style is set.
  it.each([
    ['sizes are unknown', 0, 0, ['', '', '']],
    ['the end item fits behind the last item', 400, 50, ['50px', '0px', '']],
    ['it does not fit', 400, 250, ['250px', '20px', 'block']],
  ])(
    'sizes its last spacer where %s, also while it is busy',
    async (_, Width, endWidth, expected) => {
      const layout = await show(
        new AlignedFlowLayout({ content: many(3, () => new Text()), endContent: new Text() }),
      );
      // Being busy adds an element behind the spacers, so the last spacer is no longer the last
      // child. The check before the reflow proves that this situation has really come about.
      layout.setBusyIndicatorDelay(0).setBusy(true);
      await flush();
      const root = layout.getDomRef()!;
      const spacer = [...root.querySelectorAll<HTMLElement>('.kawUiAFLayoutSpacer')].at(-1)!;
      expect(spacer).not.toBe(root.lastElementChild);
      place(root, { Width });
      place(root.firstElementChild!, { Height: 30 });
      // A top of 30 below a first item that is 30 high puts the last item in a later row.
      place(layout.getLastItemDomRef()!, { Top: 30, Width: 200 });
      place(layout.getDomRef('endItem')!, { Top: 40, Width: endWidth, Height: 20 });
      layout.reflow();
      const { width, height, display } = spacer.style;
      expect([width, height, display]).toEqual(expected);
    },
  );

  // With 16 pixels to a rem, 15rem are 240 pixels. A width of 1280 holds five of these, yet five
  // items need only 4 spacers; 400 pixels hold one. A single item still gets 1 spacer, and only an
  // empty layout gets none.
  it.each([
    [5, 1280, 4],
    [3, 400, 1],
    [1, 1280, 1],
    [0, 1280, 0],
  ])('of %d items on %d pixels has %d spacers', (count, width, spacers) => {
    vi.spyOn(document.documentElement, 'clientWidth', 'get').mockReturnValue(width);
    // With a screen width of 0, the mocked width of the document is the one that counts.
    vi.spyOn(window.screen, 'width', 'get').mockReturnValue(0);
    const layout = own(
      new AlignedFlowLayout({ minItemWidth: '15rem', content: many(count, () => new Text()) }),
    );
    expect(layout.computeNumberOfSpacers()).toBe(spacers);
  });
});

it('gives an item of an aligned flow layout its cell only while it is visible', async () => {
  const [first, second] = many(2, () => new Text());
  const layout = await show(new AlignedFlowLayout({ content: [first, second] }));
  // Looks the cells up on each call, because a rendering may replace them.
  const countCells = () => layout.getDomRef()!.querySelectorAll('.kawUiAFLayoutItem').length;

  second.setVisible(false);
  await flush();
  expect(countCells()).toBe(1);
  second.setVisible(true);
  await flush();
  expect(countCells()).toBe(2);
});

describe('a form', () => {
  it('breaks its rows of containers, and gives all grids the size of the whole', async () => {
    const formContainers = many(5, () => new FormContainer());
    await show(new Form({ formContainers, layout: new ResponsiveGridLayout() }));
    // Keeps the marks for size L. The lazy part after "Last" can swallow an X, so that LastContXL
    // matches as well and has to be filtered out; BreakXL never matches.
    const marksOf = (index: number) =>
      cellOf(formContainers[index])
        .className.match(/(Break|Last\w+?|FirstRow)L\b/g)
        ?.filter((mark) => !mark.endsWith('XL'));
    // At size L the five containers form a row of four and a row of one. Index 0 opens the first
    // row, 3 ends it, and 4 opens the last.
    expect([0, 3, 4].map(marksOf)).toEqual([
      ['BreakL', 'FirstRowL'],
      ['LastContL'],
      ['BreakL', 'LastRowL'],
    ]);

    vi.spyOn(Element.prototype, 'clientWidth', 'get').mockReturnValue(601);
    // Four containers remain visible, so the five grids counted below are theirs and the one
    // around them. All take the size class from the width of the whole.
    formContainers[0].setVisible(false);
    await flush();
    expect(document.querySelectorAll('.kawUiRespGridMedia-Std-Tablet')).toHaveLength(5);
  });

  it('labels the fields of a row, gives a label back as it was, and collapses a container', async () => {
    const [label, field] = [
      own(new Label()),
      new Input({ ariaLabelledBy: 'opener', required: true }),
    ];
    // Only the second field is required, which is enough to mark the label.
    const element = new FormElement('row', { label, fields: [new Input(), field] });
    const container = new FormContainer('box', { expandable: true, formElements: element });
    await show(new Form({ formContainers: container, layout: new ResponsiveGridLayout() }));
    expect(label.isRequired()).toBe(true);
    // A text replaces the label control. The old label must lose the mark it had only through the
    // field, and the field must now name the new label, whose id comes from the row, ahead of its
    // own "opener".
    element.setLabel('Name');
    await flush();
    expect([label.isRequired(), field.getFocusDomRef()!.getAttribute('aria-labelledby')]).toEqual([
      false,
      'row-label opener',
    ]);
    press('box--Exp');
    await flush();
    // Collapsing takes the content out of the page instead of just hiding it.
    expect(field.getDomRef()).toBeNull();
  });

  it('wraps the label of a row, and marks it as required only while a field can be changed', async () => {
    const label = new Label({ text: 'Name', required: true });
    const field = new Input();
    // Reads the state from the class names, since the label's own "required" stays true throughout
    // and would not show the difference.
    const look = () => label.getDomRef()!.className.match(/Wrapped|Required/g);
    const formContainers = new FormContainer({
      formElements: new FormElement({ label, fields: field }),
    });
    await show(new Form({ formContainers, layout: new ResponsiveGridLayout() }));
    expect(look()).toEqual(['Wrapped', 'Required']);
    // A field that cannot be changed needs no mark, even though the label itself asks for one.
    field.setEditable(false);
    await flush();
    expect(look()).toEqual(['Wrapped']);
  });

  it('makes rows of a plain list, whose fields share what the label leaves', async () => {
    const [label, first, second] = [new Label({ text: 'a' }), new Text(), new Text()];
    // Of 12 columns the label takes 5. The remaining 7 do not divide evenly between two fields, so
    // the first gets 4 and the second 3.
    const form = new SimpleForm({ labelSpanL: 5, content: [label, first, second] });
    // The form sits in a grid inside another layout, and its own cell must still get the default
    // span of 12.
    await show(
      new FixFlex({ flexContent: new Grid({ content: form, defaultSpan: 'L12 M12 S12' }) }),
    );
    const spans = [form, label, first, second].map(
      (each) => /SpanL(\d+)/.exec(cellOf(each).className)?.[1],
    );
    expect(spans).toEqual(['12', '5', '4', '3']);
  });

  it('keeps the size of its cell when the grid around it is rendered again', async () => {
    const form = new SimpleForm({ content: [new Label(), new Input()] });
    const grid = await show(new Grid({ content: form, defaultSpan: 'L6' }));
    // A function and not an arrow, because "this" has to be the element whose width is read.
    // Before the grid has its size class everything is 1500 wide; afterwards the grid stays at
    // 1500 and all else is 750, which makes the form a tablet.
    vi.spyOn(Element.prototype, 'clientWidth', 'get').mockImplementation(function (this: Element) {
      // cells are as wide as the grid until that has its size
      const isCell = grid.getDomRef()!.className.includes('Media') && this !== grid.getDomRef();
      return isCell ? 750 : 1500;
    });
    // The second round checks that the size also survives a rendering that starts from a settled
    // grid.
    for (let round = 0; round < 2; round++) {
      grid.invalidate();
      await flush();
    }
    expect(form.getDomRef()!.querySelector('.kawUiRespGridMedia-Std-Tablet')).not.toBeNull();
  });

  it('names each field of a row by its label, such as an amount and its currency', async () => {
    const [amount, currency] = [new Input(), new Input()];
    // The text given to the label is its id, which is what both fields have to refer to.
    await show(new SimpleForm({ content: [new Label('price'), amount, currency] }));
    const names = [amount, currency].map((field) =>
      field.getFocusDomRef()!.getAttribute('aria-labelledby'),
    );
    expect(names).toEqual(['price', 'price']);
  });

  it('shows a field that has become visible, whenever the form was rendered meanwhile', async () => {
    const field = new Text({ visible: false });
    const form = await show(new SimpleForm({ content: [new Label(), field] }));
    const isShown: boolean[] = [];
    // Each step is flushed on its own, so the three rounds differ in when the form renders: not
    // while the field is hidden, in a separate step after hiding, or in the same step as hiding.
    for (const steps of [['show'], ['hide', 'render', 'show'], ['hide+render', 'show']]) {
      for (const step of steps) {
        if (step !== 'render') {
          // Both "hide" and "hide+render" end up as false here.
          field.setVisible(step === 'show');
        }
        if (step.includes('render')) {
          form.invalidate();
        }
        await flush();
      }
      isShown.push(!!field.getDomRef());
    }
    expect(isShown).toEqual([true, true, true]);
  });

  // The spans add up to 8, 7 and 5, which is 8 less one column for each gap between fields. What
  // does not divide evenly goes to the last field: 7 for two fields gives 3 and 4, and 5 for four
  // gives 1, 1, 1 and 2. The extra brackets make each list a single argument.
  it.each([[[8]], [[3, 4]], [[1, 1, 1, 2]]])('gives semantic fields the spans %j', (spans) => {
    const layout = own(new ResponsiveGridLayout());
    // Fields are counted from 1, hence the shift of the index.
    const spanOf = (index: number) =>
      own(layout.getLayoutDataForSemanticField(spans.length, index + 1)).getSpanL();
    expect([...spans.keys()].map(spanOf)).toEqual(spans);
  });
});

it('shows the avatars of a group that fit, and a button for the others', async () => {
  // The spy is kept so that resize() can change the width later on.
  const width = vi.spyOn(Element.prototype, 'clientWidth', 'get').mockReturnValue(0);
  const presses: unknown[] = [];
  const group = await show(
    new AvatarGroup({
      groupType: 'Individual',
      items: many(11, () => new AvatarGroupItem({ initials: 'A' })),
    }),
  );
  group.attachPress((event) =>
    presses.push([
      event.getParameter('overflowButtonPressed'),
      event.getParameter('avatarsDisplayed'),
    ]),
  );
  const resize = async (pixels: number) => {
    width.mockReturnValue(pixels);
    // Calls the handler directly, as changing a mocked width triggers no resize event.
    group._onResize();
    await flush();
    return [
      group.getDomRef()!.querySelectorAll('.kawFAvatarGroupItem').length,
      group.getDomRef('more')?.textContent,
    ];
  };

  // A width of 0 means that nothing can be measured yet, so all avatars are shown and there is no
  // button.
  expect(await resize(0)).toEqual([11, undefined]);
  // There are ten accent colours: the tenth avatar has the last one and the eleventh starts over.
  expect(
    group
      .getItems()
      .slice(9)
      .map((item) => item._avatar.getBackgroundColor()),
  ).toEqual(['Accent10', 'Accent1']);
  // Four of the eleven avatars remain, and the button counts the other 7.
  expect(await resize(250)).toEqual([4, '+7']);
  press(group.getId('more'));
  expect(await resize(900)).toEqual([11, undefined]);
  // The press that follows must not be reported, so the list still holds just the one from the
  // button, with its 4 displayed avatars.
  group.setProperty('_interactive', false);
  press(group.getItems()[0]);
  expect(presses).toEqual([[true, 4]]);
});
