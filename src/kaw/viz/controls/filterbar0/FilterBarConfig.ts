/*
 * Offers a default configuration with one visible `module` part, built anew on each call.
 */
import type { ConfigProvider } from '../common/config/GlobalConfig.ts';

const FilterBarConfig: ConfigProvider = { instance: () => ({ module: { visible: true } }) };

export default FilterBarConfig;
