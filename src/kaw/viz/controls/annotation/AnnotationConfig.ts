import type { ConfigProvider } from '../common/config/GlobalConfig.ts';

const AnnotationConfig: ConfigProvider = {
  /** Whether the user is asked before a comment is removed. */
  instance: () => ({ needConfirm: false }),
};

export default AnnotationConfig;
