import ObjectPath from '../../../../../base/util/ObjectPath.ts';
import type { Size } from '../../../../../ui/dom/Geometry.ts';
import placement, { type Limit } from '../../../../chart/behavior/config/tooltip/placement.ts';
import {
  type Padding,
  Tooltip as SharedTooltip,
} from '../../../../chart/behavior/config/tooltip/Tooltip.ts';
import type { Point } from '../../../../chart/components/contracts.ts';
import type { PropertyTree } from '../../../../framework/core/options.ts';

/** The tooltip of both engines, for rows that are texts already. It has no margins of its own. */
export class Popup extends SharedTooltip {
  constructor(properties: () => PropertyTree) {
    // biome-ignore lint/suspicious/noExplicitAny: each property has a type of its own
    super({ get: (path) => ObjectPath.get(path ?? '', { tooltip: properties() }) as any });
  }

  /** The next click is for the mark beneath it. What applications add to it still answers. */
  protected override _letsPointerThrough(): boolean {
    return true;
  }

  override _getPadding(): Padding {
    return {};
  }

  override _calculateDesktopPos(limit: Limit, point: Point, size: Size): Point {
    return placement.onDesktop(limit, point, size, this.isInfoMode(), false);
  }

  protected override _formatRows(): void {}
}

export default Popup;
