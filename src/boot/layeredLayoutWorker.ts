/** The worker that arranges graphs in layers. */
import layeredEngine, { type EngineRequest } from '../kaw/ui/thirdparty/layeredEngine.ts';

declare const self: {
  onmessage: (event: { data: Pick<EngineRequest, 'graph' | 'options'> }) => void;
  postMessage(answer: unknown): void;
};

self.onmessage = ({ data: { graph, options } }) => {
  const answer = (result: unknown) => self.postMessage(result);
  layeredEngine.layout({ graph, options, success: answer, error: answer });
};
