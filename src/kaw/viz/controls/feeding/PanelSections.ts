/*
 * Builds the panel's DOM under one root: a titled section for each non-empty group of shelves, an
 * optional player field, and the trellis last. A call of draw first clears what an earlier one
 * left, so the map of shelves describes the latest drawing only. Whether the trellis is folded is
 * kept apart from the DOM and survives a redraw, while the callback that applies it belongs to the
 * present drawing.
 */
import CSSConst from '../common/constants/CSSConst.ts';
import type { Shelves } from '../common/feeds/AutoFeedingUtils.ts';
import AutoFeedingUtils from '../common/feeds/AutoFeedingUtils.ts';
import type Shelf from '../common/feeds/valueobjects/Shelf.ts';
import LangManager from '../common/managers/LangManager.ts';
import createPart from '../common/utils/createPart.ts';
import pressable from '../common/utils/pressable.ts';
import FeedingShelf from '../common/views/feed/FeedingShelf.ts';
import PlayerFieldShelf from '../common/views/feed/PlayerFieldShelf.ts';

type Wrapped = JQuery<HTMLElement>;

const { FEEDINGPANEL_PREFIX: PANEL, COMMON_PREFIX } = CSSConst;
const SPRITE = `${COMMON_PREFIX}icon`;

const TITLES = {
  measure: 'VIZ_FEEDING_MEASURES',
  attribute: 'VIZ_FEEDING_DIMENSIONS',
  subtotal: 'VIZ_FEEDING_SUBTOTALS',
  trellis: 'VIZ_FEEDING_TRELLIS',
} as const;

/** The shelves of the feeding panel, in sections. That of the trellis can be folded away. */
export class PanelSections {
  readonly shelves = new Map<string, FeedingShelf>();
  /**
   * Set only while the panel is drawn with a player field; it is not in the map of shelves.
   */
  playerField: PlayerFieldShelf | undefined;
  private readonly _root$: Wrapped;
  private _isTrellisCollapsed = true;
  /**
   * Applies the fold state to the present DOM. It is undefined while no trellis section is drawn.
   */
  private _showTrellis: (() => void) | undefined;

  constructor(root$: Wrapped) {
    this._root$ = root$;
  }

  draw(groups: Shelves, { hasPlayerField, hasTrellis }: Record<string, boolean>): void {
    this.destroy();
    for (const group of ['measure', 'attribute', 'subtotal'] as const) {
      this._createSection(LangManager.get(TITLES[group]), groups[group]);
    }
    if (hasPlayerField) {
      this.playerField = new PlayerFieldShelf(document.createElement('div'));
      const container$ = createPart(`${PANEL}container`).append(this.playerField._dom$);
      this._root$.append(createPart(`${PANEL}section`).append(container$));
    }
    if (hasTrellis) {
      this._createSection(LangManager.get(TITLES.trellis), groups.trellis);
    }
  }

  /**
   * Works before the trellis is drawn, too: the flag stays, and the next draw shows the section
   * open.
   */
  expandTrellis(): void {
    this._isTrellisCollapsed = false;
    this._showTrellis?.();
  }

  /**
   * The fold flag is left as it is, so a redraw does not close a trellis that the user has opened.
   */
  destroy(): void {
    for (const shelf of [...this.shelves.values(), this.playerField]) {
      shelf?.destroy();
    }
    this._root$.empty();
    this.shelves.clear();
    this.playerField = undefined;
    this._showTrellis = undefined;
  }

  private _createSection(title: string, records: readonly Shelf[]): void {
    if (records.length === 0) {
      return;
    }
    const label$ = createPart(`${PANEL}title-text`, 'label').text(title);
    const title$ = createPart(`${PANEL}title-without-icon`).append(label$);
    const container$ = createPart(`${PANEL}container`);

    for (const record of records) {
      const shelf = new FeedingShelf(document.createElement('div'), record);
      container$.append(shelf._dom$);
      // Ids have to differ across all groups, since destroy reaches the shelves through this map
      // and a repeated id would replace the earlier entry.
      this.shelves.set(record.id!, shelf);
    }
    this._root$.append(
      createPart(`${PANEL}section`).append(title$, createPart(`${PANEL}separator`), container$),
    );
    // The empty group has already returned, so there is a first record, and its type stands for
    // the whole group.
    if (records[0].type === AutoFeedingUtils.TRELLIS) {
      this._makeFoldable(title$, label$, container$);
    }
  }

  private _makeFoldable(title$: Wrapped, label$: Wrapped, container$: Wrapped): void {
    const arrow$ = pressable(createPart(SPRITE), label$.text());
    const toggle = () => {
      this._isTrellisCollapsed = !this._isTrellisCollapsed;
      this._showTrellis?.();
    };
    this._showTrellis = () => {
      const isCollapsed = this._isTrellisCollapsed;
      // Setting the class attribute replaces all classes of the arrow, so the sprite class has to
      // be given again each time.
      arrow$.attr({
        class: `${SPRITE} ${PANEL}${isCollapsed ? 'collapse' : 'expand'}-icon`,
        'aria-expanded': String(!isCollapsed),
      });
      container$.toggle(!isCollapsed);
    };
    title$.attr('class', `${PANEL}title-with-icon`).append(arrow$);
    label$.on('click', toggle);
    arrow$.on('click', toggle);
    // Brings the new elements in line with the kept flag, which may be open from an earlier
    // drawing.
    this._showTrellis();
  }
}
export default PanelSections;
