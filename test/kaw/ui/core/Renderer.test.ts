/*
 * Checks how Renderer.extend builds renderers and how Renderer.getTextAlign turns an alignment and
 * a text direction into a CSS value. A renderer made by extend holds its own members and looks up
 * the others on its base at the time of the call. Named renderers are also published under their
 * name in the global object.
 */
import { describe, expect, it, vi } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import Renderer from '../../../../src/kaw/ui/core/Renderer.ts';

describe('Renderer.extend', () => {
  it('makes renderers that fall back to their base and are found by their name', () => {
    const parent = Renderer.extend('test.ParentRenderer', {
      apiVersion: 2,
      render: () => 'parent',
      step: () => 'parent',
    });
    const child = parent.extend('test.ChildRenderer', { step: () => 'child' });
    expect([child.apiVersion, child.render(), child.step()]).toEqual([2, 'parent', 'child']);
    expect((globalThis as any).test.ChildRenderer).toBe(child);

    // Replaced after the child was made: a child that had copied its members would still answer
    // 'parent'.
    parent.render = () => 'changed';
    expect(child.render()).toBe('changed');
  });

  it('makes a renderer without a name from any base', () => {
    const base = { render: () => 'base' };
    const renderer = Renderer.extend(base);
    expect([renderer._super, renderer.render()]).toEqual([base, 'base']);
    // An object that merely inherits extend may not use the form without a name; only Renderer
    // itself takes a base as first argument.
    expect(() => Object.create(Renderer).extend(base)).toThrow(TypeError);
  });

  it('reports a missing name and members without a value', () => {
    const failed = vi.spyOn(console, 'assert').mockImplementation(() => {});
    // The undefined member is reported, yet a usable renderer comes back, on which the next line
    // calls extend.
    const renderer = Renderer.extend('test.Strange', { render: undefined });
    renderer.extend();
    expect(failed.mock.calls.map(([, message]) => message)).toEqual([
      'oRendererInfo can be omitted or must be a plain object without any undefined property values',
      'Renderer.extend must be called with a non-empty name for the new renderer',
    ]);
  });
});

describe('Renderer.getTextAlign', () => {
  // 'Begin' on a page from right to left gives left for LTR, right for RTL, and right for Inherit,
  // which takes the page direction. 'Left' and 'Right' give an empty string where the text runs in
  // the page direction and starts at that side anyway.
  it.each([
    // direction of the page, then the results for a text from left to right, right to left, inherited
    ['End', false, 'right', 'left', 'right'],
    ['End', true, 'right', 'left', 'left'],
    ['Begin', false, 'left', 'right', 'left'],
    ['Begin', true, 'left', 'right', 'right'],
    ['Right', false, 'right', 'right', 'right'],
    ['Right', true, 'right', '', ''],
    ['Left', false, '', 'left', ''],
    ['Left', true, 'left', 'left', 'left'],
    ['Center', true, 'center', 'center', 'center'],
    ['Initial', true, '', '', ''],
  ])('%s, page from right to left: %s', (textAlign, isPageRTL, ...expected) => {
    vi.spyOn(Localization, 'getRTL').mockReturnValue(isPageRTL);
    const results = ['LTR', 'RTL', 'Inherit'].map((direction) =>
      Renderer.getTextAlign(textAlign, direction),
    );
    expect(results).toEqual(expected);
  });
});
