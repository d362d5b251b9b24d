/*
 * Adapts a generic tile to one fixed mode and frame type, and lets an avatar stand in for its
 * header image. The renderer is the generic tile's own, so the differences come in through the
 * overridden methods that start with an underscore. Before each rendering the frame gets the
 * current header image as its source; _getHeaderImage then hands out either the frame or the
 * inherited image. Both ask _hasIconFrame, so they cannot disagree.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { Control } from '../ui/core/Control.ts';
import { Avatar } from './Avatar.ts';
import { GenericTile } from './GenericTile.ts';
import GenericTileRenderer from './GenericTileRenderer.ts';

/** A wide tile for a task: its priority, a text, and the buttons that deal with it. */
export class ActionTile extends GenericTile {
  static {
    declareClass(this, 'kaw.m.ActionTile', {
      metadata: {
        library: 'kaw.m',
        properties: {
          /** Shown in place of the subheader, if it has a text. */
          priority: { type: 'kaw.m.Priority', defaultValue: 'None' },
          priorityText: { type: 'string', defaultValue: '' },
          /** The header image stands in a frame. */
          enableIconFrame: { type: 'boolean', defaultValue: false },
        },
        aggregations: {
          _iconFrame: { type: 'kaw.m.Avatar', multiple: false, visibility: 'hidden' },
        },
      },
      renderer: GenericTileRenderer,
    });
  }

  constructor(...args: Arguments<ActionTile>) {
    super(...args);
  }

  override init(): void {
    super.init();
    // Runs after the inherited init, so these two values have the last word over anything set
    // there.
    this.setMode('ActionMode').setFrameType('TwoByOne');
  }

  override onBeforeRendering(): void {
    super.onBeforeRendering();
    if (this._hasIconFrame()) {
      this._getIconFrame().setSrc(this.getHeaderImage());
    }
  }

  override _getPriority(): { level: string; text: string } | undefined {
    const level = this.getPriority();
    const text = this.getPriorityText();
    // Both are needed: a level without a text, or a text with the level None, gives no priority.
    return level !== 'None' && text ? { level, text } : undefined;
  }

  override _getHeaderImage(): Control | undefined {
    return this._hasIconFrame() ? this._getIconFrame() : super._getHeaderImage();
  }

  _hasIconFrame(): boolean {
    // The setting alone is not enough: without a header image there would be nothing to frame.
    return this.getEnableIconFrame() && !!this.getHeaderImage();
  }

  _getIconFrame(): Avatar {
    let frame = this.getAggregation('_iconFrame');
    if (!frame) {
      frame = new Avatar(this.getId('icon-frame'), { displayShape: 'Square' });
      // Made on first use and kept in the hidden aggregation, so later calls find the same avatar.
      this.setAggregation('_iconFrame', frame, true);
    }
    return frame;
  }
}

export default ActionTile;
