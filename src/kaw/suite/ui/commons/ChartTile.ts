/*
 * Extends the info tile with a unit and a renderer that draws it. Before rendering, the tile hands
 * its size down to its content; after rendering, it measures the unit and reserves that much room
 * beside the description.
 */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import Geometry from '../../../ui/dom/Geometry.ts';
import ChartTileRenderer from './ChartTileRenderer.ts';
import { InfoTile } from './InfoTile.ts';

/** An older tile around a chart, whose unit stands behind the description. */
export class ChartTile extends InfoTile {
  static {
    declareClass(this, 'kaw.suite.ui.commons.ChartTile', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: { unit: { type: 'string', defaultValue: null } },
      },
      renderer: ChartTileRenderer,
    });
  }

  constructor(...args: Arguments<ChartTile>) {
    super(...args);
  }

  override onBeforeRendering(): void {
    const content = this.getContent();
    // Only a content whose class has a `size` property gets the size; for others the chain ends
    // early.
    content?.getMetadata().getProperty('size')?.set(content, this.getSize());
  }

  /** However long the description is, the unit stays visible. */
  override onAfterRendering(): void {
    const [description, unit] = [this.getDomRef('description'), this.getDomRef('unit')];
    if (description && unit) {
      // Hidden while the unit is measured, so that a long description can't affect its width.
      description.style.display = 'none';
      const room = Geometry.boxOf(unit).width + 1;
      // Margin and padding cancel each other out: a unit 40px wide gives -41px and 41px, so the
      // unit moves into the padding of the description.
      description.style.marginRight = `${-room}px`;
      description.style.paddingRight = `${room}px`;
      description.style.display = '';
    }
  }
}
export default ChartTile;
