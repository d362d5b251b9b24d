/*
 * Checks that a label and the control it names find each other, in the registry of labels and in
 * the rendered page. Three small controls cover the places a label can lead to: the control's own
 * element, the entry inside a composite, and a plain element within a frame. The tests link
 * controls by id, bring them onto the page with `show`, and compare what `labelsOf` answers with
 * the attributes in the document. The registry can be read at once after a change, while
 * attributes and classes need a flush first, because rendering is deferred.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { Label } from '../../../../src/kaw/m/Label.ts';
import { declareClass } from '../../../../src/kaw/ui/base/declareClass.ts';
import { Control } from '../../../../src/kaw/ui/core/Control.ts';
import LabelEnablement from '../../../../src/kaw/ui/core/LabelEnablement.ts';
import type { RendererInterface } from '../../../../src/kaw/ui/core/rendering/RendererInterface.ts';
import { platform } from '../../../support/platform.ts';
import { Box, byId, create, startPage } from '../../../support/testControls.ts';

/** A field that can be required and tells who labels it. */
class Entry extends Control {
  static {
    declareClass(this, 'test.Entry', {
      metadata: {
        library: 'test',
        interfaces: ['kaw.ui.core.ILabelable'],
        properties: {
          required: 'boolean',
          hasInput: { type: 'boolean', defaultValue: true },
        },
        associations: { ariaLabelledBy: { multiple: true, singularName: 'ariaLabelledBy' } },
      },
      renderer: {
        apiVersion: 2,
        render(rm: RendererInterface, entry: any) {
          rm.voidStart('input', entry).accessibilityState(entry).voidEnd();
        },
      },
    });
  }

  /**
   * The answer follows a property, so one class serves both cases: by default the label gets a
   * "for", and with `hasInput: false` it gets none, although the renderer draws an input either
   * way.
   */
  hasLabelableHTMLElement(): boolean {
    return (this as any).getHasInput();
  }
}

/** Holds an entry, which takes the label in its place. */
class Composite extends Box {
  static {
    declareClass(this, 'test.Composite', { metadata: { library: 'test' } });
  }

  /**
   * The id of the inner entry is built from the composite's own, so 'c' holds 'c-entry'.
   * `getIdForLabel` has to build the same string, or the label would point to an id that nobody
   * has.
   */
  override init(): void {
    (this as any).addContent(new Entry(`${this.getId()}-entry`));
  }

  override getIdForLabel(): string {
    return `${this.getId()}-entry`;
  }
}

/** Has the element for the label inside its own. */
class Framed extends Box {
  static {
    declareClass(this, 'test.Framed', {
      metadata: { library: 'test' },
      renderer: {
        apiVersion: 2,
        render(rm: RendererInterface, framed: Framed) {
          rm.openStart('div', framed).openEnd();
          // This input is no control, just an element with an id: for 'f' it is 'f-input'.
          // Renderer and label both take the id from `getIdForLabel`, which keeps them in step.
          rm.voidStart('input', framed.getIdForLabel()).voidEnd().close('div');
        },
      },
    });
  }

  override getIdForLabel(): string {
    return `${this.getId()}-input`;
  }
}

/**
 * An object with nothing but `getId` is enough for the lookup, so labels can also be asked for by
 * the id of a control that has not been created or is already destroyed.
 */
const labelsOf = (id: string) => LabelEnablement.getReferencingLabels({ getId: () => id });
const forOf = (id: string) => byId(id).getAttribute('for');

/**
 * Places the controls first and flushes once afterwards, so they are rendered together and the
 * document can be read as soon as the promise resolves.
 */
async function show(...controls: Control[]): Promise<void> {
  for (const control of controls) {
    control.placeAt('area');
  }
  await platform.flush();
}

beforeEach(startPage);

describe('the labels of a control', () => {
  it('are those that name it, in the order of linking, and the document follows', async () => {
    const [first, second] = [
      new Label('l1', { labelFor: 'a' }),
      new Label('l2').setAlternativeLabelFor('a'),
    ];
    await show(first, second, create(Entry, 'a'), create(Entry, 'b'));
    expect(labelsOf('a')).toEqual(['l1', 'l2']);
    expect([forOf('l2'), byId('a').getAttribute('aria-labelledby')]).toEqual(['a', 'l1 l2']);

    // With both links set, `labelFor` wins: 'l2' now counts for 'b' and has left the list of 'a',
    // even though its alternative still names 'a'.
    second.setLabelFor('b').setAlternativeLabelFor('a');
    await platform.flush();
    expect([labelsOf('a'), labelsOf('b')]).toEqual([['l1'], ['l2']]);
    expect([forOf('l2'), byId('a').getAttribute('aria-labelledby')]).toEqual(['b', 'l1']);

    first.destroy();
    second.setLabelFor(null).setAlternativeLabelFor(null);
    await platform.flush();
    expect([labelsOf('a'), labelsOf('b'), forOf('l2')]).toEqual([[], [], null]);
    // With its last label gone, the attribute has to disappear altogether, not stay behind empty.
    expect(byId('a').hasAttribute('aria-labelledby')).toBe(false);
  });

  it('reach the inner control of a composite, as soon as it is rendered', async () => {
    const label = new Label('l', { labelFor: 'c' });
    const composite = create(Composite, 'c');
    // This label is never placed on the page, yet it counts for 'c-entry': the registry does not
    // wait for a label to be rendered.
    create(Label, 'inner', { labelFor: 'c-entry' });
    await show(label);
    expect([forOf('l'), labelsOf('c'), labelsOf('c-entry')]).toEqual([null, ['l'], ['inner']]);

    await show(composite);
    // Rendering the composite passes 'l' on to the inner entry, and it stays listed for 'c' as
    // well. It comes after 'inner', which had been linked to 'c-entry' before.
    expect([forOf('l'), labelsOf('c'), labelsOf('c-entry')]).toEqual([
      'c-entry',
      ['l'],
      ['inner', 'l'],
    ]);
    expect(byId('c-entry').getAttribute('aria-labelledby')).toBe('inner l');

    // Destroying the label has to clear both lists, the one of the composite and the one it was
    // passed on to. No flush is needed for that.
    label.destroy();
    expect([labelsOf('c'), labelsOf('c-entry')]).toEqual([[], ['inner']]);
  });

  it('lead to an element inside the control, once it is there', async () => {
    const framed = create(Framed, 'f');
    await show(new Label('l', { labelFor: framed }));
    expect(forOf('l')).toBeNull();
    await show(framed);
    expect([forOf('l'), labelsOf('f')]).toEqual(['f-input', ['l']]);
  });

  it('may be older than it, and stay when another one takes its place', async () => {
    const page = create(Box, 'page');
    // No control with the id 'a' exists yet. The link is kept by id and takes effect when such a
    // control is rendered.
    await show(new Label('l', { labelFor: 'a' }), page);
    expect(forOf('l')).toBeNull();

    page.addContent(create(Entry, 'a'));
    await platform.flush();
    expect([forOf('l'), byId('a').getAttribute('aria-labelledby')]).toEqual(['a', 'l']);

    // The second entry is a new object under the old id. That its required state still reaches the
    // label shows that the label listens to the newcomer and not to the destroyed one.
    page.destroyContent();
    page.addContent(create(Entry, 'a'));
    await platform.flush();
    page.getContent()[0].setRequired(true);
    await platform.flush();
    expect(byId('l').classList.contains('kawMLabelRequired')).toBe(true);
  });

  it('let go of controls that were never rendered', () => {
    const composite = create(Composite, 'c');
    const label = new Label({ labelFor: composite });
    label.destroy();
    // The composite was never rendered, so the label was still waiting for it. Once the label is
    // destroyed, no observer may remain on the composite.
    expect([composite._observer, labelsOf('c')]).toEqual([undefined, []]);
  });

  it('have no "for" where the control has no element for them', async () => {
    await show(new Label('l', { labelFor: 'a' }), create(Entry, 'a', { hasInput: false }));
    expect([forOf('l'), labelsOf('a')]).toEqual([null, ['l']]);
  });
});

describe('a required entry', () => {
  it('shows at the control for its label, and at the label for its control', async () => {
    const label = new Label('l', { labelFor: 'a' });
    const entry = create(Entry, 'a');
    // Flushes first, then reads three places that have to agree: the label's class, the entry's
    // ARIA attribute and the computed answer.
    const isMarked = async () => {
      await platform.flush();
      return [
        byId('l').classList.contains('kawMLabelRequired'),
        byId('a').hasAttribute('aria-required'),
        LabelEnablement.isRequired(entry),
      ];
    };
    await show(label, entry);
    expect(await isMarked()).toEqual([false, false, false]);

    entry.setRequired(true);
    expect(await isMarked()).toEqual([true, true, true]);

    // Now the requirement comes from the other side: the entry gives it up and the label takes it
    // over. Invalidating the entry has its `aria-required` written anew from the label's state.
    entry.setRequired(false);
    label.setRequired(true);
    entry.invalidate();
    expect(await isMarked()).toEqual([true, true, true]);

    label.destroy();
    expect(LabelEnablement.isRequired(entry)).toBe(false);
  });
});

it('collects the texts of a control, each once', async () => {
  // 'l' is reached in two ways, by this association and by its own `labelFor`, yet 'Name' appears
  // once. 'box' contributes the text of the label inside it, and 'gone' belongs to no control and
  // adds nothing. The field help comes first.
  const entry = create(Entry, 'a', { ariaLabelledBy: ['l', 'box', 'gone'] });
  entry.getFieldHelpInfo = () => ({ label: 'Help' });
  const box = create(Box, 'box', { content: new Label({ text: 'inside' }) });
  await show(new Label('l', { text: 'Name', labelFor: entry }), box, entry);
  expect(LabelEnablement._getLabelTexts(entry)).toEqual(['Help', 'Name', 'inside']);
  expect(labelsOf('a')).toEqual(['l']);
});

/**
 * Gives the prototype of a bare control class, because `enrich` works on prototypes and needs no
 * instance.
 */
const declare = (name: string, metadata: object): object =>
  (Control as any).extend(name, { metadata }).prototype;
const interfaces = ['kaw.ui.core.Label'];

// Each row fails at a different point: no prototype at all, the interface missing, the association
// missing, and an association to many instead of one.
it.each([
  [null, 'kaw.ui.core.LabelEnablement cannot enrich null'],
  [
    declare('test.NoLabel', { associations: { labelFor: {} } }),
    'kaw.ui.core.LabelEnablement only supports Controls with interface kaw.ui.core.Label',
  ],
  [
    declare('test.NoTarget', { interfaces }),
    "kaw.ui.core.LabelEnablement only supports Controls with a to-1 association 'labelFor'",
  ],
  [
    declare('test.ManyTargets', { interfaces, associations: { labelFor: { multiple: true } } }),
    "kaw.ui.core.LabelEnablement only supports Controls with a to-1 association 'labelFor'",
  ],
])('refuses what is no label (%#)', (label, message) => {
  expect(() => LabelEnablement.enrich(label)).toThrow(message);
});
