/*
 * Follows a wrapper control that stands in the tree until the real control is created in its
 * place. Each case starts with one stashed wrapper whose creation goes through the shared mock
 * fnCreate. Calling unstash(true) gives a promise, while a call without an argument answers the
 * control directly. The wrapper counts as stashed until the creation has succeeded.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { declareClass } from '../../../../src/kaw/ui/base/declareClass.ts';
import StashedControlSupport from '../../../../src/kaw/ui/core/StashedControlSupport.ts';
import { Box, create, startPage } from '../../../support/testControls.ts';

/**
 * The mixin is applied after the class is declared, and it is what brings unstash and isStashed to
 * the wrapper.
 */
class Wrapper extends Box {
  static {
    declareClass(this, 'test.Wrapper', { metadata: { library: 'test' } });
    StashedControlSupport.mixInto(this);
  }
}

let wrapper: any;
const fnCreate = vi.fn();

beforeEach(() => {
  startPage();
  wrapper = create(Wrapper, 'wrapper');
  StashedControlSupport.createStashedControl({ wrapperId: 'wrapper', fnCreate });
  // The reset clears the counted calls and any answer that was meant for one call only. The flag
  // passed in decides between a plain list and a promise of one, so one mock serves both ways of
  // unstashing.
  fnCreate.mockReset().mockImplementation((sync) => {
    const controls = [create(Box, 'real')];
    return sync ? controls : Promise.resolve(controls);
  });
});

describe('StashedControlSupport', () => {
  it('creates the real control once, however often it is asked for meanwhile', async () => {
    const first = wrapper.unstash(true);
    // While the creation is pending, a second request shares the promise of the first, so fnCreate
    // runs once.
    expect(wrapper.unstash(true)).toBe(first);
    expect(wrapper.isStashed()).toBe(true);
    expect((await first).getId()).toBe('real');
    expect(fnCreate.mock.calls).toEqual([[false]]);
    expect(wrapper.isStashed()).toBe(false);
    // After the creation there is nothing left to make, and the wrapper answers itself.
    expect(wrapper.unstash(true)).toBe(wrapper);
  });

  it('keeps apart one that takes over the id while the one before is being created', async () => {
    const first = wrapper.unstash(true);
    // The id is freed and taken again while the first creation still runs. Its end must not mark
    // the new wrapper as unstashed, so the state cannot hang on the id alone.
    wrapper.destroy();
    wrapper = create(Wrapper, 'wrapper');
    const other = create(Box, 'other');
    StashedControlSupport.createStashedControl({ wrapperId: 'wrapper', fnCreate: () => [other] });
    await first;
    expect(wrapper.isStashed()).toBe(true);
    expect(await wrapper.unstash(true)).toBe(other);
  });

  it('stays stashed when the creation fails, and can be asked again', async () => {
    // Only the next call is rejected; the one after it falls back to the implementation set before
    // each case.
    fnCreate.mockRejectedValueOnce(new Error('no'));
    await expect(wrapper.unstash(true)).rejects.toThrow('no');
    expect(wrapper.isStashed()).toBe(true);
    expect((await wrapper.unstash(true)).getId()).toBe('real');
  });

  it('still creates at once, and says that this ends', () => {
    const fatal = vi.spyOn(console, 'error').mockImplementation(() => {});
    expect(wrapper.unstash().getId()).toBe('real');
    expect(fatal.mock.calls[0][0]).toContain('Unstashing synchronous is no longer supported');
  });

  it('creates in the scope of the owner component', async () => {
    create(Box, 'parent', { content: [wrapper] });
    const runAsOwner = vi.fn((run: () => unknown) => run());
    // The original function is kept before the spy replaces it. Calling kaw.ui.require inside the
    // mock would lead back into the mock without end.
    const { require } = kaw.ui;
    vi.spyOn(kaw.ui, 'require').mockImplementation(((name: any) =>
      name === 'kaw/ui/core/Component'
        ? { getOwnerComponentFor: () => ({ runAsOwner }) }
        : require(name)) as any);
    await wrapper.unstash(true);
    expect(runAsOwner).toHaveBeenCalledTimes(1);
  });

  it('lists the stashed controls, all or those of a parent', () => {
    create(Wrapper, 'other');
    StashedControlSupport.createStashedControl({ wrapperId: 'other', fnCreate });
    create(Box, 'parent', { content: [wrapper] });
    // Without an argument the ids come in the order of stashing. With a parent id only its own
    // content counts, which leaves out "other".
    expect(StashedControlSupport.getStashedControlIds()).toEqual(['wrapper', 'other']);
    expect(StashedControlSupport.getStashedControls('parent')).toEqual([wrapper]);

    expect(() => wrapper.clone()).toThrow("A stashed control cannot be cloned, id: 'wrapper'.");
    wrapper.destroy();
    expect(StashedControlSupport.getStashedControlIds()).toEqual(['other']);
  });
});
