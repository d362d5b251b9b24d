/*
 * Provides the groups of entry names for the menu, as a fresh object on each call, so callers
 * share no arrays.
 */
import type { ConfigProvider } from '../common/config/GlobalConfig.ts';

const ContextMenuConfig: ConfigProvider = {
  instance: () => ({
    menu: [
      ['direction', 'stacking'],
      ['title', 'legend', 'mbclegend', 'datalabels', 'negative', 'mnd', 'setAxisScale'],
      ['comment', 'charteditor'],
    ],
  }),
};

export default ContextMenuConfig;
