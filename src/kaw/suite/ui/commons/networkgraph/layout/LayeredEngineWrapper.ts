/** Runs the engine of layered graphs: in a worker of the page, or in its own thread where there is none. */
import requireModule from '../../../../../base/util/requireModule.ts';
import { ObjectPool, type Poolable } from '../../../../../ui/base/ObjectPool.ts';
import Device from '../../../../../ui/Device.ts';
import type {
  EngineError,
  EngineRequest,
  GraphRecord,
} from '../../../../../ui/thirdparty/layeredEngine.ts';

interface WorkerObject {
  onmessage: ((event: { data: GraphRecord | EngineError }) => void) | null;
  onerror: ((event: { preventDefault?(): void }) => void) | null;
  postMessage(request: Pick<EngineRequest, 'graph' | 'options'>): void;
  terminate(): void;
}
type WorkerClass = new (url: string) => WorkerObject;

const SCRIPT = 'kaw/ui/thirdparty/layeredLayoutWorker.js';

class WorkerHolder implements Poolable {
  readonly #worker = new (findWorkerClass()!)(kaw.ui.require.toUrl(SCRIPT));

  getWorker(): WorkerObject {
    return this.#worker;
  }

  init(): void {}

  reset(): void {
    this.#worker.onmessage = null;
    this.#worker.onerror = null;
  }
}

const LayeredEngineWrapper = {
  /** A worker takes a while to read the engine, so it stays for later graphs. */
  _pool: new ObjectPool(WorkerHolder),

  /** Calls back once, later. */
  layout(request: EngineRequest): void {
    if (!findWorkerClass() || Device.browser.firefox) {
      LayeredEngineWrapper.run(request);
      return;
    }
    try {
      askWorker(request);
    } catch {
      LayeredEngineWrapper.run(request);
    }
  },

  /** In the thread of the page. */
  run(request: EngineRequest): void {
    requireModule('kaw/ui/thirdparty/layeredEngine').then(
      (engine) => engine.layout(request),
      (error: Error) => request.error({ stacktrace: error.stack ?? '', text: error.message }),
    );
  },
};

/** The window of the app has none. */
function findWorkerClass(): WorkerClass | undefined {
  return (globalThis as { Worker?: unknown } as { Worker?: WorkerClass }).Worker;
}

function askWorker(request: EngineRequest): void {
  const { graph, options, success, error } = request;
  const holder = LayeredEngineWrapper._pool.borrowObject();
  const worker = holder.getWorker();

  worker.onmessage = ({ data }) => {
    LayeredEngineWrapper._pool.returnObject(holder);
    if ('stacktrace' in data) {
      error(data);
    } else {
      success(data);
    }
  };
  // it would answer nobody any more, so it doesn't go back
  worker.onerror = (event) => {
    event.preventDefault?.();
    holder.reset();
    worker.terminate();
    LayeredEngineWrapper.run(request);
  };
  worker.postMessage({ graph, options });
}

export default LayeredEngineWrapper;
