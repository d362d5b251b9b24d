import type { Control } from '../../../../ui/core/Control.ts';
import CSSConst from '../../common/constants/CSSConst.ts';
import createPart from '../../common/utils/createPart.ts';

interface Part {
  destroy(): void;
}

/** The pickers and framework controls that a part of the property editor is made of, and that go with it. */
export class OwnedParts {
  private readonly _parts: Part[] = [];

  add<One extends Part>(part: One): One {
    this._parts.push(part);
    return part;
  }

  /** A control renders later and then empties its element, so each gets one of its own. */
  place<One extends Control>(control: One, parent$: JQuery<HTMLElement>): One {
    const holder$ = createPart(`${CSSConst.PROPERTYEDITOR_PREFIX}control`).appendTo(parent$);
    control.placeAt(holder$[0]);
    return this.add(control);
  }

  destroy(): void {
    for (const part of this._parts.splice(0).reverse()) {
      part.destroy();
    }
  }
}
export default OwnedParts;
