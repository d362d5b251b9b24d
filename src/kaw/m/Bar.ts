import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { AccessibilityInfo } from '../ui/core/Control.ts';
import ResizeHandler from '../ui/core/ResizeHandler.ts';
import { BarBase } from './BarBase.ts';
import BarRenderer from './BarRenderer.ts';
import placeParts, { type BarPart } from './bar/placeParts.ts';

/** A header or footer of three parts. The middle one is centred for as long as it collides with neither. */
export class Bar extends BarBase {
  static {
    declareClass(this, 'kaw.m.Bar', {
      metadata: {
        library: 'kaw.m',
        properties: {
          design: { type: 'kaw.m.BarDesign', defaultValue: 'Auto' },
          /** With Auto and Start, the middle part always begins where the left one ends. */
          titleAlignment: { type: 'kaw.m.TitleAlignment', defaultValue: 'None' },
          /** The middle part is a flexible box that fills the room between the others. */
          enableFlexBox: { type: 'boolean', defaultValue: false },
        },
        aggregations: {
          contentLeft: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'contentLeft' },
          contentMiddle: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'contentMiddle',
          },
          contentRight: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'contentRight',
          },
        },
      },
      renderer: BarRenderer,
    });
  }

  constructor(...args: Arguments<Bar>) {
    super(...args);
  }

  declare _resizeIds: string[];

  override init(): void {
    this._resizeIds = [];
  }

  override onBeforeRendering(): void {
    this._removeAllListeners();
  }

  override onAfterRendering(): void {
    this._handleResize();
  }

  override exit(): void {
    this._removeAllListeners();
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    return {
      children: [...this.getContentLeft(), ...this.getContentMiddle(), ...this.getContentRight()],
    };
  }

  /** Places the parts, and does so again whenever the bar or one of them changes its size. */
  _handleResize(): void {
    this._removeAllListeners();
    const root = this.getDomRef();
    const left = this._getPart('BarLeft', this.getContentLeft());
    const middle = this._getPart('BarPH', this.getContentMiddle());
    const right = this._getPart('BarRight', this.getContentRight());
    if (!this.getVisible() || !root || !left || !middle || !right) {
      return;
    }
    const filled = [left, middle, right]
      .filter((part) => part.hasContent)
      .map((part) => part.element);
    if (filled.length === 0) {
      return;
    }

    if (filled.length > 1) {
      const alignment = this.getTitleAlignment();
      const isCentred = alignment === 'None' || alignment === 'Center';
      placeParts(
        root,
        { left, middle, right },
        this.getEnableFlexBox() ? 'fill' : isCentred ? 'centre' : 'start',
      );
    }
    const watched = this.getEnableFlexBox() ? [root] : [root, ...filled];
    this._resizeIds = watched.map((element) =>
      ResizeHandler.register(element, () => this._handleResize()),
    );
  }

  _getPart(suffix: string, content: unknown[]): BarPart | null {
    const element = this.getDomRef(suffix);
    return element && { element, hasContent: content.length > 0 };
  }

  _removeAllListeners(): void {
    for (const id of this._resizeIds.splice(0)) {
      ResizeHandler.deregister(id);
    }
  }
}

export default Bar;
