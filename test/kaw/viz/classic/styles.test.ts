/*
 * Follows styles from CSS text to the parts of a chart and back. A sheet parses text into rules
 * and puts them into the document, and a tree of managers, one for each module, matches those
 * rules against the module's own defaults. Managers can also write their styles as text, or turn a
 * style into a property change. The last test covers the context that ties a manager to the
 * lifetime of its module.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { ModuleManifest } from '../../../../src/kaw/viz/classic/manifests/types.ts';
import Manager from '../../../../src/kaw/viz/classic/style/Manager.ts';
import Sheet from '../../../../src/kaw/viz/classic/style/Sheet.ts';
import createContext from '../../../../src/kaw/viz/classic/util/fn/createContext.ts';

/**
 * The first selector names two classes for one and the same part, so either name has to find the
 * same style.
 */
const title: ModuleManifest = {
  id: 'title',
  css: {
    '.viz-title-label.v-title': { value: { fill: 'black', 'font-size': '16px' } },
    '.v-frame .v-corner': { value: { stroke: 'red' } },
  },
};

const styleElements = () => document.head.querySelectorAll('style').length;

afterEach(() => {
  for (const element of document.head.querySelectorAll('style')) {
    element.remove();
  }
});

describe('a sheet', () => {
  it('reads the rules without the scope, comments and what follows the last one', () => {
    // The text holds a brace inside each comment, a comma inside quotes, a last declaration
    // without a semicolon and a selector without a body. None of them may split or end a rule in
    // the wrong place.
    const { rules, styleElement } = new Sheet(
      `/* a, b } */ .v-a .v-b { fill: red; /* no } end */ stroke: blue !important }
       .v-c, .v-d { font-family: "Open, Sans", Arial } .v-e`,
      'chart1',
    );

    expect(rules.map(({ selectors }) => selectors.map(({ text }) => text))).toEqual([
      ['.v-a .v-b'],
      ['.v-c', '.v-d'],
    ]);
    expect(rules[0].properties).toEqual({
      fill: { value: 'red', important: false },
      stroke: { value: 'blue', important: true },
    });
    expect(rules[1].properties['font-family'].value).toBe('"Open, Sans", Arial');
    // The scope is added in the document for every selector of the list, while the parsed rules
    // stay free of it.
    expect(styleElement!.sheet!.cssRules[1]).toMatchObject({
      selectorText: '.chart1 .v-c,.chart1 .v-d',
    });
  });

  it('stays in the document until it is destroyed, unless it was only read or is refused', () => {
    // This one must come before the mock: the refusal is meant for the next sheet that inserts a
    // rule. That sheet has to take its element out again before it throws.
    new Sheet('.v-a{fill:red}', null, true);
    vi.spyOn(CSSStyleSheet.prototype, 'insertRule').mockImplementationOnce(() => {
      throw new SyntaxError('refused');
    });
    expect(() => new Sheet('.v-a{fill:red}')).toThrow('refused');
    expect(styleElements()).toBe(0);

    const sheet = new Sheet('.v-a{fill:red}');
    expect(styleElements()).toBe(1);
    sheet.destroy();
    expect(styleElements()).toBe(0);
  });
});

it('gives a part the strongest rule, whenever its module was made', () => {
  const sheets: Sheet[] = [];
  // The manager holds this very array, so a sheet pushed later is there for children made after
  // it. Children that exist already learn of it through applyCSS.
  const root = new Manager(sheets);
  const apply = (text: string) => {
    const sheet = new Sheet(text, 'chart1');
    root.applyCSS(sheet);
    sheets.push(sheet);
  };
  const early = root.child(title, 'v-m-title');

  apply(
    '.v-m-title .v-title{fill:red} .v-title{fill:blue;font-size:10px} text.v-corner{stroke:blue}',
  );
  apply(
    '.v-title{fill:green!important} .v-m-title .v-title{fill:white} .v-m-other .v-title{fill:grey}',
  );
  const late = root.child(title, 'v-m-title');

  for (const manager of [early, late]) {
    // Green wins although the white rule is more specific, because it is important. The size of
    // 10px comes from the first sheet and beats the default of 16px.
    expect({ ...manager.query('v-title') }).toEqual({ fill: 'green', 'font-size': '10px' });
    expect(manager.query('viz-title-label')).toBe(manager.query('v-title'));
    // A rule from a sheet beats a default even when the default's selector is longer.
    expect(manager.cssText('.v-frame .v-corner')).toBe('stroke:blue;');
    expect(manager.queryDefault('v-title')!.fill).toBe('black');
    expect(manager.query('v-unknown')).toBeUndefined();
  }
  expect(root.getCSS(new Sheet('.v-title{}'), 'font-size')).toBe('10px');
  expect(root.getCSS(new Sheet('.v-none{}'), 'font-size')).toBeUndefined();
});

it('writes the styles that sheets have set, also of modules that are made again', () => {
  const root = new Manager([]);
  const main = root.child(null, 'v-m-main');
  main.child(title, 'v-m-title');
  // Defaults alone are not written unless they are asked for.
  expect(root.getCurrentCSS()).toBe('');

  // The old child is dropped before its successor comes, otherwise its rules would be written
  // twice.
  main.cleanChildren().child(title, 'v-m-title');
  root.applyCSS(new Sheet('.v-title{fill:red}'));
  const written = root.getCurrentCSS();
  expect(written).toBe(
    ' .v-m-main .v-m-title .viz-title-label{fill:red;} .v-m-main .v-m-title .v-title{fill:red;}',
  );
  expect(root.getCurrentCSS(true)).toContain('.v-frame .v-corner{stroke:red;}');

  // Reading the written text back works because the new tree repeats the same chain of module
  // classes.
  const restored = new Manager([new Sheet(written)])
    .child(null, 'v-m-main')
    .child(title, 'v-m-title');
  expect(restored.query('v-title')!.fill).toBe('red');
});

it('turns a style into the properties that stand for it', () => {
  const number = (cssStyle: string) => ({ supportedValueType: 'Number', cssStyle });
  const group = (cssClass: string | undefined, supportedValues: ModuleManifest['properties']) => ({
    supportedValueType: 'Object',
    cssClass,
    supportedValues,
  });
  const setProperties = vi.fn();
  const manager = new Manager([], {
    properties: {
      title: group('v-title v-label', {
        color: number('fill'),
        border: group(undefined, { width: number('stroke stroke-width') }),
        other: group('v-other', { color: number('fill') }),
      }),
      label: group('v-label', { color: number('fill') }),
    },
  });

  // Without a module there is nobody to receive the property, so this call leaves no trace.
  manager.applyProperty('.v-title', 'fill', 'red');
  manager.module = { setProperties };
  manager.applyProperty('.v-m-title .v-title', 'fill', 'red');
  // The border group has no class and belongs to its parent's, so its width answers to "stroke".
  // The name "width" is a property and not a style, hence no third call.
  manager.applyProperty('.v-title', 'stroke', 'blue').applyProperty('.v-title', 'width', 1);
  expect(setProperties.mock.calls).toEqual([
    [{ title: { color: 'red' } }],
    [{ title: { border: { width: 'blue' } } }],
  ]);
});

it('ends with a context what was made for it, and nothing of its parent', () => {
  const destroyed: string[] = [];
  const ending = (name: string) => ({ destroy: () => destroyed.push(name) });
  const styleManager = new Manager([]);
  const parent = { styleManager, eventManager: ending('parent'), rawData: 1 };
  // The parent already has an event manager, so the one offered here stays hidden and is not
  // destroyed either.
  const context = createContext(title, parent, 'v-m-title', null, {
    eventManager: ending('hidden'),
    own: ending('own'),
  });
  // What is put on the context after its creation is ended with it too.
  context.effectManager = ending('later');

  expect(context).toMatchObject({ eventManager: parent.eventManager, rawData: 1 });
  context.destroy!();
  // A second call must do nothing, so each name appears once.
  context.destroy!();
  expect(destroyed).toEqual(['own', 'later']);
  expect(styleManager.children).toEqual([]);
  expect(styleManager.getCurrentCSS(true)).toBe('');
});
