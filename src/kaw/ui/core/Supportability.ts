import config from '../../base/config.ts';
import readStorage from '../../base/util/readStorage.ts';

/** What has been switched on for those who look into a running application. */

const { Type } = config;

const Supportability = {
  /** Whether modules are to be loaded one by one from their readable sources. */
  isDebugModeEnabled(): boolean {
    return (
      window['kaw-ui-debug'] === true ||
      config.get({ name: 'kawUiDebug', type: Type.Boolean, external: true }) ||
      ['true', 'x', 'X'].includes(readStorage('kaw-ui-debug') ?? '')
    );
  },

  isControlInspectorEnabled(): boolean {
    return config.get({ name: 'kawUiInspect', type: Type.Boolean, external: true });
  },

  isStatisticsEnabled(): boolean {
    const isConfigured = config.get({
      name: 'kawUiStatistics',
      type: Type.Boolean,
      defaultValue: () => config.get({ name: 'kawStatistics', type: Type.Boolean, external: true }),
      external: true,
    });
    return isConfigured || readStorage('kaw-ui-statistics') === 'X';
  },

  /** How the support assistant is to start, or null when it is off. */
  getSupportSettings(): string[] | null {
    return config.get({
      name: 'kawUiSupport',
      type: Type.StringArray,
      defaultValue: null,
      external: true,
    });
  },

  /** How the test recorder is to start, or null when it is off. */
  getTestRecorderSettings(): string[] | null {
    return config.get({
      name: 'kawUiTestRecorder',
      type: Type.StringArray,
      defaultValue: null,
      external: true,
    });
  },

  /** Whether texts carry a record of where they come from. */
  collectOriginInfo(): boolean {
    return config.get({ name: 'kawUiOriginInfo', type: Type.Boolean, external: true });
  },
};

export default Supportability;
