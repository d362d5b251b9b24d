import Logger from '../../../../framework/common/log/Logger.ts';

const Analyzer = {
  /** Marks the start and the end of a measured step; both have the same label. */
  pnrProfiling(label: string): void {
    Logger.debug(label, 'PROFILING');
  },

  /** Does the work of a measured step between its two marks. */
  profile<Result>(label: string, work: () => Result): Result {
    Analyzer.pnrProfiling(label);
    const result = work();
    Analyzer.pnrProfiling(label);
    return result;
  },
};

export default Analyzer;
