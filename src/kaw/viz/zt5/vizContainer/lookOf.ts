import ObjectPath from '../../../base/util/ObjectPath.ts';
import chartManifest from '../../controls/common/utils/chartManifest.ts';
import Utils from '../../controls/common/utils/Utils.ts';
import type VizFrame from '../../controls/frame/VizFrame.ts';
import type { PropertyTree } from '../../framework/core/options.ts';

/**
 * The properties that the application and the user have given to a chart, to begin a later one with. What
 * that has of its own is left out: the title that says what is fed, and the scales that a played chart keeps
 * from slice to slice. Ends of a scale are only those that were given before.
 */
function lookOf(frame: VizFrame, given: PropertyTree | null): PropertyTree | undefined {
  const { vizInstance } = frame.save({ emptyDataset: true }).chart;
  const look = Utils.clone(vizInstance?.properties);
  if (look?.title && frame._vizProxy().getTitleMode() !== 'manual') {
    delete look.title.text;
  }
  const scales = Object.values(chartManifest(frame.vizType())?.dataScale ?? {});

  for (const path of scales.flatMap(({ minValue, maxValue }) => [...minValue, ...maxValue])) {
    const names = path.split('.');
    const last = names.pop()!;
    const holder = ObjectPath.get(names, look) as PropertyTree | undefined;
    const end = ObjectPath.get(path, given ?? {});
    if (holder && end !== undefined) {
      holder[last] = end;
    } else {
      delete holder?.[last];
    }
  }
  return look;
}

export default lookOf;
