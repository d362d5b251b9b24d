import Runtime from './Runtime.ts';

const runtime = new Runtime();

const RuntimeManager = {
  /** The one of the process. */
  getRuntime: (): Runtime => runtime,
};

export default RuntimeManager;
