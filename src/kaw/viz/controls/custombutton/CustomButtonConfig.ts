/*
 * Makes a new record of defaults at each call.
 */
import type { ConfigProvider } from '../common/config/GlobalConfig.ts';

const CustomButtonConfig: ConfigProvider = { instance: () => ({ visible: true, title: '' }) };

export default CustomButtonConfig;
