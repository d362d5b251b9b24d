import type { DimensionResult } from '../../framework/chartmodel/types.ts';
import type { ProcessorArguments } from '../../framework/scale/types.ts';
import FrameScale from './FrameScale.ts';

/** Builds the scale of the frame feed, and publishes its members among the scale's settings. */
function FrameScaleProcessor(
  ...[result, name, settings]: ProcessorArguments<DimensionResult>
): FrameScale {
  const domain = [...(result.values[0] ?? [])];

  settings.add(name, {
    serializable: true,
    defaultValue: { feed: name, type: 'frame', currentValue: null },
  });
  settings.add(`${name}.domain`, { serializable: true, readonly: true, defaultValue: domain });
  return new FrameScale(domain, [...domain.keys()]);
}

export default FrameScaleProcessor;
