/*
 * Enters the renderer generators of this folder into PropFnGeneratorRegistry, each under the name
 * that it carries itself. Importing the module registers nothing: the function has to run before a
 * renderer is looked up by its name, and a changed name changes the key of the lookup.
 */
import PropFnGeneratorRegistry from '../../chart/adapters/PropFnGeneratorRegistry.ts';
import BarShapeRendererGenerator from './BarShapeRendererGenerator.ts';
import CategoryAxisLabelRendererGenerator from './CategoryAxisLabelRendererGenerator.ts';
import DataLabelRendererGenerator from './DataLabelRendererGenerator.ts';
import LineMarkerRendererGenerator from './LineMarkerRendererGenerator.ts';
import LineRendererGenerator from './LineRendererGenerator.ts';
import PieSliceRendererGenerator from './PieSliceRendererGenerator.ts';

/** Lets the property adapter of info charts find its renderers. */
function registerGenerators(): void {
  for (const { name, fn } of [
    BarShapeRendererGenerator,
    CategoryAxisLabelRendererGenerator,
    DataLabelRendererGenerator,
    LineMarkerRendererGenerator,
    LineRendererGenerator,
    PieSliceRendererGenerator,
  ]) {
    PropFnGeneratorRegistry.register(name, fn);
  }
}

export default registerGenerators;
