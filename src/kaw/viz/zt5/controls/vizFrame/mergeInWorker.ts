/*
 * Runs the merge of template properties off the main thread and hands back its result by chart
 * type. Each attempt gets a worker of its own, which takes one request, gives one answer and is
 * then terminated.
 */
import Log from '../../../../base/Log.ts';
import mergeAlong from '../../../vizservices/service/property/mergeAlong.ts';
import WorkerCode from '../WorkerCode.ts';
import mergeTemplateProperties, {
  type ByChartType,
  type MergeRequest,
} from './mergeTemplateProperties.ts';

export type WorkerClass = new (
  url: string,
) => {
  onmessage: ((event: { data: ByChartType }) => void) | null;
  onerror: ((event: unknown) => void) | null;
  postMessage(request: MergeRequest): void;
  terminate(): void;
};

/** Merges in a worker made of a blob, else in one made of a file. Rejects when both fail. */
async function mergeInWorker(Worker: WorkerClass, request: MergeRequest): Promise<ByChartType> {
  let url: string | undefined;

  try {
    // Function source text is pasted in here, so none of the three may refer to imports or module
    // variables.
    const script = `(${WorkerCode})(self, ${mergeTemplateProperties}, ${mergeAlong});`;
    url = URL.createObjectURL(new Blob([script], { type: 'text/javascript' }));
    // Without the await, a rejection would skip the catch, and the URL would be revoked before the
    // worker had answered.
    return await ask(new Worker(url), request);
  } catch {
    // An error event from the running blob worker also leads here, and the whole request is sent
    // again.
    Log.info(
      'Failed to create worker via Blob (strict CSP?), falling back to separate script',
      null,
      'kaw.viz.zt5.controls.VizFrame',
    );
    return ask(new Worker(kaw.ui.require.toUrl('kaw/viz/zt5/controls/chartWorker.js')), request);
  } finally {
    if (url) {
      URL.revokeObjectURL(url);
    }
  }
}

export default mergeInWorker;

function ask(worker: InstanceType<WorkerClass>, request: MergeRequest): Promise<ByChartType> {
  return new Promise<ByChartType>((resolve, reject) => {
    worker.onmessage = ({ data }) => resolve(data);
    worker.onerror = reject;
    worker.postMessage(request);
  }).finally(() => worker.terminate());
}
