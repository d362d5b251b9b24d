import Logger from '../../../../framework/common/log/Logger.ts';

const Analyzer = {
  /** Marks the start and the end of a measured step; both have the same label. */
  pnrProfiling(label: string): void {
    Logger.debug(label, 'PROFILING');
  },
};

export default Analyzer;
