import DynamicScaleProcessor from '../../framework/scale/DynamicScaleProcessor.ts';

/** Chooses the scaling factor of a pie by the sizes of its slices. */
export class PieDyScaleProcessor extends DynamicScaleProcessor {
  static readonly CHART_TYPES = ['pie', 'donut'];

  protected override _mainValue = 'size';
}

export default PieDyScaleProcessor;
