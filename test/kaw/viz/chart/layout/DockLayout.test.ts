/*
 * Checks how DockLayout divides a chart's area between children docked to its edges and the main
 * child, which gets what remains. dock builds the layout with bare components that report a given
 * preferred size, and returns the resulting boxes by name. Unless a case says otherwise, the area
 * is 400 × 300 with a padding of 10, so 380 × 280 can be shared.
 */
import { describe, expect, it } from 'vitest';
import { BaseComponent } from '../../../../../src/kaw/viz/chart/components/BaseComponent.ts';
import type {
  ChildOption,
  PreferredSize,
} from '../../../../../src/kaw/viz/chart/components/contracts.ts';
import {
  DockLayout,
  type DockLayoutKeys,
} from '../../../../../src/kaw/viz/chart/layout/DockLayout.ts';
import { Runtime } from '../../../../../src/kaw/viz/framework/core/Runtime.ts';

const spacing = { spacingWithMainToRough: 0.03, spacingMaxInPX: 10 };

function dock(
  parts: Record<string, [ChildOption, PreferredSize]>,
  config: Partial<DockLayoutKeys> = {},
) {
  const layout = new DockLayout();
  // The main child is added to every layout, with a later priority than the title and legend
  // below.
  const children = Object.entries({ main: [{ priority: 3 }, {}] as const, ...parts }).map(
    ([name, [option, preferred]]) => {
      const module = Object.assign(new BaseComponent(Runtime._create()), {
        getPreferredSize: () => preferred,
      });
      return [name, { module, option }] as const;
    },
  );

  layout.config.add({ totalWidth: 400, totalHeight: 300, padding: 10, ...config });
  return layout.layout(new Map(children));
}

describe('DockLayout', () => {
  it('gives the title its whole edge, the legend the next and the plot the rest', () => {
    // The title goes first by priority, though it is listed second. Its gap is 3% of 300, so the
    // others start at 10 + 21 + 9 = 40. Beside the legend 3% of 400 would be 12, which the maximum
    // cuts to 10, leaving the plot 380 - 80 - 10 = 290.
    expect(
      dock({
        legend: [
          { priority: 2, position: 'right', spacing },
          { width: 80, height: 50 },
        ],
        title: [
          { priority: 1, position: 'top', spacing },
          { width: 100, height: 21 },
        ],
      }),
    ).toEqual({
      title: { x: 10, y: 10, width: 380, height: 21 },
      legend: { x: 310, y: 40, width: 80, height: 250 },
      main: { x: 10, y: 40, width: 290, height: 250 },
    });
  });

  // Percentages refer to the total width of 400, not to the 380 inside the padding. A child whose
  // minimum cannot be met gets no width at all: 50 is more than the maximum of 40, and 290 more
  // than the height of 280.
  it.each([
    ['a share without a maximum', {}, { width: 300 }, 400 / 3],
    ['its maximum', { maxWidth: '25%' }, { width: 300 }, 100],
    ['a fixed size above the maximum', { width: '50%', maxWidth: 100 }, { width: 30 }, 200],
    ['nothing below its minimum', { maxWidth: 40 }, { width: 60, minWidth: 50 }, 0],
    ['nothing where it is too long', {}, { width: 60, minHeight: 290 }, 0],
    ['nothing rather than less', { maxWidth: 40 }, { width: 60, hideOversize: true }, 0],
  ])('gives a child %s', (_name, option, preferred, width) => {
    const { side, main } = dock({ side: [{ position: 'left', ...option }, preferred] });

    expect(side.width).toBeCloseTo(width);
    // These children ask for no spacing, so the main child gets the full remainder, all 380 when
    // the side is dropped.
    expect(main.width).toBeCloseTo(380 - width);
  });

  // A height of 108 reduces the padding of 10 to 5, one of 109 does not, and isFixedPadding
  // prevents it. A padding for one side wins over the common one, and a negative padding gives 15.
  it.each([
    [{ totalHeight: 108 }, 5],
    [{ totalHeight: 109 }, 10],
    [{ totalHeight: 108, isFixedPadding: true }, 10],
    [{ paddingLeft: 30 }, 30],
    [{ padding: -1 }, 15],
  ])('resolves the paddings of %j', (config, left) => {
    expect(dock({}, config).main.x).toBe(left);
  });
});
