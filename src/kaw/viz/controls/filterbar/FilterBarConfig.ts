/*
 * Supplies a new object of filter bar defaults on each call, with room for two lines.
 */
import type { ConfigProvider } from '../common/config/GlobalConfig.ts';

const FilterBarConfig: ConfigProvider = {
  instance: () => ({
    maxLines: 2,
    enableDrop: true,
    showInformationIcon: false,
    showClearIcon: false,
    addButtonVisible: true,
    informationIconTooltip: '',
  }),
};

export default FilterBarConfig;
