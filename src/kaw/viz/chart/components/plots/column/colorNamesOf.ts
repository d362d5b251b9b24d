import type { SeriesItem } from '../../../../framework/chartmodel/types.ts';
import DataUtils from '../../../../framework/common/util/DataUtils.ts';
import type { ChartData } from '../../../views/ChartData.ts';
import type { WrapperConfig } from '../types.ts';

/**
 * The names by which a bar's label may call it: that of its rule, or those of its colour members. The
 * index is the place of a measure's name that all series share.
 */
function colorNamesOf(
  data: ChartData | null,
  raw: SeriesItem,
  mndIndex = -1,
  config?: WrapperConfig | null,
): unknown[] | undefined {
  if (config && 'displayName' in config) {
    return [config.displayName];
  }

  const members = raw.color ?? raw.color2;
  const { metaData = [] } = (raw.color2 ? data?.color2 : data?.color) ?? {};
  const isTelling = (_: unknown, index: number) => index !== mndIndex || members?.length === 1;
  return (
    members &&
    DataUtils.getDisplayTextsConverter(metaData.filter(isTelling))(members.filter(isTelling))
  );
}

export default colorNamesOf;
