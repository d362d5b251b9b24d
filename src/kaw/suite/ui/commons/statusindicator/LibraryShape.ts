import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { CustomShape } from './CustomShape.ts';
import CustomShapeRenderer from './CustomShapeRenderer.ts';
import { ShapeFactory } from './shapes/ShapeFactory.ts';

/** A drawing of the library, by its id. */
export class LibraryShape extends CustomShape {
  static {
    declareClass(this, 'kaw.suite.ui.commons.statusindicator.LibraryShape', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: { shapeId: { type: 'string', group: 'Misc', defaultValue: null } },
        events: { afterShapeLoaded: {} },
      },
      renderer: CustomShapeRenderer,
    });
  }

  constructor(...args: Arguments<LibraryShape>) {
    super(...args);
  }

  /** A drawing that arrives after another was asked for, or that does not arrive, changes nothing. */
  setShapeId(id: string | null): this {
    const valid = this._getValidShapeId(id);
    this.setProperty('shapeId', valid, true);
    if (valid) {
      new ShapeFactory().getShapeById(valid).then(
        (definition) => {
          if (this.getShapeId() === valid && !this.bIsDestroyed) {
            this.setDefinition(definition);
            this.fireAfterShapeLoaded();
          }
        },
        () => undefined,
      );
    }
    return this;
  }

  /** It names a file, and nothing outside the folder of the drawings. */
  _getValidShapeId(id: string | null): string | null {
    return id?.replace(/[\\./]/g, '') ?? null;
  }
}
export default LibraryShape;
