import type mergeAlong from '../../vizservices/service/property/mergeAlong.ts';
import type mergeTemplateProperties from './vizFrame/mergeTemplateProperties.ts';
import type { MergeRequest } from './vizFrame/mergeTemplateProperties.ts';

export interface WorkerScope {
  onmessage: ((event: { data: MergeRequest }) => void) | null;
  postMessage(reply: unknown): void;
}

/** The body of the worker that merges templates. Its text is run, so it is given all that it needs. */
function WorkerCode(
  scope: WorkerScope,
  mergeAll: typeof mergeTemplateProperties,
  merge: typeof mergeAlong,
): void {
  scope.onmessage = ({ data }) => scope.postMessage(mergeAll(data, merge));
}

export default WorkerCode;
