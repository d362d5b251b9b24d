/*
 * Provides a configuration whose list of icons is copied on each call.
 */
import type { ConfigProvider } from '../common/config/GlobalConfig.ts';
import icons from './pickers/icons.ts';

const PropertyEditorConfig: ConfigProvider = {
  instance: () => ({ icons: [...icons.defaultIcons] }),
};

export default PropertyEditorConfig;
