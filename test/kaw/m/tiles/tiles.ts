/** A page for tiles, and the sizes that a document without layout has to be told. */
import { afterEach, beforeEach, vi } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import { GenericTile } from '../../../../src/kaw/m/GenericTile.ts';
import type { Settings } from '../../../../src/kaw/ui/base/declared.ts';
import type { Control } from '../../../../src/kaw/ui/core/Control.ts';
import { platform } from '../../../support/platform.ts';
import { byId, show, startPage } from '../../../support/testControls.ts';

const tiles = {
  usePage(): void {
    beforeEach(() => {
      startPage();
      // a focus that is free goes back to the control that has the id of its last owner
      document.body.appendChild(document.createElement('input')).focus();
      platform.resize(1024, 768);
    });
    afterEach(() => {
      startPage();
      if (vi.isFakeTimers()) {
        // a rendering that stayed due would hold up all later ones
        vi.runOnlyPendingTimers();
      }
      vi.useRealTimers();
      vi.restoreAllMocks();
    });
  },

  /** Its id is "t". */
  async show(settings: Settings<GenericTile> = {}): Promise<GenericTile> {
    const tile = new GenericTile('t', { header: 'Sales', ...settings });
    await show(tile);
    return tile;
  },

  /** Each press as its action and the id of its anchor. */
  record(tile: Control): string[] {
    const presses: string[] = [];
    tile.attachEvent('press', (event) => {
      presses.push(`${event.getParameter('action')} ${event.getParameter('domRef').id}`);
    });
    return presses;
  },

  style(id: string, styles: Partial<CSSStyleDeclaration>): void {
    Object.assign(byId(id).style, styles);
  },

  has: (id: string, styleClass: string) => byId(id).classList.contains(styleClass),

  writeRightToLeft(): void {
    vi.spyOn(Localization, 'getRTL').mockReturnValue(true);
  },
};

export default tiles;
