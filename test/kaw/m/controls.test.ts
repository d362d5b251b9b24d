/*
 * Renders display and layout controls into a test page and compares the resulting DOM with exact
 * class strings, styles, attributes and text. `startPage` runs before each test, and `render`
 * writes a control into the element 'area' and returns its root. Some tests render the same
 * control a second time, so they cover the update of existing DOM as well as its first creation.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { FlexBox } from '../../../src/kaw/m/FlexBox.ts';
import { FlexItemData } from '../../../src/kaw/m/FlexItemData.ts';
import { Label } from '../../../src/kaw/m/Label.ts';
import { Text } from '../../../src/kaw/m/Text.ts';
import { VBox } from '../../../src/kaw/m/VBox.ts';
import { RenderManager } from '../../../src/kaw/ui/core/RenderManager.ts';
import { documentChanges } from '../../support/documentChanges.ts';
import { byId, create, Field, startPage } from '../../support/testControls.ts';

/** The root element of a control, after it was rendered. */
function render(control: any): HTMLElement {
  // The root is read after rendering because the element it returns is what this call creates or
  // updates.
  new RenderManager().render(control, byId('area'));
  return control.getDomRef();
}

beforeEach(startPage);

describe('Text', () => {
  // `toBe` compares the whole string, so an added, lost or moved class fails. 'word' has no space
  // and gains kawMTextBreakWord, while 'two words' does not; the row with a width of its own has
  // no kawMTextMaxWidth.
  it.each([
    [{ text: 'two words' }, 'kawMText kawUiSelectable kawMTextMaxWidth'],
    [{ text: 'word' }, 'kawMText kawUiSelectable kawMTextBreakWord kawMTextMaxWidth'],
    [
      { text: 'word', wrappingType: 'Hyphenated' },
      'kawMText kawUiSelectable kawMTextMaxWidth kawUiHyphenation',
    ],
    [{ text: 'word', maxLines: 1 }, 'kawMText kawUiSelectable kawMTextNoWrap kawMTextMaxWidth'],
    [{ text: 'a b', maxLines: 3, width: '3em' }, 'kawMText kawUiSelectable kawMTextMaxLineWrapper'],
    [
      { maxLines: 1, renderWhitespace: true },
      'kawMText kawUiSelectable kawMTextNoWrap kawMTextMaxWidth kawMTextRenderWhitespaceWrap',
    ],
    [
      { wrapping: false, renderWhitespace: true },
      'kawMText kawUiSelectable kawMTextNoWrap kawMTextMaxWidth kawMTextRenderWhitespace',
    ],
  ])('%j has the classes "%s"', (settings, expected) => {
    expect(render(new Text(settings as any)).className).toBe(expected);
  });

  it('writes its text, never as markup, in the direction that it has', () => {
    const text = new Text('t', { text: '<b>\r\n', textDirection: 'RTL', tooltip: 'tip' });
    const node = render(text);
    expect([node.textContent, node.getAttribute('dir'), node.title]).toEqual([
      '<b>\n',
      'rtl',
      'tip',
    ]);
    // The second rendering reuses the control 't'. With two lines allowed, the text moves into an
    // inner span whose id is derived from the control's, and 'Inherit' becomes dir="auto".
    text.setMaxLines(2).setTextDirection('Inherit').setText('two lines');
    expect(render(text).innerHTML).toBe(
      '<span id="t-inner" class="kawMTextMaxLine kawMTextLineClamp" style="-webkit-line-clamp: 2;">' +
        'two lines</span>',
    );
    expect(byId('t').getAttribute('dir')).toBe('auto');
  });

  it('shows that it is empty where asked to', () => {
    const node = render(new Text({ emptyIndicatorMode: 'Auto' }));
    expect(node.firstElementChild!.className).toBe('kawMEmptyIndicator kawMEmptyIndicatorAuto');
    // textContent joins the sign and the words for it without a gap, whether or not both are
    // visible.
    expect(node.textContent).toBe('–Empty value');
    expect(render(new Text()).textContent).toBe('');
  });
});

describe('Label', () => {
  it('points to the control that it names', () => {
    const field = create(Field, 'field');
    const node = render(new Label('l', { text: 'Name', labelFor: field, showColon: true }));
    expect([node.localName, node.getAttribute('for'), node.textContent]).toEqual([
      'label',
      'field',
      'Name:',
    ]);
  });
});

describe('FlexBox and VBox', () => {
  it('say how they lay out their items', () => {
    const box = render(
      new FlexBox({ direction: 'ColumnReverse', fitContainer: true, gap: '1rem', width: '50%' }),
    );
    expect(box.className).toBe(
      'kawMFlexBoxFit kawMFlexBox kawMVBox kawMFlexBoxReverse kawMFlexBoxJustifyStart ' +
        'kawMFlexBoxAlignItemsStretch kawMFlexBoxWrapNoWrap kawMFlexBoxAlignContentStretch ' +
        'kawMFlexBoxBGTransparent',
    );
    // The string is compared as written, so width has to come before gap.
    expect(box.getAttribute('style')).toBe('width: 50%; gap: 1rem;');
    expect(new VBox().getDirection()).toBe('Column');
  });

  it.each(['Div', 'List', 'Bare'])('change nothing when written again: %s', async (renderType) => {
    // a bare item gets such styles after each rendering
    const layoutData = renderType === 'Bare' ? null : new FlexItemData({ order: 1 });
    const box = new VBox({
      renderType,
      items: [
        new Label({ text: 'Label', showColon: true, tooltip: 'tip', width: '4em' }),
        new Text({ text: 'Text', maxLines: 2, layoutData }),
        new VBox({ items: [new Text({ visible: false }), new Text()] }),
      ],
    } as any);
    // The first rendering only builds the DOM. The second is the one measured, and an empty list
    // means that it touched nothing.
    render(box);
    expect(await documentChanges(() => render(box))).toEqual([]);
  });

  it('write their items as the render type says', () => {
    // A function, so that each render type gets new items instead of those that belong to an
    // earlier box.
    const items = () => [
      new Text({ text: 'a b', layoutData: new FlexItemData({ growFactor: 2, alignSelf: 'End' }) }),
      new VBox({ fitContainer: true }).addStyleClass('kawMFlexItem'),
    ];
    // Gives 'tag>first child tag'. A missing child leaves the second half empty: 'div>' for the
    // nested box under 'Div' means that it stands there itself, without a wrapper.
    const tags = (renderType: string) =>
      [...render(new VBox({ renderType, items: items() } as any)).children].map((node) =>
        [node.localName, node.firstElementChild?.localName].join('>'),
      );
    expect(tags('List')).toEqual(['li>span', 'li>div']);
    expect(tags('Bare')).toEqual(['span>', 'div>']);
    expect(tags('Div')).toEqual(['div>span', 'div>']);

    // Relies on 'Div' having been rendered last, as its box is then the last child of the area.
    const [wrapper, inner] = byId('area').lastElementChild!.children;
    expect(wrapper.getAttribute('style')).toBe('align-self: flex-end; flex-grow: 2;');
    // The single match shows two things: the class added by hand is not doubled, and fitContainer
    // leaves no Fit class on a nested box.
    expect(inner.className.match(/kawMFlexItem|Fit/g)).toEqual(['kawMFlexItem']);
  });
});
