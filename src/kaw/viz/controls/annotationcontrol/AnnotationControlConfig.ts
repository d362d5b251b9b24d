/*
 * Supplies the default settings of the annotation control, built anew at each call of instance().
 */
import type { ConfigProvider } from '../common/config/GlobalConfig.ts';

const AnnotationControlConfig: ConfigProvider = {
  instance: () => ({
    allowDataPointValueChange: false,
    visualStrategies: { indicator: { count: { disabledRules: ['SAME_ORIGINAL_VALUE'] } } },
  }),
};

export default AnnotationControlConfig;
