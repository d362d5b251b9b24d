import type { PlotClass } from '../plotareas/Plot.ts';

const FOLDER = 'kaw/viz/chart/components/plots';

type PlotName = {
  [Id in keyof KawModules]: Id extends `${typeof FOLDER}/${infer Name}Plot` ? `${Name}Plot` : never;
}[keyof KawModules];

/** By plot, the render types that it draws. */
export type RenderTypes = { readonly [Name in PlotName]?: readonly string[] };

/** Answers how to find the class for a render type. A plot runs with the first chart that it draws. */
function findPlot(renderTypes: RenderTypes): (renderType: string) => PlotClass | undefined {
  const names = new Map(
    Object.entries(renderTypes).flatMap(([name, types]) =>
      types.map((type): [string, PlotName] => [type, name as PlotName]),
    ),
  );
  return (renderType) => {
    const name = names.get(renderType);
    return name && (kaw.ui.requireSync(`${FOLDER}/${name}`) as PlotClass);
  };
}

export default findPlot;
