/** A network graph whose nodes all change: its controls, their sizes and its picture. */
import type { GraphRecord } from '../../../src/kaw/ui/thirdparty/layeredEngine.ts';
import type { NativeApp } from '../../NativeApp.ts';
import { type Side, timed } from './compare.ts';
import { createArea, toOwn } from './page.ts';
import { expectTexts, rowSource } from './rows.ts';

/** Each node leads to so many others. */
const BRANCHES = 3;

/** From the change of the model to the end of the drawing, but for the outside engine's work. */
export function graph(app: NativeApp, length: number): Side {
  const { requireSync }: typeof kaw.ui = app.platform.window.kaw.ui;
  const folder = 'kaw/suite/ui/commons/networkgraph';
  const Graph = requireSync(`${folder}/Graph`);
  const Node = requireSync(`${folder}/Node`);
  const Line = requireSync(`${folder}/Line`);
  const JSONModel = requireSync('kaw/ui/model/json/JSONModel');
  const engineTime = watchEngine(requireSync('kaw/ui/thirdparty/layeredEngine'));

  const area = createArea(app);
  const model = new JSONModel();
  const node = new Node(toOwn(app, { key: '{key}', title: '{name}', description: '{value}' }));
  const line = new Line(toOwn(app, { from: '{from}', to: '{to}' }));
  model.setSizeLimit(length);
  new Graph()
    .bindNodes({ path: '/nodes', template: node, templateShareable: false })
    .bindLines({ path: '/lines', template: line, templateShareable: false })
    .setModel(model)
    .placeAt(area);

  const nextRows = rowSource(length);
  return async () => {
    const rows = nextRows();
    const nodes = rows.map((row, index) => ({ ...row, key: String(index) }));
    const lines = nodes.slice(1).map(({ key }, index) => ({
      from: String(Math.floor(index / BRANCHES)),
      to: key,
    }));
    const data = toOwn(app, { nodes, lines });

    const before = engineTime();
    const [time] = await timed(() => {
      model.setData(data);
      return app.platform.flush();
    });
    expectTexts(
      area.textContent,
      rows.map(({ name }) => name),
    );
    return time - (engineTime() - before);
  };
}

/** Answers how much processor time the engine has taken until now. */
function watchEngine(engine: KawModules['kaw/ui/thirdparty/layeredEngine']): () => number {
  const { layout } = engine;
  let sum = 0;

  engine.layout = async (request) => {
    const [time, answer] = await timed(
      () => new Promise<GraphRecord>((success, error) => layout({ ...request, success, error })),
    );
    sum += time;
    request.success(answer);
  };
  return () => sum;
}
