/** The worker that arranges graphs in layers. */
import layeredEngine, { type EngineRequest } from '../kaw/ui/thirdparty/layeredEngine.ts';

type Listener = (event: { data: Pick<EngineRequest, 'graph' | 'options'> }) => void;
declare const self: {
  onmessage: Listener;
  postMessage(answer: unknown): void;
};

const listen: Listener = ({ data: { graph, options } }) => {
  const answer = (result: unknown) => self.postMessage(result);
  layeredEngine.layout({ graph, options, success: answer, error: answer });
  // when the engine starts in a worker, it takes the messages for its own
  self.onmessage = listen;
};

self.onmessage = listen;
