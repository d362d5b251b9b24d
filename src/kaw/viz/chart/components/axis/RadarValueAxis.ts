import type Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import type { AxisSize } from '../../layout/AxisLayout.ts';
import type { RenderOptions, Size } from '../contracts.ts';
import type { AxisOptions } from './sub/AxisComponent.ts';
import RadarValueAxisBody from './sub/RadarValueAxisBody.ts';
import ValueAxis from './ValueAxis.ts';

/** The value axis of a radar, always upright. It lies over the plot, so it takes no pointer events. */
export class RadarValueAxis extends ValueAxis {
  declare readonly _body: RadarValueAxisBody;

  constructor(runtime: Runtime, options: AxisOptions) {
    super(runtime, options, new RadarValueAxisBody(runtime, options));
  }

  override setPosition(): this {
    return super.setPosition('left');
  }

  /** `bodySize` is the thickness of the labels, or 0 where they get no room. */
  override getPreferredSize(
    available?: Size,
    options?: RenderOptions,
  ): AxisSize & { bodySize: number } {
    const size = super.getPreferredSize(available, options);
    return { ...size, bodySize: size.extra.componentsPrfSize[Constants.AXIS.BODY_NAME] ?? 0 };
  }

  override render(selection: Selection): void {
    super.render(selection);
    selection.attr('pointer-events', 'none');
  }
}

export default RadarValueAxis;
